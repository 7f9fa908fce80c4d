#include "engine/text/JsonReader.h"

#include "engine/text/Utf16.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace Engine {

JsonError::JsonError(int lineNumber, std::string_view expected)
    : std::runtime_error("line " + std::to_string(lineNumber) + ": expected " + std::string(expected)),
      line(lineNumber) {}

int JsonReader::Line() {
    if (at > counted) {
        line += static_cast<int>(std::count(counted, at, '\n'));
        counted = at;
    }
    return line;
}

void JsonReader::Fail(std::string_view expected) { throw JsonError(Line(), expected); }

void JsonReader::FailIfDamaged() {
    const size_t damage = Utf8::FindDamage({at, end});
    if (damage == std::string_view::npos) return;
    at += damage;
    Fail("UTF-8 text");
}

std::string_view JsonReader::TakeWord() {
    const char* start = at;
    at = std::find_if(at, end, EndsWord);
    return {start, at};
}

std::string_view JsonReader::TakeNumberWord(Style style) {
    const std::string_view word = TakeWord();
    if (style == Style::Lenient) return word;
    const auto isDigitAt = [&](size_t index) { return index < word.size() && IsDigit(word[index]); };
    const size_t first = word.front() == '-' ? 1 : 0, point = word.find('.');
    const bool hasLeadingZero = isDigitAt(first) && word[first] == '0' && isDigitAt(first + 1);
    if (!isDigitAt(first) || hasLeadingZero || (point != std::string_view::npos && !isDigitAt(point + 1))) {
        Fail("a number");
    }
    return word;
}

std::string_view JsonReader::TakeEscapedText(const char* start, Style style) {
    unescaped.assign(start, at);
    while (at != end && *at == '\\') {
        at++;
        TakeEscape(style);
        start = at;
        style == Style::Strict ? SkipPlainText<Style::Strict>() : SkipPlainText<Style::Lenient>();
        unescaped.append(start, at);
    }
    if (at != end && *at == '"') {
        at++;
    } else if (style == Style::Strict) {
        Fail("a closing quote");
    }
    return unescaped;
}

void JsonReader::TakeEscape(Style style) {
    constexpr std::string_view Letters = "\"\\/bfnrt", Meanings = "\"\\/\b\f\n\r\t";
    if (at == end) return;
    const char letter = *at++;
    const size_t known = Letters.find(letter);
    if (known != std::string_view::npos) {
        unescaped += Meanings[known];
    } else if (letter != 'u') {
        if (style == Style::Strict) Fail("a known escape after the backslash");
        while (at != end && (*at & 0xC0) == 0x80) at++;  // the rest of a dropped letter
    } else {
        char32_t unit = TakeHexUnit();
        if (Utf16::IsHighHalf(unit) && std::string_view(at, end).starts_with("\\u")) {
            const char* next = at;
            at += 2;
            const char32_t second = TakeHexUnit();
            if (Utf16::IsLowHalf(second)) {
                unit = Utf16::Join(unit, second);
            } else {
                at = next;
            }
        }
        Utf8::Append(unescaped, unit);
    }
}

char32_t JsonReader::TakeHexUnit() {
    char32_t unit = 0;
    for (int i = 0; i < 4; i++) {
        const char letter = at == end ? '\0' : *at++;
        const char lower = static_cast<char>(letter | 32);
        if (!IsDigit(letter) && (lower < 'a' || lower > 'f')) Fail("four hexadecimal digits");
        unit = unit * 16 + static_cast<char32_t>(IsDigit(letter) ? letter - '0' : lower - 'a' + 10);
    }
    return unit;
}

}  // namespace Engine
