#pragma once

#include "engine/text/NumberText.h"

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Engine {

class JsonError : public std::runtime_error {
public:
    JsonError(int lineNumber, std::string_view expected);

    int line;
};

/// A streaming JSON parser. It calls these methods of a handler: Null(), Bool(bool), Number(int64_t), Number(double),
/// Text(string_view), StartArray(), EndArray(), StartObject(), Key(string_view), EndObject(). The strings are valid
/// only during the call. JsonWriter is such a handler.
class JsonReader {
public:
    static constexpr int DeepestLevel = 500;

    explicit JsonReader(std::string_view text) : at(text.data()), end(at + text.size()), counted(at) {}

    /// Parses exactly one value of strict JSON, or throws JsonError. Use it for hand-written files.
    template<class Handler>
    void Read(Handler& handler);

    /// Parses the first value tolerantly and ignores the rest; used for saves and server responses. Missing and extra
    /// commas are accepted, and unknown words read as null. A more damaged array or object ends with Drop() instead of
    /// EndArray() or EndObject() and counts as null. Truncated input, invalid numbers and invalid escapes throw
    /// JsonError.
    template<class Handler>
    void ReadLeniently(Handler& handler);

    /// Returns the line of the last token, for a handler's error messages.
    int Line();

private:
    enum class Style { Strict, Lenient };
    static constexpr char None = '\0', Number = '0';
    /// Masks of the lowest and highest bit of each byte, for scanning eight bytes at once.
    static constexpr uint64_t Ones = 0x0101010101010101, Tops = Ones << 7;

    template<class Handler>
    void ReadValue(Handler& handler);
    template<class Handler>
    void ReadObject(Handler& handler);
    template<class Handler>
    void ReadArray(Handler& handler);

    template<class Handler>
    void ReadLenientValue(Handler& handler, char token);
    template<class Handler>
    void ReadLenientObject(Handler& handler);
    template<class Handler>
    void ReadLenientArray(Handler& handler);
    /// Returns a JSON punctuation character, Number, the first letter of a keyword, or None for an unknown word or the
    /// end. Consumes commas, closing brackets and words, but not the first character of other values.
    char NextToken();

    template<Style style, class Handler>
    void ReadNumber(Handler& handler);
    std::string_view TakeNumberWord(Style style);
    template<class T>
    T Require(std::optional<T> number) {
        if (!number) Fail("a number");
        return *number;
    }
    int64_t TakeFewDigits();
    /// Reads the rest of a string whose opening quote was consumed.
    template<Style style>
    std::string_view TakeText();
    template<Style style>
    void SkipPlainText();
    std::string_view TakeEscapedText(const char* start, Style style);
    void TakeEscape(Style style);
    char32_t TakeHexUnit();
    std::string_view TakeWord();

    [[noreturn]] void Fail(std::string_view expected);
    void FailIfDamaged();
    void Enter() {
        if (++level > DeepestLevel) Fail("less nesting");
    }
    void SkipBlanks() {
        while (at != end && *at <= ' ' && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) at++;
    }
    bool Skip(char sign) {
        SkipBlanks();
        if (at == end || *at != sign) return false;
        at++;
        return true;
    }
    bool IsAtNumber() const { return at != end && (IsDigit(*at) || *at == '-'); }
    static bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
    static constexpr std::array<bool, 256> WordEnds = [] {
        std::array<bool, 256> ends{};
        for (const char letter : std::string_view(" \t\n\r{}[],:\"")) ends[static_cast<uint8_t>(letter)] = true;
        return ends;
    }();
    static bool EndsWord(char letter) { return WordEnds[static_cast<uint8_t>(letter)]; }

    const char* at;
    const char* end;
    int level = 0;
    std::string unescaped;
    const char* counted;
    int line = 1;
};

template<class Handler>
void JsonReader::Read(Handler& handler) {
    FailIfDamaged();
    ReadValue(handler);
    SkipBlanks();
    if (at != end) Fail("the end of the text");
}

template<class Handler>
void JsonReader::ReadValue(Handler& handler) {
    if (Skip('"')) return handler.Text(TakeText<Style::Strict>());
    if (IsAtNumber()) return ReadNumber<Style::Strict>(handler);
    if (Skip('{')) return ReadObject(handler);
    if (Skip('[')) return ReadArray(handler);
    const std::string_view word = TakeWord();
    if (word == "null") return handler.Null();
    if (word != "true" && word != "false") Fail("a value");
    handler.Bool(word == "true");
}

template<class Handler>
void JsonReader::ReadObject(Handler& handler) {
    Enter();
    handler.StartObject();
    if (!Skip('}')) {
        do {
            if (!Skip('"')) Fail("a name in quotes");
            handler.Key(TakeText<Style::Strict>());
            if (!Skip(':')) Fail("':'");
            ReadValue(handler);
        } while (Skip(','));
        if (!Skip('}')) Fail("',' or '}'");
    }
    handler.EndObject();
    level--;
}

template<class Handler>
void JsonReader::ReadArray(Handler& handler) {
    Enter();
    handler.StartArray();
    if (!Skip(']')) {
        do {
            ReadValue(handler);
        } while (Skip(','));
        if (!Skip(']')) Fail("',' or ']'");
    }
    handler.EndArray();
    level--;
}

template<class Handler>
void JsonReader::ReadLeniently(Handler& handler) {
    ReadLenientValue(handler, NextToken());
}

template<class Handler>
void JsonReader::ReadLenientValue(Handler& handler, char token) {
    switch (token) {
        case '"':
            at++;
            return handler.Text(TakeText<Style::Lenient>());
        case Number:
            return ReadNumber<Style::Lenient>(handler);
        case '{':
            return ReadLenientObject(handler);
        case '[':
            return ReadLenientArray(handler);
        case 't':
            return handler.Bool(true);
        case 'f':
            return handler.Bool(false);
        default:
            return handler.Null();
    }
}

template<class Handler>
void JsonReader::ReadLenientObject(Handler& handler) {
    Enter();
    at++;
    handler.StartObject();
    char token = NextToken();
    for (; token != '}' && token != None; token = NextToken()) {
        if (token == ',') continue;
        // Any character here is treated as the opening quote of a key.
        if (at == end) Fail("a name");
        at++;
        handler.Key(TakeText<Style::Lenient>());
        if ((at == end || *at != ':') && NextToken() != ':') break;
        at++;
        ReadLenientValue(handler, NextToken());
    }
    token == '}' ? handler.EndObject() : handler.Drop();
    level--;
}

template<class Handler>
void JsonReader::ReadLenientArray(Handler& handler) {
    Enter();
    at++;
    handler.StartArray();
    char token = NextToken();
    for (; token != ']' && token != ':' && token != None; token = NextToken()) {
        if (token != ',') ReadLenientValue(handler, token);
    }
    token == ']' ? handler.EndArray() : handler.Drop();
    level--;
}

inline char JsonReader::NextToken() {
    if (at == end) Fail("more text");
    SkipBlanks();
    if (at == end) return None;
    switch (*at) {
        case '"':
        case ':':
        case '{':
        case '[':
            return *at;
        case ',':
        case '}':
        case ']':
            return *at++;
        default:
            break;
    }
    if (IsAtNumber()) return Number;
    const std::string_view word = TakeWord();
    return word == "true" || word == "false" || word == "null" ? word.front() : None;
}

template<JsonReader::Style style, class Handler>
void JsonReader::ReadNumber(Handler& handler) {
    // Fast path: nearly all numbers are short integers.
    const char* start = at;
    if (*at == '-') at++;
    const char* first = at;
    int64_t value = TakeFewDigits();
    for (; at != end && IsDigit(*at) && at - first < 18; at++) value = value * 10 + (*at - '0');
    const bool isProper = at != first && (style == Style::Lenient || *first != '0' || at - first == 1);
    if (isProper && (at == end || EndsWord(*at))) return handler.Number(first == start ? value : -value);
    at = start;
    const std::string_view word = TakeNumberWord(style);
    if (word.find_first_of(".eE") == std::string_view::npos)
        return handler.Number(Require(ParseInteger<int64_t>(word)));
    handler.Number(Require(ParseDouble(word)));
}

/// Parses up to seven digits at once, or none. Saves have many short numbers of varying length, on which a loop would
/// mispredict branches.
inline int64_t JsonReader::TakeFewDigits() {
    if (end - at < 8) return 0;
    uint64_t digits;
    std::memcpy(&digits, at, 8);
    digits ^= Ones * '0';
    const uint64_t others = (((digits & ~Tops) + Ones * (128 - 10)) | digits) & Tops;
    const int count = std::countr_zero(others) / 8;
    if (count == 0 || count == 8) return 0;
    at += count;
    // Pad with leading zeros, then combine the digits into pairs, groups of four and one number.
    digits <<= 64 - count * 8;
    digits = (digits * 10 + (digits >> 8)) & 0x00FF00FF00FF00FF;
    digits = (digits * 100 + (digits >> 16)) & 0x0000FFFF0000FFFF;
    return static_cast<int64_t>((digits * 10000 + (digits >> 32)) & 0xFFFFFFFF);
}

template<JsonReader::Style style>
std::string_view JsonReader::TakeText() {
    const char* start = at;
    SkipPlainText<style>();
    if (at == end || *at != '"') return TakeEscapedText(start, style);
    return {start, static_cast<size_t>(at++ - start)};
}

/// Scans eight bytes at a time to the first quote or backslash; in strict mode also to a line break.
template<JsonReader::Style style>
void JsonReader::SkipPlainText() {
    const auto marksZeros = [](uint64_t letters) { return (letters - Ones) & ~letters; };
    for (; end - at >= 8; at += 8) {
        uint64_t letters;
        std::memcpy(&letters, at, 8);
        uint64_t marks = marksZeros(letters ^ Ones * '"') | marksZeros(letters ^ Ones * '\\');
        if (style == Style::Strict) marks |= (letters - Ones * ' ') & ~letters;
        if ((marks & Tops) == 0) continue;
        at += std::countr_zero(marks & Tops) / 8;
        return;
    }
    while (at != end && *at != '"' && *at != '\\' && (style == Style::Lenient || static_cast<uint8_t>(*at) >= ' '))
        at++;
}

}  // namespace Engine
