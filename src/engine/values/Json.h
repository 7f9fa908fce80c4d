#pragma once

#include <string>

#include "engine/text/JsonReader.h"
#include "engine/text/JsonWriter.h"
#include "engine/values/Value.h"

namespace Engine {

/// Values as JSON text and back.
class Json {
public:
    /// Parses strict JSON, for hand-written files. Throws a JsonError with the line number.
    static Value Read(std::string_view text);
    /// Parses tolerantly, for saves and server responses; see JsonReader::ReadLeniently.
    static Value ReadLeniently(std::string_view text);

    /// Writes enumeration members by name, and other types that JSON lacks as strings.
    static std::string Write(const Value& value, JsonWriter::Layout layout = JsonWriter::Layout::Compact);
    static void Write(const Value& value, JsonWriter& writer);
};

}  // namespace Engine
