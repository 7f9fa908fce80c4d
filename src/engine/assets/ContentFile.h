#pragma once

#include <string>

#include "engine/values/ValueMap.h"

namespace Engine {

/// A parsed JSON file from content/.
struct ContentFile {
    std::string path;
    Value values;

    /// Reads the file. Throws JsonError if it is malformed.
    explicit ContentFile(std::string filePath);

    /// Returns the file name without folders or extension.
    std::string Name() const;
    /// Returns the root object of a template, or null if the file isn't a template.
    const ValueMap* Object() const { return values.Map()->Get("object").Map(); }
    /// Returns the path of `map` in the file, such as "object.components[2]". It searches, so use it only for errors.
    std::string PlaceOf(const ValueMap& map) const;
};

}  // namespace Engine
