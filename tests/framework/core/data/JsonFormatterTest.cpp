/*
 * Checks the indented form of JSON text and the emptying of nested containers.
 */
#include "core/data/JsonFormatter.h"

#include "engine/TestEngine.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

TEST(JsonFormatter, IndentsOutsideStrings) {
    // Object members get a line each, while plain list elements share one.
    EXPECT_EQ(ToString(*TryParseObject(R"({"a":1,"b":[1,2]})")), "{\n  \"a\": 1,\n  \"b\": [\n    1, 2\n  ]\n}");
    // The first string ends after an escaped backslash, the second contains an escaped quote;
    // brackets and commas inside must not cause line breaks.
    EXPECT_EQ(JsonFormatter::prettyPrint(R"([ "a\\", "\", {:" ])"),
              "[\n  "
              R"("a\\", "\", {:")"
              "\n]");
    for (const char* broken : {"[1]]", "1,2"}) EXPECT_EQ(JsonFormatter::prettyPrint(broken), std::nullopt) << broken;
}

TEST(JsonObject, ClearsNestedContainersThatOthersHold) {
    const auto outer = TryParseObject(R"({"list": [{"a": 1}]})");
    // These values keep the nested containers alive, so that their emptying can be seen.
    const Value list = outer->Get("list"), inner = list.List()->front();
    ClearRecursive(*outer);
    EXPECT_EQ(Json::Write(outer) + Json::Write(list) + Json::Write(inner), "{}[]{}");
}

}  // namespace
}  // namespace Tolvar::SDK
