/*
 * Checks how single values that objects register under a key get into the profile and back. A
 * Keeper subscribes a writer and a reader when it is built; a save then collects the values into
 * the section "cdt", or into one for the scene, and a load hands them out in passes. A key without
 * an owner stays in its section, and so does a value that its owner failed to read. The last test
 * covers values that belong to the machine and live in PlayerPrefs.
 */
#include "player/profile/PlayerData.h"

#include "core/config/SceneData.h"
#include "core/data/PlayerPrefs.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/store/PreferenceStore.h"
#include "engine/types/NoMistakes.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

using Pass = PlayerData::Pass;
using enum PlayerStoredBase::SerializationSystem;

/// Keeps one number in the profile.
class Keeper final : public Counted {
public:
    // Subscribing can call Read at once, so it happens in the body, when the value and the other
    // fields are initialized and won't be reset afterwards.
    explicit Keeper(std::string keeperKey, Pass pass = Pass::Default, bool isMultiplayer = false)
        : key(std::move(keeperKey)) {
        isAccepted = PlayerData::SerializationSubscribe(key, Bind<&Keeper::Write>(this), Bind<&Keeper::Read>(this),
                                                        pass, isMultiplayer);
    }

    Value Write(Player&) {
        if (fails) throw std::runtime_error("no " + key);
        return value;
    }
    void Read(Player&, const Value& saved) {
        reads += key + ' ';
        if (fails) throw std::runtime_error("no " + key);
        value = saved;
    }

    // Shared by the keepers, so it shows the order across them. It outlives a test, so it has to
    // be cleared before a comparison.
    static inline std::string reads;
    std::string key;
    bool isAccepted, fails = false;
    Value value;
};

std::string Section(const ProfileDictionary& profile, std::string_view key = "cdt") {
    const auto found = profile.find(key);
    return found != profile.end() ? found->second : "missing";
}

}  // namespace

TEST(PlayerData, KeepsValuesOfThoseWhoRegister) {
    // Level 9 keeps this profile, which has no version, from beginning anew as one below level 4
    // would.
    TestPlayer player({{"cdt", R"({"old":[1,2],"coins":5})"}, {"lvl", "9"}});
    const auto coins = MakeShared<Keeper>("coins");
    EXPECT_TRUE(coins->isAccepted);
    EXPECT_EQ(coins->value, Value(5));
    // A key has one owner for as long as that owner lives.
    EXPECT_FALSE(MakeShared<Keeper>("coins")->isAccepted);

    const auto pearls = MakeShared<Keeper>("pearls");
    EXPECT_TRUE(pearls->value.IsNone());
    coins->value = 6;
    // Without the flag, Get returns the value last read or saved; with it, the owner is asked.
    EXPECT_EQ(PlayerData::Get<int>("coins"), 5);
    EXPECT_EQ(PlayerData::Get<int>("coins", true), 6);
    EXPECT_EQ(Section(player.Save()), R"({"old":[1,2],"coins":6})");

    coins->fails = true;
    pearls->value = 1;
    EXPECT_EQ(Section(player.Save()), R"({"old":[1,2],"coins":6,"pearls":1})") << "who fails keeps the last value";
    EXPECT_THAT(player.TakeLog(), testing::HasSubstr("no coins"));

    coins->fails = false;
    // An empty value removes the key. The value of "pearls" stays, although nobody writes it any
    // more.
    coins->value = {};
    PlayerData::SerializationUnsubscribe("pearls");
    EXPECT_EQ(Section(player.Save()), R"({"old":[1,2],"pearls":1})");
}

TEST(PlayerData, TheDeadMakeRoom) {
    TestPlayer player;
    // This keeper dies at the end of the statement, which frees its key for the next one.
    MakeShared<Keeper>("coins");
    EXPECT_TRUE(MakeShared<Keeper>("coins")->isAccepted);
    EXPECT_EQ(Section(player.Save()), "missing");
}

TEST(PlayerData, ReadsInPasses) {
    TestPlayer player;
    SceneObject::Create("scene").Add<SceneData>();
    const auto late = MakeShared<Keeper>("default");
    const auto scene = MakeShared<Keeper>("scene", Pass::Scene);
    const auto early = MakeShared<Keeper>("early", Pass::Early);
    const auto sceneEarly = MakeShared<Keeper>("sceneEarly", Pass::SceneEarly);
    Keeper::reads.clear();
    player.Reload();
    // The passes decide: the keepers were registered in the opposite order.
    EXPECT_EQ(Keeper::reads, "sceneEarly early scene default ");
}

