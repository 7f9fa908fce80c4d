#include "engine/text/JsonWriter.h"

#include "engine/text/Utf16.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <array>

namespace Engine {

namespace {

constexpr size_t LongestEscape = 6;  // of one byte: \u0007

constexpr auto IsPlain = [] {
    std::array<bool, 256> isPlain{};
    for (size_t letter = ' '; letter <= '~'; letter++) isPlain[letter] = letter != '"' && letter != '\\';
    return isPlain;
}();

char* Write(char* to, std::string_view text) { return std::copy(text.begin(), text.end(), to); }

char* WriteUnit(char* to, char32_t unit) {
    constexpr char HexDigits[] = "0123456789abcdef";
    to = Write(to, "\\u");
    for (int shift = 12; shift >= 0; shift -= 4) *to++ = HexDigits[unit >> shift & 15];
    return to;
}

// Writes the first character of `text` and sets `size` to the number of bytes that it took there.
char* WriteSpecial(char* to, std::string_view text, size_t& size, JsonWriter::Layout layout) {
    constexpr std::string_view Special = "\"\\\b\f\n\r\t", Letters = "\"\\bfnrt";
    if (const size_t special = Special.find(text[0]); special != std::string_view::npos) {
        size = 1;
        *to++ = '\\';
        *to++ = Letters[special];
        return to;
    }
    const char32_t letter = Utf8::Next(text, size);
    if (layout == JsonWriter::Layout::Readable && letter > 0x9F) {
        return Write(to, letter == Utf8::Damaged ? "\uFFFD" : text.substr(0, size));
    }
    if (letter <= 0xFFFF) return WriteUnit(to, letter);
    return WriteUnit(WriteUnit(to, Utf16::HighHalf(letter)), Utf16::LowHalf(letter));
}

char* Quote(char* to, std::string_view value, JsonWriter::Layout layout) {
    *to++ = '"';
    const char* end = value.data() + value.size();
    for (const char* from = value.data(); from != end;) {
        if (IsPlain[static_cast<unsigned char>(*from)]) {
            *to++ = *from++;
        } else {
            size_t size = 0;
            to = WriteSpecial(to, {from, end}, size, layout);
            from += size;
        }
    }
    *to++ = '"';
    return to;
}

}  // namespace

void JsonWriter::Text(std::string_view value) {
    End(Quote(StartValue(value.size() * LongestEscape + 2), value, layout));
}

void JsonWriter::Key(std::string_view name) {
    char* to = Quote(StartValue(name.size() * LongestEscape + 4), name, layout);
    *to++ = ':';
    if (layout == Layout::Readable) *to++ = ' ';
    End(to);
    needsComma = false;
    isAfterKey = true;
}

void JsonWriter::Plain(std::string_view value) { End(Write(StartValue(value.size()), value)); }

void JsonWriter::Open(char sign) {
    char* to = StartValue(1);
    *to++ = sign;
    level++;
    needsComma = false;
    End(to);
}

void JsonWriter::Close(char sign) {
    level--;
    char* to = MakeRoom(1);
    if (layout == Layout::Readable && needsComma) to = StartLine(to);
    *to++ = sign;
    needsComma = true;
    End(to);
}

/// Writes the separator before the next value and reserves `most` bytes for that value.
char* JsonWriter::StartValue(size_t most) {
    char* to = MakeRoom(most);
    *to = ',';
    to += needsComma ? 1 : 0;
    if (layout == Layout::Readable && level > 0 && !isAfterKey) to = StartLine(to);
    needsComma = true;
    isAfterKey = false;
    return to;
}

/// Reserves `most` bytes plus room for a comma and indentation.
char* JsonWriter::MakeRoom(size_t most) {
    most += 2 + level * 2;
    if (static_cast<size_t>(roomEnd - end) < most) Grow(most);
    return end;
}

void JsonWriter::Grow(size_t most) {
    const size_t length = end != nullptr ? static_cast<size_t>(end - text.data()) : text.size();
    text.resize(std::max(length + most, length * 2));
    end = text.data() + length;
    roomEnd = text.data() + text.size();
}

void JsonWriter::End(char* newEnd) {
    end = newEnd;
    if (level > 0) return;
    text.resize(static_cast<size_t>(end - text.data()));
    end = roomEnd = nullptr;
}

char* JsonWriter::StartLine(char* to) const {
    *to++ = '\n';
    return std::fill_n(to, level * 2, ' ');
}

}  // namespace Engine
