/*
 * Checks how saved JSON is turned into typed values and lists of records, and back. Single values
 * are converted where possible and otherwise replaced by the caller's fallback, so old or partly
 * wrong data still loads. Lists of records drop the entries that can't be read, report them
 * through OnDamage and the log, and keep the rest.
 */
#include "core/data/JSONHelper.h"

#include "core/data/ISerializable.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

enum class Mood : uint8_t { Calm, Merry };

Shared<JsonObject> Saved(std::string_view text) { return JsonObject::FromJson(text); }

TEST(JSONHelper, GivesWhatIsThereAsTheTypeAskedFor) {
    TestEngine engine;
    const Shared<JsonObject> saved = Saved(
        R"({"half":12.5,"odd":13.5,"text":"12","many":300,"yes":"TRUE","two":2,"name":"Merry","none":null,"list":[1]})");
    // Halves round to the even neighbour: 12.5 gives 12 and 13.5 gives 14.
    EXPECT_EQ(JSONHelper::Get<int>(saved, "half"), 12);
    EXPECT_EQ(JSONHelper::Get<int>(saved, "odd"), 14);
    // The fallback also sets the wanted type: an int here, the enum Mood and a double further
    // down.
    EXPECT_EQ(JSONHelper::Get(saved, "text", 5), 12);
    EXPECT_TRUE(JSONHelper::Get<bool>(saved, "yes"));
    EXPECT_TRUE(JSONHelper::Get<bool>(saved, "two"));
    EXPECT_EQ(JSONHelper::Get(saved, "name", Mood::Calm), Mood::Merry);
    EXPECT_EQ(JSONHelper::Get(saved, "two", 0.5), 2.0);

    // A null, a missing key, a value of an unsuitable kind and a null object all give the fallback
    // without a log entry.
    EXPECT_EQ(JSONHelper::Get(saved, "none", 5), 5);
    EXPECT_EQ(JSONHelper::Get(saved, "missing", 5), 5);
    EXPECT_EQ(JSONHelper::Get(saved, "list", 5), 5);
    EXPECT_EQ(JSONHelper::Get(Shared<JsonObject>(), "text", 5), 5);
    EXPECT_EQ(engine.TakeLog(), "");
    // 300 is beyond the 255 that a uint8_t can hold, so the fallback is used, and this time it is
    // logged.
    EXPECT_EQ(JSONHelper::Get<uint8_t>(saved, "many", 7), 7);
    EXPECT_NE(engine.TakeLog(), "");

    int level = 3;
    // On failure TryGet leaves the caller's variable as it was.
    EXPECT_FALSE(JSONHelper::TryGet(saved, "missing", level));
    EXPECT_EQ(level, 3);
    EXPECT_TRUE(JSONHelper::TryGet(saved, "two", level));
    EXPECT_EQ(level, 2);

    EXPECT_EQ(JSONHelper::GetForced<JsonArray>(saved, "list")->size(), 1u);
    // The stored value is a list, not an object, so an empty object comes back and the caller
    // needn't check for null.
    EXPECT_EQ(JSONHelper::GetForced<JsonObject>(saved, "list")->Count(), 0u);
}

TEST(JSONHelper, ReadsTextsOfTheWantedKindOnly) {
    const TestEngine engine;
    // Empty text and JSON of the other kind give null, whereas text that breaks off in the middle
    // throws.
    EXPECT_FALSE(JsonObject::FromJson(""));
    EXPECT_FALSE(JsonObject::FromJson("[1]"));
    EXPECT_EQ(JsonArray::FromJson("[1]")->front(), Value(int64_t{1}));
    EXPECT_FALSE(JsonArray::FromJson("{}"));
    EXPECT_THROW(JsonObject::FromJson(R"({"a":1)"), JsonError);
}

// Answers are stored again, and must stay readable whatever bytes they came with.
TEST(JSONHelper, MakesProperTextOfDamagedText) {
    const TestEngine engine;
    for (const char* text : {"{\"a\":[1,-2.5:\306c\":5:\346c\":nul=nul=l,\"dc\":5:\346\":\001\n}}",
                             "{\"\xF0\x9F\":\"\xFF\\ud83d\"}", "{\"a\":\"\\\xD0\xB3\x80\"}"}) {
        const std::string written = JsonObject::FromJson(text)->ToJson();
        // The strict reader throws on malformed text, so this holds only if the written form is
        // proper JSON, and both readers must then agree on its content.
        EXPECT_EQ(Json::Write(Json::ReadLeniently(written)), Json::Write(Json::Read(written))) << written;
    }
}

// A new coin is worth 1, but one read without "w" is worth 9, so the tests can tell a coin that
// was never read from one read from nothing.
struct Coin : ISerializable<> {
    int worth = 1;
    Shared<JsonObject> Serialize() const override {
        auto saved = MakeShared<JsonObject>();
        saved->Set("w", worth);
        return saved;
    }
    void Deserialize(const Shared<JsonObject>& saved) override {
        worth = JSONHelper::Get(saved, "w", 9);
        // Throwing is how a record rejects its data; the list reader catches it and leaves the
        // record out.
        if (worth < 0) throw std::runtime_error(fmt::format("a coin of {}", worth));
    }
};
struct SharedCoin final : Counted, Coin {};

TEST(JSONHelper, SavesListsOfRecords) {
    TestEngine engine;
    const auto saved = MakeShared<JsonObject>();
    // The null pointer in the list isn't saved, so one entry is written for two elements.
    saved->Set("coins", JSONHelper::Serialize(std::vector{MakeShared<SharedCoin>(), Shared<SharedCoin>()}));
    EXPECT_EQ(Json::Write(saved), R"({"coins":[{"w":1}]})");
    EXPECT_EQ(JSONHelper::Deserialize<SharedCoin>(saved, "coins").at(0)->worth, 1);
    EXPECT_TRUE(JSONHelper::Deserialize<Coin>(saved, "notes").empty());

    const std::vector<Coin> coins = JSONHelper::Deserialize<Coin>(JsonArray::FromJson(R"([{"w":5},null])"));
    // A null entry still makes a record: it is read from a null object, and "w" falls back to 9.
    EXPECT_EQ(JSONHelper::Serialize(coins)->ToJson(), R"([{"w":5},{"w":9}])");

    std::string damage;
    JSONHelper::OnDamage.Add(nullptr, [&](const std::string& part) { damage += part; });
    const std::vector<Coin> rest =
        JSONHelper::Deserialize<Coin>(JsonArray::FromJson(R"([{"w":1},5,{"w":-1},{"w":2}])"));
    // The 5 is no object and the coin of -1 throws. Both are left out, and their neighbours keep
    // their order.
    EXPECT_EQ(JSONHelper::Serialize(rest)->ToJson(), R"([{"w":1},{"w":2}])");
    EXPECT_THAT(damage, testing::AllOf(testing::HasSubstr(": 5"), testing::HasSubstr("a coin of -1")));
    EXPECT_NE(engine.TakeLog(), "");

    const Shared<JsonArray> numbers = JSONHelper::ToJsonArray(std::vector{1, 2});
    numbers->push_back(nullptr);
    // A null among plain numbers becomes 0 and keeps its place.
    EXPECT_EQ(JSONHelper::FromJsonArray<int>(numbers), (std::vector{1, 2, 0}));
}

}  // namespace
}  // namespace Tolvar::SDK
