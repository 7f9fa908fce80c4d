/*
 * Feeds JSON texts to the reader and compares what it reports, written down as one line of notes.
 * The reader calls a method of the handler for each value, name, start and end, and Drop when it
 * gives up an array or object already begun. Strict reading stops at the first mistake with a
 * message naming the line; lenient reading repairs or drops what it can and fails only on some
 * damage. Both are tried on sound texts, on chosen mistakes, on extreme nesting and on a text
 * damaged at each position.
 */
#include "engine/text/JsonReader.h"

#include "engine/text/JsonWriter.h"

#include <gtest/gtest.h>
#include <vector>

using namespace Engine;

namespace {

/// Writes down what a reader reports, with # before a whole number; a dropped array or object becomes null.
struct Notes {
    std::string text;
    // Where in text each array or object still open begins, the innermost last.
    std::vector<size_t> starts;

    void Null() { text += "null "; }
    void Bool(bool value) { text += value ? "true " : "false "; }
    // Two overloads, so the notes show which kind the reader chose: 3 is noted as #3 and 3.0 as 3.
    void Number(int64_t value) { text += "#" + std::to_string(value) + " "; }
    void Number(double value) { text += NumberText(value).ToString() + " "; }
    void Text(std::string_view value) { text += "'" + std::string(value) + "' "; }
    void Key(std::string_view name) { text += std::string(name) + "="; }
    void StartArray() { Start("[ "); }
    void EndArray() { End("] "); }
    void StartObject() { Start("{ "); }
    void EndObject() { End("} "); }
    // Takes back everything noted since the innermost start and puts null there. With "[ #1 { a="
    // the starts are 0 and 5; cutting at 5 leaves "[ #1 null ". Something must be open.
    void Drop() {
        text.resize(starts.back());
        End("null ");
    }
    void Start(const char* sign) {
        starts.push_back(text.size());
        text += sign;
    }
    void End(const char* sign) {
        starts.pop_back();
        text += sign;
    }
};

// Gives the notes of a strict reading, or the message of its error, so that both can be compared
// as text.
std::string Read(std::string_view text) {
    // A copy of the exact size, so that a sanitizer sees the reader step past the end.
    const std::vector<char> exact(text.begin(), text.end());
    Notes notes;
    try {
        JsonReader({exact.data(), exact.size()}).Read(notes);
    } catch (const JsonError& error) {
        return error.what();
    }
    // Each value leaves a space behind it; the last one is taken off.
    return notes.text.substr(0, notes.text.size() - 1);
}

std::string ReadLeniently(std::string_view text) {
    const std::vector<char> exact(text.begin(), text.end());
    Notes notes;
    try {
        JsonReader({exact.data(), exact.size()}).ReadLeniently(notes);
    } catch (const JsonError&) {
        // Only the fact of an error counts here, not its message.
        return "error";
    }
    return notes.text.substr(0, notes.text.size() - 1);
}

}  // namespace

TEST(JsonReader, ReadsTheSameInBothWays) {
    struct Case {
        const char *text, *notes;
    };
    for (const Case& c :
         {Case{R"({"a":1,"b":[true,false,null],"c":{}})", "{ a=#1 b=[ true false null ] c={ } }"},
          Case{" [ 1 , -2 ,\n[ ] ] ", "[ #1 #-2 [ ] ]"},
          Case{"[3,3.0,2.5,1E+15,-1e-05,0,-0]", "[ #3 3 2.5 1E+15 -1E-05 #0 #0 ]"},
          Case{"[9223372036854775807,-9223372036854775808,1234567890123456789]",
               "[ #9223372036854775807 #-9223372036854775808 #1234567890123456789 ]"},
          Case{R"(["\"\\\/\b\f\n\r\t","\u0433\u043E","\ud83d\ude00","a long text\nwith \u00e9 in it"])",
               "[ '\"\\/\b\f\n\r\t' 'го' '😀' 'a long text\nwith é in it' ]"},
          Case{R"(["\ud83d","\ud83d\u0041","\ude00"])", "[ '\uFFFD' '\uFFFDA' '\uFFFD' ]"},
          Case{R"({"":"","лавка":"длинный текст без знаков"})", "{ ='' лавка='длинный текст без знаков' }"},
          Case{"12", "#12"}, Case{"\"text\"", "'text'"}}) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(Read(c.text), c.notes);
        EXPECT_EQ(ReadLeniently(c.text), c.notes);
    }
}

TEST(JsonReader, ReadsWholeNumbersOfEveryLength) {
    const std::string digits = "9081726354463728190";
    // Lengths 1 to 18, each starting with 9 and so without a leading zero. The number is read once
    // up to the very end of the text and once with a minus and a comma around it.
    for (size_t length = 1; length < digits.size(); length++) {
        const std::string number = digits.substr(0, length);
        EXPECT_EQ(Read(number), "#" + number);
        EXPECT_EQ(Read("[-" + number + ",true]"), "[ #-" + number + " true ]");
    }
}

