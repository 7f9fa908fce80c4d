/*
 * Tests the clickers, small things that appear on the map and pay when tapped, and the items that
 * lie on the ground until they are picked up. AddManager builds a manager from text and reloads
 * the profile; a test then lets seconds pass, taps what has appeared and compares spent taps, pay
 * and quest progress. Spent taps come back with time, a new level or a new day, and the tests
 * combine Step, PassTime, Save and Load to tell these ways apart.
 */
#include "entities/map/ComponentMapObject.h"
#include "gathering/clickers/ClickerArea.h"
#include "gathering/clickers/ClickerManager.h"
#include "gathering/clickers/ClickerSavedata.h"
#include "gathering/clickers/EntityClicker.h"
#include "gathering/clickers/ItemObject.h"
#include "gathering/Types.h"
#include "progression/TestQuests.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {
namespace {

// Open land with one zone of 4 by 4 around {10, 0, 10}. A point inside it is at most 2.83 from the
// middle, hence the limit of 3 in the tests. The optional frozen zone is far beyond that limit.
class OneOpenMeadow final : public Component, public IOpenLand {
public:
    bool IsOpen(Vec3) const override { return true; }
    std::vector<OpenZone> OpenZones() const override {
        std::vector<OpenZone> zones{{0, {{10, 0, 10}, {4, 0, 4}}}};
        if (hasFrozenZone) zones.push_back({1, {{50, 0, 50}, {4, 0, 4}}, true});
        return zones;
    }
    std::optional<Vec3> GetVisiblePoint(std::optional<int>) const override { return {}; }
    std::optional<Vec3> StartPoint() const override { return {}; }
    Ref<Component> ClosedAreaAt(Vec3) const override { return nullptr; }
    void ShowHighlight(const Ref<Component>&) override {}

    bool hasFrozenZone = false;
};

class ClickersTest : public testing::Test, public TestQuests {
protected:
    ClickersTest()
        : TestQuests(R"({"rabbit": {"id": 1, "view": "views/tree", "behaviour": {"type": "EntityClicker"}}})",
                     RegisterGatheringTypes) {}

