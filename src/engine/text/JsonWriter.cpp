#include "engine/text/JsonWriter.h"

#include "engine/text/Utf8.h"

#include <algorithm>

namespace Engine {

namespace {

void AppendUnit(std::string& text, char32_t unit) {
    constexpr char HexDigits[] = "0123456789abcdef";
    text += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) text += HexDigits[unit >> shift & 15];
}

}  // namespace

void JsonWriter::Text(std::string_view value) {
    Separate();
    Quote(value);
}

void JsonWriter::Key(std::string_view name) {
    Text(name);
    text += layout == Layout::Readable ? ": " : ":";
    isAfterKey = true;
}

void JsonWriter::Plain(std::string_view value) {
    Separate();
    text += value;
}

void JsonWriter::Open(char sign) {
    Separate();
    text += sign;
    level++;
    isFirst = true;
}

void JsonWriter::Close(char sign) {
    level--;
    if (!isFirst) StartLine();
    text += sign;
    isFirst = false;
}

/// Puts what belongs between the last value or name and the next one.
void JsonWriter::Separate() {
    if (!isAfterKey) {
        if (!isFirst) text += ',';
        if (level > 0) StartLine();
    }
    isFirst = isAfterKey = false;
}

void JsonWriter::StartLine() {
    if (layout == Layout::Readable) text.append(1, '\n').append(static_cast<size_t>(level) * 2, ' ');
}

void JsonWriter::Quote(std::string_view value) {
    constexpr std::string_view Special = "\"\\\b\f\n\r\t", Letters = "\"\\bfnrt";
    const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~' && letter != '"' && letter != '\\'; };
    text += '"';
    for (size_t at = 0; at < value.size();) {
        const auto* run = value.data() + at;
        const auto* runEnd = std::find_if_not(run, value.data() + value.size(), isPlain);
        text.append(run, runEnd);
        at += static_cast<size_t>(runEnd - run);
        if (at == value.size()) break;

        const size_t special = Special.find(value[at]);
        const char32_t letter = Utf8::Next(value, at);
        if (special != std::string_view::npos) {
            text += '\\';
            text += Letters[special];
        } else if (layout == Layout::Readable && letter > 0x9F) {
            Utf8::Append(text, letter);
        } else if (letter > 0xFFFF) {
            AppendUnit(text, 0xD7C0 + (letter >> 10));
            AppendUnit(text, 0xDC00 + (letter & 0x3FF));
        } else {
            AppendUnit(text, letter);
        }
    }
    text += '"';
}

}  // namespace Engine
