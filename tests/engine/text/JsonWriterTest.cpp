/*
 * Compares the exact bytes that a JsonWriter appends to a string with the JSON expected: escapes,
 * number forms and layout. For the layout, a JsonReader drives the writer directly, so its events
 * are tested along with the output.
 */
#include "engine/text/JsonWriter.h"

#include "engine/text/JsonReader.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

std::string Rewrite(std::string_view text, JsonWriter::Layout layout) {
    std::string result;
    JsonWriter writer(result, layout);
    JsonReader(text).Read(writer);
    return result;
}

}  // namespace

TEST(JsonWriter, WritesTextsToTheByte) {
    struct Case {
        std::string_view text, json;
    };
    for (const Case& c :
         {Case{"\"\\\t\u00E9\v", R"("\"\\\t\u00e9\u000b")"}, Case{"\b\n\f\r/'~", R"("\b\n\f\r/'~")"},
          Case{"\x7F лавка", R"("\u007f \u043b\u0430\u0432\u043a\u0430")"}, Case{"😀", R"("\ud83d\ude00")"},
          Case{"a\xFFz", R"("a\ufffdz")"}, Case{std::string_view("\0", 1), R"("\u0000")"}, Case{"", R"("")"}}) {
        std::string json;
        JsonWriter(json).Text(c.text);
        EXPECT_EQ(json, c.json);
    }
}

TEST(JsonWriter, WritesNumbersInTheirOwnWidth) {
    std::string json = "numbers: ";
    JsonWriter writer(json);
    writer.StartArray();
    writer.Number(3.0);
    // The float keeps its own precision: widened to a double it would show as 0.100000001490116.
    writer.Number(0.1f);
    writer.Number(1e15);
    writer.Number(UINT64_MAX);
    // JSON has no form for NaN or infinity, so both become null.
    writer.Number(std::nan(""));
    writer.Number(-INFINITY);
    writer.EndArray();
    EXPECT_EQ(json, "numbers: [3,0.1,1E+15,18446744073709551615,null,null]");
}

TEST(JsonWriter, LaysOutAnew) {
    const std::string compact = R"({"a":[1,[],{}],"b":{"c":"\u0433\u0007"},"d":[[2],null]})";
    const std::string readable = R"({
  "a": [
    1,
    [],
    {}
  ],
  "b": {
    "c": "г\u0007"
  },
  "d": [
    [
      2
    ],
    null
  ]
})";
    // The letter stays raw in the readable layout and is escaped in the compact one, so both
    // directions must encode it anew.
    EXPECT_EQ(Rewrite(compact, JsonWriter::Layout::Readable), readable);
    EXPECT_EQ(Rewrite(readable, JsonWriter::Layout::Compact), compact);
}
