#include "engine/assets/ContentFile.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/text/JsonReader.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"

namespace Engine {

namespace {

bool FindPlace(const Value& value, const ValueMap& wanted, std::string& place) {
    const size_t length = place.size();
    const auto isIn = [&](const Value& inner, const std::string& step) {
        place += step;
        if (FindPlace(inner, wanted, place)) return true;
        place.resize(length);
        return false;
    };
    if (const ValueMap* map = value.Map()) {
        if (map == &wanted) return true;
        for (const auto& [name, member] : *map) {
            if (isIn(member, (length > 0 ? "." : "") + name.ToString())) return true;
        }
    } else if (const ValueList* list = value.List()) {
        for (size_t i = 0; i < list->size(); ++i) {
            if (isIn((*list)[i], fmt::format("[{}]", i))) return true;
        }
    }
    return false;
}

}  // namespace

ContentFile::ContentFile(std::string filePath) : path(std::move(filePath)), values(Json::Read(Files::ReadText(path))) {
    if (values.Map() == nullptr) throw JsonError(1, "fields in braces");
    const std::filesystem::path folder = std::filesystem::path(path).replace_extension(FragmentsEnding);
    for (const std::string& name : Files::List(folder)) {
        if (name.ends_with(".json")) AddFragment(folder / name);
    }
}

void ContentFile::AddFragment(const std::string& file) {
    try {
        const Value added = Json::Read(Files::ReadText(file));
        if (added.Map() == nullptr) throw JsonError(1, "fields in braces");
        Merge(values, added, file, "");
    } catch (const JsonError& error) {
        Assets::Report(fmt::format("{}: {}", file, error.what()));
    }
}

void ContentFile::Merge(Value& target, const Value& added, const std::string& file, const std::string& place) {
    if (target.Map() != nullptr && added.Map() != nullptr) {
        for (const auto& [name, member] : *added.Map()) {
            const std::string inner = place + (place.empty() ? "" : ".") + name.ToString();
            if (Value* existing = target.Map()->Find(name)) {
                Merge(*existing, member, file, inner);
            } else {
                target.Map()->Set(name, member);
                origins.push_back({inner, file, inner});
            }
        }
    } else if (target.List() != nullptr && added.List() != nullptr) {
        for (size_t i = 0; i < added.List()->size(); ++i) {
            origins.push_back(
                {fmt::format("{}[{}]", place, target.List()->size()), file, fmt::format("{}[{}]", place, i)});
            target.List()->push_back((*added.List())[i]);
        }
    } else {
        Assets::Report(fmt::format("{}: {}: another file already sets this", file, place));
    }
}

std::string ContentFile::Locate(const std::string& place) const {
    // A later fragment can only add to an earlier one, so the last match is the most specific.
    for (size_t i = origins.size(); i-- > 0;) {
        if (!place.starts_with(origins[i].mergedPlace)) continue;
        const std::string rest = place.substr(origins[i].mergedPlace.size());
        if (rest.empty() || rest.front() == '.' || rest.front() == '[') {
            return fmt::format("{}: {}{}", origins[i].file, origins[i].placeInFile, rest);
        }
    }
    return place.empty() ? path : path + ": " + place;
}

std::string ContentFile::Name() const { return std::filesystem::path(path).stem().string(); }

std::string ContentFile::PlaceOf(const ValueMap& map) const {
    std::string place;
    FindPlace(values, map, place);
    return place;
}

}  // namespace Engine
