#include "engine/assets/ContentFile.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/files/Files.h"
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
}

std::string ContentFile::Name() const { return std::filesystem::path(path).stem().string(); }

std::string ContentFile::PlaceOf(const ValueMap& map) const {
    std::string place;
    FindPlace(values, map, place);
    return place;
}

}  // namespace Engine
