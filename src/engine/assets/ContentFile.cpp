/*
 * Merges a main JSON file with its fragments and remembers where each added value came from. The
 * constructor adds the fragments one after another, and Merge sets aside the entries that name a
 * target. MergeInsertions places those once all fragments are in. Locate uses the recorded origins
 * to turn a place in the merged values back into a file and a place for error messages.
 */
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

constexpr const char* IntoKey = "into";

// Searches depth first for an object that satisfies `isWanted`, and appends the way to it to `place`.
template<class F>
const Value* FindPlace(const Value& value, const F& isWanted, std::string& place) {
    // A branch without a match cuts `place` back to this length, so only the steps to the found
    // object remain.
    const size_t length = place.size();
    const auto findIn = [&](const Value& inner, const std::string& step) {
        place += step;
        const Value* found = FindPlace(inner, isWanted, place);
        if (found == nullptr) place.resize(length);
        return found;
    };
    if (const ValueMap* map = value.Map()) {
        if (isWanted(*map)) return &value;
        for (const auto& [name, member] : *map) {
            if (const Value* found = findIn(member, (length > 0 ? "." : "") + name.ToString())) return found;
        }
    } else if (const ValueList* list = value.List()) {
        for (size_t i = 0; i < list->size(); ++i) {
            if (const Value* found = findIn((*list)[i], fmt::format("[{}]", i))) return found;
        }
    }
    return nullptr;
}

}  // namespace

// `path` is declared before `values`, so it is set by the time the second initializer reads it.
// `filePath` has been moved from by then.
ContentFile::ContentFile(std::string filePath) : path(std::move(filePath)), values(Json::Read(Files::ReadText(path))) {
    if (values.Map() == nullptr) throw JsonError(1, "fields in braces");
    const std::filesystem::path folder = std::filesystem::path(path).replace_extension(FragmentsEnding);
    for (const std::string& name : Files::List(folder)) {
        if (name.ends_with(".json")) AddFragment(folder / name);
    }
    MergeInsertions();
}

void ContentFile::AddFragment(const std::string& file) {
    // Caught per fragment, so one that can't be parsed doesn't keep the others from being merged.
    try {
        const Value added = Json::Read(Files::ReadText(file));
        if (added.Map() == nullptr) throw JsonError(1, "fields in braces");
        Merge(values, added, {.mergedPlace = "", .file = file, .placeInFile = ""});
    } catch (const JsonError& error) {
        Assets::Report(fmt::format("{}: {}", file, error.what()));
    }
}

// Adds to the map or list behind `target`; values that are already set stay. `at` grows with each
// level, so it names the current place both in the merged values and in the fragment.
void ContentFile::Merge(const Value& target, const Value& added, const Origin& at) {
    if (target.Map() != nullptr && added.Map() != nullptr) {
        for (const auto& [name, member] : *added.Map()) {
            const std::string step = (at.mergedPlace.empty() ? "" : ".") + name.ToString();
            const Origin inner{at.mergedPlace + step, at.file, at.placeInFile + step};
            if (const Value* existing = target.Map()->Find(name)) {
                Merge(*existing, member, inner);
            } else {
                target.Map()->Set(name, member);
                // Only the top of an added subtree is recorded. Locate derives the places below
                // it.
                origins.push_back(inner);
            }
        }
    } else if (target.List() != nullptr && added.List() != nullptr) {
        for (size_t i = 0; i < added.List()->size(); ++i) {
            const Value& entry = (*added.List())[i];
            // The merged place is still that of the list. An insertion's index is unknown until
            // Insert finds its object.
            Origin inner{at.mergedPlace, at.file, fmt::format("{}[{}]", at.placeInFile, i)};
            if (entry.Map() != nullptr && entry.Map()->Find(IntoKey) != nullptr) {
                insertions.push_back({target, entry, inner, entry.Map()->Get(IntoKey).To<std::string>()});
                entry.Map()->Remove(IntoKey);
            } else {
                // The size before the entry is appended is its index: in a list of three it
                // becomes "[3]", even if it was "[0]" in its fragment.
                inner.mergedPlace += fmt::format("[{}]", target.List()->size());
                origins.push_back(inner);
                target.List()->push_back(entry);
            }
        }
    } else {
        // Reached when the two values aren't both maps or both lists. The earlier value wins, even
        // if the two are equal.
        Assets::Report(fmt::format("{}: {}: another file already sets this", at.file, at.placeInFile));
    }
}

bool ContentFile::Insert(const Insertion& insertion) {
    const auto isWanted = [&](const ValueMap& map) {
        return map.Get("name").TryTo<std::string>() == insertion.wanted ||
               map.Get("type").TryTo<std::string>() == insertion.wanted;
    };
    Origin at = insertion.at;
    // The search extends the list's place, so "object.components" becomes "object.components[2]"
    // if the third entry matches. Merge then records origins under that place.
    const Value* const found = FindPlace(insertion.list, isWanted, at.mergedPlace);
    if (found != nullptr) Merge(*found, insertion.entry, at);
    return found != nullptr;
}

// An insertion can add the object that an earlier one wants, so this repeats until nothing more is found.
void ContentFile::MergeInsertions() {
    for (bool isAnyMerged = true; isAnyMerged;) {
        isAnyMerged = false;
        // The member is emptied before the loop because Insert can add to it: a merged entry may
        // itself contain lists with "into" entries. These are tried in the next round.
        for (const Insertion& insertion : std::exchange(insertions, {})) {
            if (Insert(insertion)) {
                isAnyMerged = true;
            } else {
                insertions.push_back(insertion);
            }
        }
    }
    for (const auto& [list, entry, at, wanted] : insertions) {
        Assets::Report(
            fmt::format("{}: {}: nothing here has the name or type \"{}\"", at.file, at.placeInFile, wanted));
    }
    insertions.clear();
}

std::string ContentFile::Locate(const std::string& place) const {
    // A later fragment can only add to an earlier one, so the last match is the most specific.
    for (size_t i = origins.size(); i-- > 0;) {
        // If "a[3]" came from "a[0]" of a fragment, "a[3].size" leaves the rest ".size" and is
        // reported as "a[0].size". The check of the next character keeps "a.b" from matching
        // "a.bc".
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
    // Compares addresses, not contents, so an equal map elsewhere doesn't match. The place is
    // empty for the root and also if the map isn't found.
    FindPlace(values, [&](const ValueMap& each) { return &each == &map; }, place);
    return place;
}

}  // namespace Engine