    /// Creates a manager with the object group 1, which has a budget of 3 taps, and the entity group 2.
    void AddManager(const std::string& fields = R"("RestoreSpeed": 2)",
                    const std::string& place = R"("Colliders": [{"size": [9, 0, 9]}])",
                    const std::string& stored = "") {
        Write("fly.json", R"({"object": {"name": "fly", "components": [{"type": "ClickerObjectIcon"}]}})");
        const std::string id = fmt::format("clickers{}", ++managers);  // Templates are cached by their id.
        // The stored text stands in front of another field and must bring its own closing comma.
        // The other fields end their object, so they must not be empty; a key repeated there, such
        // as CollectCount, replaces the earlier one.
        Write(id + ".json", R"({"object": {"components": [{"type": "ClickerManager", "DefaultObject": "fly",)" +
                                stored + R"(
            "groups": [{"index": 2, "MaxCount": 1, "Drop": ["items#gem"], "Clickers": ["entities#rabbit"]}],
            "temps": [{"index": 1, "MaxCount": 2, "CollectCount": "2 + L", "Drop": ["items#coin 5"], "Clickers": [{}], )" +
                                fields + R"(}]}],
            "children": [{"components": [{"type": "ClickerArea", "Groups": [{"GroupIndex": 1, )" +
                                place + "}]}]}]}}");
        Assets::Get<Template>(id)->Spawn();
        Reload();
    }

    // Runs the time in steps of one second. The count covers object clickers; the rabbit is an
    // entity and is not in this list.
    size_t CountAfter(int seconds) {
        Step(seconds, 1);
        return ClickerObject::Existing().size();
    }

    /// Taps clickers until no more appear.
    void TapAll() {
        while (CountAfter(12) > 0) ClickerObject::Existing().front()->OnTap();
    }

    static int Spent() { return ClickerSavedata::Current()->GetClicks(*ClickerManager::Instance()->FindGroup(1)); }

    int managers = 0;
};

TEST_F(ClickersTest, TheBudgetRunsOutAndComesBackWithTimeLevelsAndDays) {
    AddManager();
    EXPECT_EQ(CountAfter(20), 2u);
    TapAll();
    // At level 1 the formula gives 2 + 1 = 3 taps, and each pays 5 coins.
    EXPECT_EQ(Held("coin"), 15);
    EXPECT_EQ(CountAfter(150), 1u);
    // A new level clears the spent taps at once, without any time passing, and raises the budget
    // to 2 + 2 = 4.
    Get().SetLevel(2);
    EXPECT_EQ(Spent(), 0);
    EXPECT_EQ(CountAfter(10), 2u);
    TapAll();
    EXPECT_GT(Spent(), 0);
    PassTime(86'400);
    Save();
    EXPECT_EQ(Spent(), 0);
}

TEST_F(ClickersTest, ALoadGivesBackAtLeastOneTap) {
    AddManager(R"("RestoreSpeed": 30)");
    TapAll();
    // No time has passed, yet the load returns one of the 3 spent taps.
    Reload();
    EXPECT_EQ(Spent(), 2);
    const ProfileDictionary saved = Save();
    // The clock moves between the save and the load, so the hour away is credited from the saved
    // state. It covers both taps that were still spent.
    PassTime(3600);
    Load(saved);
    EXPECT_EQ(Spent(), 0);
}

TEST_F(ClickersTest, ANewDayRefillsTheBudget) {
    AddManager(R"("RestoreSpeed": 9000)");
    TapAll();
    // Moving the clock changes nothing by itself; the new day is noticed during the save. The
    // restore speed is so slow that taps returning by time play no part.
    PassTime(24 * 3600);
    EXPECT_EQ(Spent(), 3);
    Save();
    EXPECT_EQ(Spent(), 0);
    EXPECT_EQ(CountAfter(10), 2u);
}

TEST_F(ClickersTest, ABrokenFormulaGivesMinusOne) {
    ExpressionCache cache("2 * (L");
    cache.Refresh(1);
    EXPECT_EQ(cache.Value(), -1);
    EXPECT_NE(TakeLog().find("is broken"), std::string::npos);
}

TEST_F(ClickersTest, StoredLinksReplaceTheDerivedOnes) {
    struct Case {
        const char *stored, *logged;
        bool isRabbitLinked;
        size_t flies;
    };
    // In the first case 0 is the position of the rabbit's group in the list, not its index, which
    // is 2. A missing value or a position of -1 leaves the rabbit without a group but does not
    // disturb the flies. The last case ties group 1 to an area 7 that the manager does not have,
    // so there it is the flies that stay away.
    for (const Case& c : {
             Case{R"("_groupLinks_keys": ["entities#rabbit"], "_groupLinks_values": [0],)", "", true, 2},
             Case{R"("_groupLinks_keys": ["entities#rabbit"],)", "groupLinks deserialization error!", false, 2},
             Case{R"("_groupLinks_keys": ["entities#rabbit"], "_groupLinks_values": [-1],)",
                  "Group got lost somewhere during serialization!", false, 2},
             Case{R"("_tempsLinksSaved": [{"GroupId": 1, "AreaId": [7]}],)", "link not initialized", true, 0},
         }) {
        SCOPED_TRACE(c.stored);
        AddManager(R"("RestoreSpeed": 2)", R"("Colliders": [{"size": [9, 0, 9]}])", c.stored);
        EXPECT_EQ(TakeLog(), c.logged);
        EXPECT_EQ(static_cast<bool>(ClickerManager::Instance()->FindGroup(*TestEntities::Record("rabbit"))),
                  c.isRabbitLinked);
        EXPECT_EQ(CountAfter(10), c.flies);
        ClickerManager::Instance()->GetObject().DestroyNow();
    }
}

TEST_F(ClickersTest, ACopyWorksFromWhatWasStored) {
    AddManager();
    SceneObject& original = ClickerManager::Instance()->GetObject();
    // Links and producers are stored before the live drop and the groups of the area are emptied.
    // What the copy still knows afterwards about them can therefore come only from the stored
    // tables.
    ClickerManager::Instance()->StoreLinks();
    ClickerManager::Instance()->FindProducers();
    ClickerManager::Instance()->FindGroup(1)->Drop.clear();
    Fill(*original.FindBelow<ClickerArea>(), R"({"Groups": []})");
    original.Copy().SetActive(true);
    original.DestroyNow();
    Reload();

    const ClickerManager& copy = *ClickerManager::Instance();
    EXPECT_EQ(CountAfter(10), 2u);
    EXPECT_EQ(copy.GetMaxCount(*TestEntities::Record("rabbit")), 1);
    EXPECT_TRUE(copy.FindProducer(Item::Coin()).empty());
    EXPECT_EQ(copy.GetGroupEntities(*Item::Coin(), true).size(), 2u) << "the table still names the group";
}

TEST_F(ClickersTest, ARestoreSpeedOfZeroGivesEverythingBack) {
    AddManager(R"("RestoreSpeed": 0)");
    CountAfter(10);
    ClickerObject::Existing().front()->OnTap();
    EXPECT_EQ(Spent(), 1);
    CountAfter(61);
    EXPECT_EQ(Spent(), 0);
}

TEST_F(ClickersTest, NothingSpawnsWithoutOpenLand) {
    // Without colliders the area depends on open land, and none is installed here, so neither
    // flies nor the rabbit find a place.
    AddManager(R"("RestoreSpeed": 2)", R"("DisabledArea": -1)");
    EXPECT_EQ(CountAfter(10), 0u);
    EXPECT_FALSE(Registry().FindFirst<EntityClicker>());
}

TEST_F(ClickersTest, TheyAppearWhereThePlayerCanReachThem) {
    auto& land = SceneObject::Create("land").Add<OneOpenMeadow>();
    land.hasFrozenZone = true;
    OpenLand::Install(&land);
    // The 20 replaces the budget of 3, which would run out before the ten taps are done.
    AddManager(R"("CollectCount": 20)", R"("DisabledArea": -1)");
    for (int taps = 0; taps < 10; ++taps) {
        ASSERT_GT(CountAfter(12), 0u);
        const Ref<ClickerObject> fly = ClickerObject::Existing().front();
        EXPECT_LT(Distance(fly->GetObject().Position(), {10, 0, 10}), 3);
        fly->OnTap();
    }
}

TEST_F(ClickersTest, AVetoedTapCostsNothingAndADoubleTapPaysOnce) {
    AddManager();
    CountAfter(10);
    const Ref<ClickerObject> fly = ClickerObject::Existing().front();
    bool isAllowed = false;
    ClickerManager::OnClicked.Add(fly.Get(), [&] { return isAllowed; });
    fly->OnTap();
    EXPECT_EQ(Spent(), 0);
    isAllowed = true;
    fly->OnTap();
    // The second tap reaches a clicker that has already paid, and must add nothing to the 5 coins.
    fly->OnTap();
    EXPECT_EQ(Held("coin"), 5);
}

TEST_F(ClickersTest, AnObjectiveCountsOnlyItsGroups) {
    OpenLand::Install(&SceneObject::Create("land").Add<OneOpenMeadow>());
    AddManager();
    Install(Simple("flies", 1, "", R"("type": "QuestLogicUseClicker", "ClickerTypes": [1], "Count": 5)"));
    TapAll();
    const Ref<EntityClicker> rabbit = Registry().FindFirst<EntityClicker>();
    EXPECT_LT(Distance(rabbit->Position(), {10, 0, 10}), 3);
    TakeLog();
    // The three flies make up the 3 of "3/5". The rabbit belongs to group 2, which the objective
    // does not name, so it pays its gem without moving the progress.
    rabbit->GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_FALSE(TakeLog().empty()) << "the rabbit has no generator";
    EXPECT_EQ(Held("gem"), 1);
    EXPECT_FALSE(Registry().FindFirst<EntityClicker>());
    EXPECT_EQ(Progress("flies"), "3/5");
}

TEST_F(ClickersTest, ALyingItemSurvivesALoadUntilItIsPickedUp) {
    Lesson({Stage("TutorialActionSpawnItem", "drop", R"("Item": "items#wood 3", "Position": [4, 2, 5])")}).Begin();
    // Marked as not saved, the axe is lost in the reload and leaves the wood as the single item.
    ItemObject::Create(*Some("axe", 1), {}).IsSaved = false;
    Reload();
    ASSERT_EQ(ItemObject::Items().size(), 1u);
    const Ref<ItemObject> wood = ItemObject::Items().front();
    EXPECT_EQ(wood->GetObject().Position(), (Vec3{4, 0, 5}));
    int requests = 0;
    Storage::OnUpgradeRequested.Add(PlayerItems::Current().Get(), [&] { ++requests; });
    wood->OnTap();
    EXPECT_TRUE(wood->Item()) << "there is no room for it yet";
    EXPECT_EQ(requests, 1);
    Fill(*PlayerItems::Current(), R"({"storages": [{"storageName": "barn", "defaultSize": {"valueBase": 1000}}]})");
    // The storages were filled in directly, so the cache has to be rebuilt before the new room
    // counts.
    PlayerItems::Current()->InitCacheForced();
    wood->OnTap();
    wood->OnTap();
    EXPECT_EQ(Held("wood"), 3);
    Reload();
    EXPECT_TRUE(ItemObject::Items().empty());
}

TEST_F(ClickersTest, ALyingItemStaysInItsScene) {
    SceneData& scene = *Scenes::FindFirst<SceneData>();
    const auto travel = [&](const char* key) {
        // Saving comes before the key changes, or the items would be filed under the scene that is
        // about to be entered.
        ProfileDictionary saved = Save();
        Get().Unload();
        Fill(scene, fmt::format(R"({{"key": "{}"}})", key));
        Load(std::move(saved));
        std::string lying;
        for (const Ref<ItemObject>& item : ItemObject::Items()) lying += item->Item()->Data()->Name();
        return lying;
    };
    // Older versions had one list for all scenes.
    Load({{"ver", "1.5"}, {"cdt", R"({"iobj": [{"i": {"n": 5, "c": 3}, "p": {"x": 1, "z": 2}}]})"}});
    // The old list goes to the scene that is loaded at the time. Its wood is missing on the island
    // and back in town, so travelling does not spread it.
    EXPECT_EQ(ItemObject::Items().size(), 1u);
    EXPECT_EQ(travel("island"), "");
    ItemObject::Create(*Some("axe", 1), {});
    EXPECT_EQ(travel("town"), "wood");
    EXPECT_EQ(travel("island"), "axe");
}

}  // namespace

}  // namespace Tolvar::SDK
