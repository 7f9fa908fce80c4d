#pragma once

#include <string>

#include "engine/values/ValueMap.h"

namespace Engine {

/// A file of values, as it stands in content/.
struct ContentFile {
    std::string path;
    Value values;

    /// Throws a JsonError where it isn't what JSON files are.
    explicit ContentFile(std::string filePath);

    /// Without folders and ending.
    std::string Name() const;
    /// The root object of a template; null when it is something else.
    const ValueMap* Object() const { return values.Map()->Get("object").Map(); }
    /// Where a map stands in it: "object.components[2]". Searched for, as only mistakes ask.
    std::string PlaceOf(const ValueMap& map) const;
};

}  // namespace Engine
