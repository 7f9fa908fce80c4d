#pragma once

#include "engine/text/NumberText.h"

#include <cmath>

namespace Engine {

/// Appends JSON to a text, value by value; commas come by themselves. Also a handler for JsonReader, which lays a text
/// out anew. The text is good to read once every list and map has ended.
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
        constexpr size_t Longest = 20;
        char* to = StartValue(Longest);
        End(std::to_chars(to, to + Longest, value).ptr);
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
    char* StartValue(size_t most);
    char* MakeRoom(size_t most);
    void End(char* newEnd);
    void Grow(size_t most);
    char* StartLine(char* to) const;

    std::string& text;
    // While a list or map is open, the text has room for more behind its end. Else both are null.
    char* end = nullptr;
    char* roomEnd = nullptr;
    Layout layout;
    size_t level = 0;
    bool needsComma = false;  // before the next value
    bool isAfterKey = false;
};

}  // namespace Engine
