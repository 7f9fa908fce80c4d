#pragma once

#include <optional>

#include "core/data/JsonObject.h"

namespace Tolvar::SDK {

/// Lays out JSON for logs.
class JsonFormatter {
public:
    /// Puts each member of an object on its own line and keeps the items of an array on one. Returns nothing if a
    /// closing bracket or a comma stands outside any container.
    static std::optional<std::string> prettyPrint(std::string_view json);
};

/// Parses text from outside. Returns none unless it is a well-formed object.
Shared<JsonObject> TryParseObject(std::string_view json);

/// Returns the object laid out by JsonFormatter.
std::string ToString(const JsonObject& object);

/// These empty the container and all containers nested in it.
void ClearRecursive(JsonObject& object);
void ClearRecursive(JsonArray& array);

}  // namespace Tolvar::SDK
