#pragma once

#include <string>

#include "engine/text/JsonReader.h"
#include "engine/text/JsonWriter.h"
#include "engine/values/Value.h"

namespace Engine {

/// Values as JSON text and back.
class Json {
public:
    /// For files that people write: proper JSON, or a JsonError with the line.
    static Value Read(std::string_view text);
    /// For saves and servers' answers: makes the best of it, see JsonReader.
    static Value ReadLeniently(std::string_view text);

    /// Members of enumerations by their names, other things than JSON knows as their text.
    static std::string Write(const Value& value, JsonWriter::Layout layout = JsonWriter::Layout::Compact);
    static void Write(const Value& value, JsonWriter& writer);
};

}  // namespace Engine
