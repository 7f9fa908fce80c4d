#pragma once

#include "engine/text/NumberText.h"

#include <cmath>

namespace Engine {

/// Appends JSON to a text, value by value; commas come by themselves. Also a handler for JsonReader, which lays a text
/// out anew.
class JsonWriter {
public:
    /// Compact: no blanks, and nothing but ASCII. Readable: one line each, letters of all languages as they are.
    enum class Layout { Compact, Readable };

    explicit JsonWriter(std::string& output, Layout outputLayout = Layout::Compact)
        : text(output), layout(outputLayout) {}

    void Null() { Plain("null"); }
    void Bool(bool value) { Plain(value ? "true" : "false"); }
    template<std::integral Integer>
    void Number(Integer value) {
        Plain(NumberText(value));
    }
    /// Not-a-number and infinities become null: their names would make the whole text unreadable.
    template<std::floating_point Float>
    void Number(Float value) {
        std::isfinite(value) ? Plain(NumberText(value)) : Null();
    }
    void Text(std::string_view value);

    void StartArray() { Open('['); }
    void EndArray() { Close(']'); }
    void StartObject() { Open('{'); }
    void EndObject() { Close('}'); }
    void Key(std::string_view name);

private:
    void Plain(std::string_view value);
    void Open(char sign);
    void Close(char sign);
    void Separate();
    void StartLine();
    void Quote(std::string_view value);

    std::string& text;
    Layout layout;
    int level = 0;
    bool isFirst = true;
    bool isAfterKey = false;
};

}  // namespace Engine
