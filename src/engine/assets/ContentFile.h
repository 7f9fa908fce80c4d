#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/values/ValueMap.h"

namespace Engine {

/// A JSON file of the content, merged with its fragments. The fragments of `items.json` are the files `items.d/*.json`,
/// in the order of their names. Objects are merged member by member, and lists are appended. A list entry with the
/// member `"into": "X"` is instead merged with the first object within that list, at any depth, whose name or type is
/// X. This happens after all fragments have been added, so X may come from any of them.
class ContentFile {
public:
    /// The ending of a folder of fragments.
    static constexpr std::string_view FragmentsEnding = ".d";

    /// Throws a JsonError if the main file isn't a JSON object. Mistakes in fragments are reported and skipped.
    explicit ContentFile(std::string filePath);

    /// Returns the file's name without folders and ending.
    std::string Name() const;
    /// Returns the root object of a template, or null if the file is something else.
    const ValueMap* Object() const { return values.Map()->Get("object").Map(); }
    /// Returns the place of `map` within the merged values, such as "object.components[2]". This searches the whole
    /// file, so it is only for error messages.
    std::string PlaceOf(const ValueMap& map) const;
    /// Returns "FILE: PLACE" for a place within the merged values, naming the fragment that the place came from.
    std::string Locate(const std::string& place) const;

    std::string path;
    Value values;

private:
    /// A value that was taken from a fragment.
    struct Origin {
        std::string mergedPlace, file, placeInFile;
    };

    /// A list entry that goes into an object within `list`.
    struct Insertion {
        Value list, entry;
        Origin at;
        std::string wanted;
    };

    void AddFragment(const std::string& file);
    void Merge(const Value& target, const Value& added, const Origin& at);
    /// Returns false if the object isn't there.
    bool Insert(const Insertion& insertion);
    void MergeInsertions();

    std::vector<Origin> origins;
    std::vector<Insertion> insertions;  // those that wait for their object
};

}  // namespace Engine