TEST(JsonReader, NamesLineAndWhatWasExpected) {
    struct Case {
        const char *text, *message;
    };
    for (const Case& c : {Case{"", "line 1: expected a value"},
                          Case{"{\n\"a\":1\n\"b\":2}", "line 3: expected ',' or '}'"},
                          Case{"{\n\"a\":1,\n}", "line 3: expected a name in quotes"},
                          Case{"{\n\"a\" 1}", "line 2: expected ':'"},
                          Case{"[1,]", "line 1: expected a value"},
                          Case{"[1\n\n", "line 3: expected ',' or ']'"},
                          Case{"[\"open\n,1]", "line 1: expected a closing quote"},
                          Case{"[\"open", "line 1: expected a closing quote"},
                          Case{"[\"a\\", "line 1: expected a closing quote"},
                          Case{"[\"\\q\"]", "line 1: expected a known escape after the backslash"},
                          Case{"[\"\\u12\"]", "line 1: expected four hexadecimal digits"},
                          Case{"\n// note\n1", "line 2: expected a value"},
                          Case{"[True]", "line 1: expected a value"},
                          Case{"[01]", "line 1: expected a number"},
                          Case{"[1.]", "line 1: expected a number"},
                          Case{"[-]", "line 1: expected a number"},
                          Case{"[12ab]", "line 1: expected a number"},
                          Case{"[9223372036854775808]", "line 1: expected a number"},
                          Case{"1\n2", "line 2: expected the end of the text"},
                          Case{"[1,\n\"\xFF\"]", "line 2: expected UTF-8 text"}}) {
        EXPECT_EQ(Read(c.text), c.message) << c.text;
    }
}

TEST(JsonReader, MakesTheBestOfDamage) {
    struct Case {
        const char *text, *notes;
    };
    // Extra or missing commas are overlooked, and reading ends after the first whole value. A
    // missing colon or an unknown word drops what surrounds it, even the outer object in the case
    // with nil. An unknown escape is left out together with its letter. Small differences matter:
    // an object cut off after "1 " becomes null, but cut off right after the 1 it is an error.
    for (const Case& c : {Case{"[1,,2,]", "[ #1 #2 ]"},
                          Case{"[1 2]", "[ #1 #2 ]"},
                          Case{R"({,"a":1})", "{ a=#1 }"},
                          Case{R"({"a":1}{"b")", "{ a=#1 }"},
                          Case{R"({"a" 1})", "null"},
                          Case{"[1:2]", "null"},
                          Case{"True", "null"},
                          Case{"tru", "null"},
                          Case{"[tru]", "null"},
                          Case{"[}]", "[ null ]"},
                          Case{R"({"a":} })", "{ a=null }"},
                          Case{R"({"a":[nil ],"b":2})", "null"},
                          Case{R"({"a":{"b" 1},"c":2})", "null"},
                          Case{R"({5a":1})", "{ a=#1 }"},
                          Case{R"("a\qb")", "'ab'"},
                          Case{"\"a\\éb\"", "'ab'"},
                          Case{"\"open", "'open'"},
                          Case{"\"open\\", "'open'"},
                          Case{"\"two\nlines\"", "'two\nlines'"},
                          Case{"007", "#7"},
                          Case{"1.", "1"},
                          Case{R"({"a":1 )", "null"},
                          Case{" ", "null"},
                          Case{"", "error"},
                          Case{R"({"a":1)", "error"},
                          Case{R"("\u12")", "error"},
                          Case{R"("\u123"x)", "error"},
                          Case{"1-2", "error"},
                          Case{"12ab", "error"},
                          Case{"-", "error"},
                          Case{"9223372036854775808", "error"}}) {
        EXPECT_EQ(ReadLeniently(c.text), c.notes) << c.text;
    }
}

TEST(JsonReader, StopsBeforeTheStackOverflows) {
    // Enough open brackets to exhaust the stack if each took a nested call without a limit.
    const std::string deep(100'000, '[');
    EXPECT_EQ(Read(deep), "line 1: expected less nesting");
    EXPECT_EQ(ReadLeniently(deep), "error");
    const std::string allowed = std::string(JsonReader::DeepestLevel, '[') + std::string(JsonReader::DeepestLevel, ']');
    // Closed arrays must give their level back: two come first, then the nesting goes down to
    // exactly DeepestLevel, with the outer bracket replaced by a new one. The notes begin with "[
    // [ ]", an error would begin with "line".
    EXPECT_EQ(Read("[" + std::string("[],[],") + allowed.substr(1, allowed.size() - 2) + "]").substr(0, 5), "[ [ ]");
}

// Whatever is cut from a text or changed in it, the reader ends, and reads nothing outside.
TEST(JsonReader, SurvivesAnyDamage) {
    const std::string text = R"({"a":[1,-2.5e3,"x\u0433\\"],"b":{"c":null,"d":true}})";
    // The first round cuts the text to nothing, so the empty text is tried too.
    for (size_t at = 0; at < text.size(); at++) {
        Read(text.substr(0, at));
        ReadLeniently(text.substr(0, at));
        // Signs with a meaning in JSON, parts of numbers and escapes, and \xD0, which begins a two
        // byte character and is broken without its second byte. The results don't matter: only a
        // crash, another kind of exception or a sanitizer's report fails the test.
        for (const char letter : std::string_view("{}[],:\"\\0-ex \n\xD0")) {
            std::string damaged = text;
            damaged[at] = letter;
            Read(damaged);
            ReadLeniently(damaged);
        }
    }
}
