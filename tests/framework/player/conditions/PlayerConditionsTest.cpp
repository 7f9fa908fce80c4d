/*
 * Checks how conditions, triggers, statistics and version reactors follow the player's profile and
 * level. Conditions are read from JSON, initialized and then driven by level changes, unloads and
 * loads of the fixture's player. Lock stands for a condition that the test opens by hand. The
 * version tests load profiles of an older version on a device of version 1.5, and their reactors
 * write to one shared journal, so that both their choice and their order can be compared as a
 * text.
 */
#include "player/conditions/ConditionPlayer.h"
#include "player/conditions/OnUnlockConditions.h"
#include "player/conditions/PlayerEvents.h"
#include "player/conditions/PlayerLevelUpActionTrigger.h"
#include "player/conditions/UnlockConditionPlayer.h"
#include "player/conditions/VCReactor.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

// The text has to be a JSON object, as the result of Map is dereferenced unchecked.
template<class T>
Shared<T> Read(const std::string& fields) {
    auto object = MakeShared<T>();
    FieldContext context;
    ReadFields(*object, *Json::Read(fields).Map(), context);
    return object;
}

/// A condition that the test unlocks.
class Lock final : public UnlockConditionPlayer {
public:
    static void Describe(TypeBuilder<Lock>& type) {
        type.Name("Lock").Base<UnlockConditionPlayer>().Field("isOpen", &Lock::isOpen);
    }
    bool Init(Ref<Tracked> newOwner) override {
        UnlockConditionPlayer::Init(newOwner);
        Locks().push_back(this);
        // The call is qualified because a plain Lock() in this class would name the class and
        // create a temporary object.
        SDK::UnlockCondition::Lock();
        return IsUnlocked();
    }
    void Open() {
        // The flag is set before TryUnlock, so that a check made there through CheckUnlocked
        // already sees it.
        isOpen = true;
        TryUnlock();
    }
    static std::vector<Ref<Lock>>& Locks() {
        // The list is allocated once and not destroyed at exit. It outlives each test, which is
        // why the fixture clears it: front() then gives the first lock of the current test.
        static auto* locks = new std::vector<Ref<Lock>>;
        return *locks;
    }

protected:
    bool CheckUnlocked(bool) override { return isOpen; }

private:
    bool isOpen = false;
};

class PlayerConditionsTest : public testing::Test {
protected:
    PlayerConditionsTest() {
        Type::Register<Lock>();
        Lock::Locks().clear();
    }

    // Has to be declared before player, whose initializer calls it.
    TestPlayer test;
    Player& player = test.Get();
};

TEST_F(PlayerConditionsTest, LevelsAndSessionsFollowTheProfile) {
    const auto level = Read<ConditionLevel>(R"({"Level": 3})");
    const auto session = Read<ConditionSession>(R"({"minSession": 2})");
    level->Init();
    session->Init();
    EXPECT_FALSE(level->IsTrue());
    EXPECT_FALSE(session->IsTrue());
    player.SetLevel(3);
    EXPECT_TRUE(level->IsTrue());

    // Without a profile the condition no longer holds. The next profile has level 2, below the
    // required 3, so it stays false, while session 2 meets the minimum of 2.
    player.Unload();
    EXPECT_FALSE(level->IsTrue());
    test.Load({{"ver", "1.5"}, {"lvl", "2"}, {"sno", "2"}});
    EXPECT_FALSE(level->IsTrue());
    EXPECT_TRUE(session->IsTrue());

    level->DeInit();
    // Level 4 would satisfy the condition, so a false result shows that it stopped following the
    // player.
    player.SetLevel(4);
    EXPECT_FALSE(level->IsTrue());
}

TEST_F(PlayerConditionsTest, AListIsUnlockedByAllOrAny) {
    struct Case {
        const char* conditions;
        bool any, isUnlocked;
    };
    const char *open = R"({"type": "Lock", "isOpen": true})", *closed = R"({"type": "Lock"})";
    const std::string both = std::string(closed) + "," + open;
    // An empty list is unlocked if all conditions are required and locked if any one would do.
    // With one closed and one open lock it is the other way round.
    for (const Case& c : {Case{"", false, true}, Case{"", true, false}, Case{both.c_str(), false, false},
                          Case{both.c_str(), true, true}, Case{open, false, true}, Case{closed, true, false}}) {
        SCOPED_TRACE(std::string(c.conditions) + (c.any ? " any" : " all"));
        const auto list =
            Read<UnlockConditionList>(fmt::format(R"({{"any": {}, "conditions": [{}]}})", c.any, c.conditions));
        EXPECT_EQ(list->Init(&player), c.isUnlocked);
        list->Unsubscribe();
    }
}

TEST_F(PlayerConditionsTest, AnObjectShowsOnceItsConditionIsUnlocked) {
    SceneObject& object = SceneObject::Create("gate");
    // The object is inactive while its component is added, so the condition is read before
    // activation makes the component act on it.
    object.SetActive(false);
    FieldContext context;
    ReadFields(object.Add<OnUnlockConditions>(), *Json::Read(R"({"condition": {"type": "Lock"}})").Map(), context);
    object.SetActive(true);
    EXPECT_FALSE(object.IsActive());
    Lock::Locks().front()->Open();
    EXPECT_TRUE(object.IsActive());

    // This load is not waited for, unlike test.Load, so the hidden state during loading can be
    // seen. The object then shows again without a second Open, as nothing sets isOpen back to
    // false.
    player.LoadProfile({});
    EXPECT_FALSE(object.IsActive());
    test.Step(5);
    EXPECT_TRUE(object.IsActive());
}