TEST(PlayerData, AValueThatItsOwnerCantReadStaysAsItIs) {
    TestPlayer player;
    const auto early = MakeShared<Keeper>("early", Pass::Early);
    const auto coins = MakeShared<Keeper>("coins"), pearls = MakeShared<Keeper>("pearls");
    early->fails = coins->fails = true;
    player.Load({{"cdt", R"({"early":1,"coins":2,"pearls":3})"}, {"ver", "1.5"}});
    EXPECT_THAT(player.TakeLog(),
                testing::AllOf(testing::HasSubstr("early can't be read: std::runtime_error: no early"),
                               testing::HasSubstr("coins can't be read")));
    EXPECT_EQ(pearls->value, Value(3));

    // Both owners work again and hold a 9, yet the 1 and the 2 stay in the profile, because a
    // value that couldn't be read must not be overwritten. The reload then gives "coins" its 2
    // back.
    early->fails = coins->fails = false;
    early->value = coins->value = pearls->value = 9;
    EXPECT_EQ(Section(player.Save()), R"({"early":1,"coins":2,"pearls":9})");
    player.Reload();
    EXPECT_EQ(coins->value, Value(2));
    EXPECT_EQ(Section(player.Save()), R"({"early":1,"coins":2,"pearls":9})");
}

TEST(PlayerData, WhoComesLateInALoadGetsTheValueToo) {
    TestPlayer player;
    Shared<Keeper> coins;
    // The keeper is created by a listener of the load itself, so the loaded values have to be
    // available by then.
    Player::OnLoaded.Add(&player.Get(), [&] { coins = MakeShared<Keeper>("coins"); });
    player.Load({{"cdt", R"({"coins":5})"}, {"ver", "1.5"}});
    EXPECT_EQ(coins->value, Value(5));
    EXPECT_EQ(Section(player.Save()), R"({"coins":5})");
}

TEST(PlayerData, EachSceneHasItsOwn) {
    TestPlayer player;
    const auto road = MakeShared<Keeper>("road", Pass::Scene);
    const auto coins = MakeShared<Keeper>("coins");
    NoMistakes context;
    SceneObject& town = SceneObject::Create("town");
    ReadFields(town.Add<SceneData>(), {{"key", "town"}}, context);
    road->value = 1;
    coins->value = 2;
    const ProfileDictionary saved = player.Save();
    EXPECT_EQ(Section(saved, "cdt_town"), R"({"road":1})");
    EXPECT_EQ(Section(saved), R"({"coins":2})");

    // With the town gone, the island is the scene that counts. It has no section yet, so "road" is
    // empty there, while "coins" belongs to all scenes.
    town.DestroyNow();
    ReadFields(SceneObject::Create("island").Add<SceneData>(), {{"key", "island"}}, context);
    player.Load(saved);
    EXPECT_TRUE(road->value.IsNone());
    EXPECT_EQ(coins->value, Value(2));

    // The legacy format has a single section, whose scene values belong to the main scene.
    const auto old = JsonObject::FromJson(R"({"road":3,"coins":4})");
    for (const bool isMainScene : {false, true}) {
        PlayerData& data = *PlayerData::Current();
        // Clears the values of the round before. Otherwise the 4 of "coins" could be a leftover in
        // the second round.
        data.Unload();
        data.BeforeDeserializeCompatibility(old, nullptr, isMainScene, LegacySingleScene);
        data.DeserializeCompatibility(old, nullptr, isMainScene, LegacySingleScene);
        EXPECT_EQ(road->value, isMainScene ? Value(3) : Value());
        EXPECT_EQ(coins->value, Value(4));
    }
}

TEST(PlayerData, KeepsWhatBelongsToTheMachine) {
    TemporaryFolder folder;
    PreferenceStore store(folder.path);
    PlayerPrefs::Use(&store);
    PlayerPrefs::SetString(PlayerData::GlobalKey, R"({"runs":3,"other":"x"})");
    {
        // Lives in an inner block, so that it is gone before PlayerPrefs lets go of the store.
        TestPlayer player;
        const auto coins = MakeShared<Keeper>("coins");
        player.Save();
        EXPECT_EQ(PlayerData::GlobalSerializationSubscribe<int>("runs", [] { return Value(4); }), 3);
        // A second subscriber to the same key is ignored, so the live value is 4 and not 5.
        PlayerData::GlobalSerializationSubscribe<int>("runs", [] { return Value(5); });
        EXPECT_EQ(PlayerData::GetGlobal<int>("runs", true), 4);
        player.Save();
        EXPECT_EQ(PlayerPrefs::GetString(PlayerData::GlobalKey), R"({"runs":3,"other":"x"})")
            << "written with keyed data only";
        // Now the profile has a keyed value, so the save writes the machine's section too. It
        // replaces "runs" and keeps "other", which has no owner.
        coins->value = 1;
        player.Save();
        EXPECT_EQ(PlayerPrefs::GetString(PlayerData::GlobalKey), R"({"runs":4,"other":"x"})");
    }
    PlayerPrefs::Use(nullptr);
}

}  // namespace Tolvar::SDK
