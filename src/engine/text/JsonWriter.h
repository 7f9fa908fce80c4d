#pragma once

#include "engine/text/NumberText.h"

#include <cmath>

namespace Engine {

/// Appends JSON to a string and inserts commas automatically. As a JsonReader handler it reformats JSON. The string is
/// valid only after all arrays and objects are closed.
class JsonWriter {
public:
    /// Compact has no whitespace and escapes non-ASCII characters. Readable has one value per line and keeps UTF-8.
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
    /// Writes NaN and infinities as null, because JSON can't represent them.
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
    // While an array or object is open, the write position and the end of the spare room in `text`; otherwise null.
    char* end = nullptr;
    char* roomEnd = nullptr;
    Layout layout;
    size_t level = 0;
    bool needsComma = false;  // before the next value
    bool isAfterKey = false;
};

}  // namespace Engine