TEST_F(PlayerConditionsTest, ATriggerFiresForEachLevel) {
    const auto trigger = MakeShared<PlayerLevelUpActionTrigger>();
    int fired = 0;
    trigger->OnTriggered().Add(&player, [&] { ++fired; });
    trigger->Init();
    // The repeated 2 is no new level and the 4 comes after DeInit, so only the first 2 and the 3
    // count.
    for (const int level : {2, 2, 3}) player.SetLevel(level);
    trigger->DeInit();
    player.SetLevel(4);
    EXPECT_EQ(fired, 2);
}

TEST_F(PlayerConditionsTest, StatisticsHearOfStartsDaysAndLevels) {
    // Drops what the fixture's own first load has logged.
    test.TakeInfo();
    player.Unload();
    test.Load({});
    EXPECT_EQ(test.TakeInfo(), "[Statistics] FIRST");
    // A copy is needed, because Save returns a reference to the store's dictionary, which later
    // saves overwrite.
    const ProfileDictionary saved = test.Save();
    player.Unload();
    test.Load(saved);
    EXPECT_EQ(test.TakeLog(), "");
    // 86,400 seconds are one day, so the profile first started on the day before now reports day
    // 1.
    test.PassTime(86'400);
    player.Unload();
    test.Load(saved);
    EXPECT_EQ(test.TakeInfo(), "[Statistics] LOGIN day=1");
    player.SetLevel(2);
    EXPECT_THAT(test.TakeInfo(), testing::StartsWith("[Statistics] LEVEL"));
}

// Versions -----------------------------------------------------------------------------------------------------------

std::string& Journal() {
    static auto* journal = new std::string;
    return *journal;
}

struct Gift : VCPackBase {
    static void Describe(TypeBuilder<Gift>& type) { type.Base<VCPackBase>().Field("name", &Gift::name); }
    std::string name;
};

class Gifts final : public VCReactorOf<Gift> {
public:
    static void Describe(TypeBuilder<Gifts>& type) { type.Name("Gifts").Base<VCReactorOf<Gift>>(); }

protected:
    void OnVersionChanged() override { Journal() += "gifts: "; }
    void ApplyPack(Player&, const Gift& gift) override { Journal() += gift.name + ' '; }
};

class Repair final : public VCReactor {
public:
    static void Describe(TypeBuilder<Repair>& type) { type.Name("Repair").Base<VCReactor>(); }

protected:
    void OnVersionChanged(Player&) override { Journal() += "repaired "; }
};

class Rename final : public VCSerializationConverter {
public:
    static void Describe(TypeBuilder<Rename>& type) { type.Name("Rename").Base<VCSerializationConverter>(); }

protected:
    void CallVersionChanged(PlayerStoredBase& component, Shared<JsonObject>& global, Shared<JsonObject>&,
                            SerializationSystem) override {
        // Conversion replaces the stored object before the component reads it. Other components
        // pass through unchanged.
        if (component.GetNameShort() == PlayerData::NameShort) global = MakeShared<JsonObject>(JsonObject{{"new", 5}});
    }
};

TEST_F(PlayerConditionsTest, ReactorsActOnceAnUpdateHasCrossedTheirVersion) {
    struct Case {
        const char *target, *profile, *expected;
    };
    // The device runs 1.5, so an update from 1.2 crosses 1.3 and also 1.5 itself, but neither 1.2
    // nor 1.10. The pack with AnyVersion is given on any update, even though its 9.0 lies beyond
    // the device's version. A profile already at 1.5 is not updated and gets nothing.
    for (const Case& c :
         {Case{"1.3", "1.2", "gifts: always dated repaired "}, Case{"1.5", "1.2", "gifts: always dated repaired "},
          Case{"1.2", "1.2", "gifts: always "}, Case{"1.10", "1.2", "gifts: always "}, Case{"1.3", "1.5", ""}}) {
        SCOPED_TRACE(std::string(c.target) + " for " + c.profile);
        SceneObject& object = SceneObject::Create("reactors");
        FieldContext context;
        const auto target = fmt::format(R"({{"TargetVersion": "{}"}})", c.target);
        const auto packs = fmt::format(R"({{"Packs": [{{"name": "always", "AnyVersion": true, "UpdateTo": "9.0"}},
                                                      {{"name": "dated", "UpdateTo": "{}"}}]}})",
                                       c.target);
        ReadFields(object.Add<Gifts>(), *Json::Read(packs).Map(), context);
        ReadFields(object.Add<Repair>(), *Json::Read(target).Map(), context);
        ReadFields(object.Add<Rename>(), *Json::Read(target).Map(), context);
        player.Unload();
        test.Load({{"ver", c.profile}, {"lvl", "9"}, {"cdt", R"({"old": 5})"}});
        // Rename writes nothing to the journal, so whether it should have run is taken from the
        // entry of Repair, which has the same target.
        const bool isCrossed = std::string(c.expected).ends_with("repaired ");
        EXPECT_EQ(std::exchange(Journal(), {}), c.expected);
        EXPECT_EQ(PlayerData::Get<int>("new"), isCrossed ? 5 : 0);
        // Otherwise the reactors of this case would also answer the load of the next one.
        object.DestroyNow();
    }
}

TEST_F(PlayerConditionsTest, AVisitedTownIsConvertedFromItsOwnVersion) {
    FieldContext context;
    ReadFields(SceneObject::Create("converter").Add<Rename>(), {{"TargetVersion", "1.3"}}, context);
    Player& visited = Player::Create();
    // The visited player's own version, 1.2, decides here; the current player has a different
    // profile.
    test.Finish(visited.LoadProfile({{"ver", "1.2"}, {"lvl", "9"}, {"cdt", R"({"old": 5})"}}));
    EXPECT_EQ(PlayerData::Get<int>("new", false, &visited), 5);
}

}  // namespace
}  // namespace Tolvar::SDK
