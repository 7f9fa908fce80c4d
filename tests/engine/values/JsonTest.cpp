/*
 * Tests reading and writing of JSON: texts that come back unchanged, values that JSON has no kind
 * for, and damaged input. The compact form is compared letter by letter, which also fixes the
 * order of members as that of the text. The readable layout is checked by reading it again.
 */
#include "engine/values/Json.h"

#include "engine/TestEngine.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {
namespace {

enum class State { Closed, Open };

TEST(Json, ComesBackFromItsText) {
    const TestEngine engine;
    const std::string text =
        R"({"b":[1,-2.5,true,null,[],{}],"a":{"long names and values":"also take more than their place"},"c":"\u00e9"})";
    const Value value = Json::Read(text);
    EXPECT_EQ(Json::Write(value), text);
    EXPECT_EQ(value.Map()->Get("b").List()->front(), Value(1));
    EXPECT_EQ(value, Json::Read(Json::Write(value, JsonWriter::Layout::Readable)));
}

TEST(Json, WritesOtherValuesAsText) {
    const TestEngine engine;
    // State(9) has no name, so it becomes the text of its number.
    const Value value = MakeShared<ValueList>(
        std::initializer_list<Value>{State::Open, State(9), u'x', 0.1f, ~0ull, DateTime::FromSeconds(0), 3.0});
    EXPECT_EQ(Json::Write(value), R"(["Open","9","x",0.1,18446744073709551615,"1/1/0001 12:00:00 AM",3])");
}

TEST(Json, DropsWhatIsDamagedWithAllItHeld) {
    const TestEngine engine;
    // A name without a value spoils the map around it, which becomes null, while the list goes on.
    // Of two members "a" the later one stays.
    EXPECT_EQ(Json::Write(Json::ReadLeniently(R"([1,{"a":[1,2],"b"},{"a":1,"a":{"c":2}}])")),
              R"([1,null,{"a":{"c":2}}])");
    EXPECT_THROW(Json::Read("[1,]"), JsonError);
}

}  // namespace
}  // namespace Engine
