/*
 * Checks what becomes of a save from an older version when the current game loads it. The common
 * path is to spawn migration components, save the profile, mark it as version 1.2 and level 9,
 * unload the player and load the altered profile. Then items, entities, areas or dialogs are
 * compared with what the update should leave, and some tests load again to see that nothing is
 * applied twice.
 */
#include "core/config/SceneData.h"
#include "game/Types.h"
#include "hud/dialogs/TestDialog.h"
#include "itemgui/TestItemWindows.h"
#include "land/areas/AreaManager.h"
#include "land/TestLand.h"
#include "player/scenes/PlayerSceneManager.h"
#include "services/plugins/RemoteConfigData.h"

namespace Tolvar::SDK {
namespace {

/// A town of version 1.5 with a placed house (id 1) and a placed tree (id 2), whose packed ids are 3 and 5.
class Migrations : public testing::Test, public TestItemWindows {
protected:
    Migrations() : TestItemWindows("", Records, Game::RegisterGameTypes) {
        Fill(*SceneData::InstanceMain(), R"({"data": {"en": {"type": "EntitiesData", "entities": [
            {"id": 1, "entity": "entities#house", "position": [1, 0, 1]},
            {"id": 2, "entity": "entities#tree", "position": [5, 0, 5]}]}}})");
        Load({});
    }

    // The components have to exist before the old profile is loaded, so call this before Update.
    // Each call writes the same asset, so list all components in one call.
    void Install(const std::string& components) {
        Write("migrations.json", R"({"object": {"components": [)" + components + "]}}");
        Assets::Get<Template>("migrations")->Spawn();
    }
    /// Starts the game on the current profile as version 1.2 would have saved it, with some sections replaced.
    void Update(const ProfileDictionary& sections = {}) {
        ProfileDictionary profile = Save();
        profile["ver"] = "1.2";
        profile["lvl"] = "9";
        // The replacements come last, so a section named "ver" or "lvl" would win over the values
        // above.
        for (const auto& [key, text] : sections) profile[key] = text;
        Get().Unload();
        Load(profile);
        Step(10);
    }
    // In saves, the packed id of a designer's entity is twice this id plus 1: 7 is written as 15.
    static Ref<EntityBase> Placed(int id, bool isGlobal = false) {
        return Registry().GetEntityByID(EntityID(id, {.isDefault = true, .isGlobal = isGlobal}));
    }
};

TEST_F(Migrations, AFlatInventoryIsSpreadOverAllStoragesAndCountedOnce) {
    // Two morphers see the same list; if both added it, there would be 140 coins.
    Install(R"({"type": "LegacyMorpher"}, {"type": "LegacyMorpher"})");
    Update({{"it", fmt::format(R"({{"i": [{}, {}, {}]}})", Json::Write(Item(0, 70).Serialize()),
                               Json::Write(Item(5, 4).Serialize()), Json::Write(Item(999, 1).Serialize()))}});
    EXPECT_EQ(Count("coin"), 70);
    EXPECT_EQ(Count("wood"), 4);
}

TEST_F(Migrations, ADamagedRecordOfAFlatInventoryCostsOnlyItself) {
    Install(R"({"type": "LegacyMorpher"})");
    // The 7 is no item record; it is logged and skipped, and the coins after it are still read.
    Update({{"it", fmt::format(R"({{"i": [7, {}]}})", Json::Write(Item(0, 70).Serialize()))}});
    EXPECT_EQ(Count("coin"), 70);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("The save is damaged"));
}

TEST_F(Migrations, IdsAreConvertedInRecordsAndInTheListOfRemovedEntities) {
    // 15 unpacks to 7 and 17 to 8, which become 1 and 2. The pair from 1 to 9 shows that a
    // converted id isn't converted again, or the moved record would end as 9.
    Install(R"({"type": "VCConvertID", "ids": [{"From": 7, "To": 1}, {"From": 8, "To": 2}, {"From": 1, "To": 9}]})");
    Update({{"en_town", R"({"list": [{"eId": 15, "x": 4, "z": 2}], "rem": [17]})"}});
    EXPECT_EQ(Placed(1)->ViewObjectPosition(), Vec3(4, 0, 2));
    EXPECT_FALSE(Placed(2));
}

TEST_F(Migrations, ARecordThatBecomesGlobalIsReadInTheSameLoadEvenWithoutAGlobalSection) {
    Fill(Registry(), R"({"globals": {"type": "EntitiesData", "entities": [{"id": 6, "entity": "entities#mill"}]}})");
    Registry().OnFilled();
    Install(R"({"type": "VCUpdateEntityStorage", "TargetVersion": "1.3",
                "movedEntities": [{"Path": "Scene2Global", "SceneKey": "town", "Entities": [13]}]})");
    // Update can replace a section but not remove one, so its steps are written out here. Record
    // 13, which is id 6, has to reach the global mill although the en section is gone.
    ProfileDictionary profile = Save();
    profile.erase("en");
    profile["ver"] = "1.2";
    profile["lvl"] = "9";
    profile["en_town"] = R"({"list": [{"eId": 13, "x": 8, "z": 3}]})";
    Get().Unload();
    Load(profile);
    EXPECT_EQ(Placed(6, true)->ViewObjectPosition(), Vec3(8, 0, 3));
}

// Of the packs with a version, those above the saved 1.2 count: the wood turns into bread and the
// house returns to its designed place, but the pack for 1.2 is passed over. The tree's state is
// reset, while the house stays AWAY because level 9 is below its minLevel of 10. The mill is
// completed by the pack for any version.
TEST_F(Migrations, SkippedVersionsAllApplyOnce) {
    Install(
        R"({"type": "VCMineUpdate", "TargetVersion": "1.3", "sourceItems": ["items#wood"], "targetItems": ["items#bread"]},
        {"type": "VCResetEntities", "Packs": [{"UpdateTo": "1.4", "Entities": ["entities#house"]},
                                              {"UpdateTo": "1.2", "Entities": ["entities#tree"]}]},
        {"type": "VCResetStates", "Packs": [
            {"UpdateTo": "1.3", "mode": false, "Categories": ["nature"], "stateFrom": "AWAY", "stateTo": "NONE"},
            {"UpdateTo": "1.3", "Entities": ["entities#house"], "stateFrom": "AWAY", "minLevel": 10}]},
        {"type": "VCCompleteStateFix", "Packs": [{"AnyVersion": true}]})");
    Own("wood", 3);
    for (const int id : {1, 2}) {
        Placed(id)->SetViewObjectPosition({9, 0, 9});
        Placed(id)->StateChange(EntityState::AWAY);
    }
    Make("mill", {}, {.isComplete = false});
    Update();
    EXPECT_EQ(Count("bread"), 3);
    EXPECT_EQ(Placed(1)->ViewObjectPosition(), Vec3(1, 0, 1));
    EXPECT_EQ(Placed(1)->CurrentEntityState(), EntityState::AWAY);
    EXPECT_EQ(Placed(2)->CurrentEntityState(), EntityState::NONE);
    EXPECT_TRUE(Registry().GetEntity("mill")->IsComplete());

    // This save already has the current version, so new wood must stay wood.
    Own("wood", 2);
    Reload();
    EXPECT_EQ(Count("wood"), 2);
}

TEST_F(Migrations, AFreedAreaStoresBuildingsAndDestroysTheListedCategories) {
    // The box covers 1 to 5 in x and z, with the house and the tree on opposite corners. It lies
    // at height 8.5 to 9.5, far above them, so its height has to be ignored.
    Install(R"({"type": "BoxShape", "key": "box", "center": [3, 9, 3], "size": [4, 1, 4]},
               {"type": "VCFreeArea", "TargetVersion": "1.3", "Collider": "#box", "CategoriesToDestroy": ["nature"]})");
    Update();
    EXPECT_FALSE(Placed(1) || Placed(2));
    EXPECT_THAT(Registry().GetEntitiesInStorage(), testing::ElementsAre(Record("house")));
}

TEST_F(Migrations, AnOverfilledStorageGrowsUntilItsContentsFit) {
    Install(R"({"type": "VCStorageFixBylevelUp", "Packs": [{"UpdateTo": "1.3"}]})");
    Own("wood", 41);
    Update();
    EXPECT_EQ(Items().GetStorage("barn").StorageLevel(), 2);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("Storage FIX for 1.3v for barn"));
}

TEST_F(Migrations, AnAnnouncedUpdateIsRewardedOnceAndAHostileAnnouncementNever) {
    Install(R"({"type": "VCForceUpdate", "RewardOnUpdate": ["items#gem 5"]})");
    Update({{"cdt", R"({"upForced": {"ver": "x.y"}})"}});
    EXPECT_EQ(Count("gem"), 0);
    Update({{"cdt", R"({"upForced": {"ver": "1.4"}})"}});
    EXPECT_EQ(Count("gem"), 5);
    // The profile is marked as 1.2 once more, so the version alone wouldn't stop a second payment;
    // 5 gems, not 10, show that the announcement has been used up.
    Update();
    EXPECT_EQ(Count("gem"), 5);
}

TEST_F(Migrations, OnlyAnOlderProfileIsSentToTheMainScene) {
    SceneObject& object = SceneObject::Create("travel");
    Fill(object.Add<PlayerSceneManager>(), R"({"scenes": [{"Name": "town"}, {"Name": "island"}]})");
    // Version 1.2 is redirected to the town; the current 1.5 and a version that can't be read keep
    // the island. The handler answers by changing scene.
    for (const auto& [version, expected] : {std::pair{"1.2", "town"}, {"1.5", "island"}, {"x.y", "island"}}) {
        const ProfileDictionary profile{{"ver", version}};
        const PlayerSceneManager::PreloadedProfileData data{"island", profile};
        std::string scene = data.SceneName;
        PlayerSceneManager::OnBeforeLoad.Raise(scene, &data);
        EXPECT_EQ(scene, expected) << version;
    }
}

/// Restarts the game as if version 1.2 had saved the current profile.
void UpdateFromOldVersion(TestPlayer& test) {
    ProfileDictionary profile = test.Save();
    profile["ver"] = "1.2";
    profile["lvl"] = "9";
    test.Get().Unload();
    test.Load(profile);
    test.Step(10);
}

/// Four plots of 2 x 4 cells in a row, of which the first is open.
struct TestOldPlots : TestLand {
    static constexpr const char* Records =
        R"({"rock": {"id": 1}, "gate": {"id": 2}, "flower": {"id": 3},
        "deer": {"id": 4, "behaviour": {"type": "EntityAreaAnimal"}},
        "home": {"id": 5}, "weed": {"id": 6, "behaviour": {"type": "EntityGarbage"}}})";

    // Each plot is two columns wide, around its x position: columns 0 and 1 belong to plot 0, 2
    // and 3 to plot 1, and so on. The last row of the picture is row 0 of the cells.
    TestOldPlots(const Picture& ground, const std::string& migration) : TestLand(Records, Game::RegisterGameTypes) {
        Build(ground, R"({"type": "AreaManager"}, )" + migration, R"(
            {"position": [-3, 0, 0], "components": [{"type": "Area", "index": 0, "Size": [2, 1, 4], "UnlockedByDefault": true}]},
            {"position": [-1, 0, 0], "components": [{"type": "Area", "index": 1, "Size": [2, 1, 4]}]},
            {"position": [1, 0, 0], "components": [{"type": "Area", "index": 2, "Size": [2, 1, 4]}]},
            {"position": [3, 0, 0], "components": [{"type": "Area", "index": 3, "Size": [2, 1, 4]}]})");
    }
};

TEST(LandMigrations, PlotsThatThePlayerHasUsedAreOpened) {
    TestOldPlots town("........ ........ ........ ....r.r.", R"({"type": "VCValidateAreas", "TargetVersion": "1.3"})");
    // The home on column 2 is in plot 1, and the destroyed rock on column 4 was in plot 2. The
    // untouched rock on column 6 leaves plot 3 as designed, so that one stays locked.
    town.Make("home", town.At({2, 2}));
    town.Placed({4, 0})->Destroy();
    UpdateFromOldVersion(town);
    EXPECT_TRUE(AreaManager::GetArea(1)->Unlocked()) << "it holds something bought";
    EXPECT_TRUE(AreaManager::GetArea(2)->Unlocked()) << "it lacks something placed";
    EXPECT_FALSE(AreaManager::GetArea(3)->Unlocked());
}

TEST(LandMigrations, WildAnimalsDontOpenTheirPlots) {
    TestOldPlots town("........ ........ ........ ........",
                      R"({"type": "EntityAreaAnimalSpawner", "AreaAnimal": "entities#deer"},
                         {"type": "VCValidateAreas", "TargetVersion": "1.3"})");
    UpdateFromOldVersion(town);
    // Without a deer on the land, the locked plot would prove nothing.
    ASSERT_FALSE(town.Registry().GetEntities(*TestEntities::Record("deer")).empty());
    EXPECT_FALSE(AreaManager::GetArea(1)->Unlocked());
}

TEST(LandMigrations, OverlappingEntitiesOfAllSkippedVersionsMoveAside) {
    TestLand town;
    Game::RegisterGameTypes();
    town.Write("NodeCheckers.json", R"({"type": "NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
    town.Build("........ ........ .r...g.. ...r....", R"({"type": "VCRepositionEntities", "Packs": [
        {"UpdateTo": "1.3", "Categories": ["rocks"]}, {"UpdateTo": "1.4", "Entities": ["entities#gate"]}]})");
    for (const Cell cell : {Cell{1, 1}, Cell{5, 1}}) town.Make("home", town.At(cell));
    UpdateFromOldVersion(town);
    // Placed finds an entity by its designed cell, wherever it now stands. The rock at (1, 1)
    // moves for the 1.3 pack and the gate at (5, 1) for the 1.4 one; nothing was built on the rock
    // at (3, 0).
    EXPECT_NE(town.Placed({1, 1})->Position(), town.At({1, 1}));
    EXPECT_NE(town.Placed({5, 1})->Position(), town.At({5, 1}));
    EXPECT_EQ(town.Placed({3, 0})->Position(), town.At({3, 0}));
}

TEST(LandMigrations, CollectablesAreRemovedOnlyFromOpenLand) {
    TestOldPlots town("........ ........ ........ g.......", R"({"type": "VCGarbage", "TargetVersion": "1.3"})");
    // Column 1 lies on the open plot 0 and column 6 on the locked plot 3, so just the first weed
    // goes. The gate on the open plot isn't a collectable and stays.
    for (const Cell cell : {Cell{1, 2}, Cell{6, 2}}) town.Make("weed", town.At(cell));
    UpdateFromOldVersion(town);
    ASSERT_EQ(town.Registry().GetEntities(*TestEntities::Record("weed")).size(), 1u);
    EXPECT_EQ(town.Registry().GetEntity("weed")->Position(), town.At({6, 2}));
    EXPECT_TRUE(town.Placed({0, 0}));
}

struct TestUpdateDialogs : TestDialog {
    explicit TestUpdateDialogs(const std::string& components) {
        Game::RegisterGameTypes();
        Write("migrations.json", R"({"object": {"components": [)" + components + "]}}");
        Assets::Get<Template>("migrations")->Spawn();
    }
};

TEST(UpdateDialogs, ThePresentIsGivenOnceHoweverItsDialogEnds) {
    for (const std::string_view ending : {"confirmed", "closed", "replaced"}) {
        SCOPED_TRACE(ending);
        TestUpdateDialogs town(
            R"({"type": "VCRewardForUpdate", "rewards": ["items#gem 5"], "Packs": [{"UpdateTo": "1.3"}]})");
        UpdateFromOldVersion(town);
        ASSERT_TRUE(town.Dialog().IsOpened());
        EXPECT_EQ(town.Items().ItemCount("gem"), 5) << "the game could end now, and the migration runs only once";
        if (ending == "confirmed") town.Dialog().GetObject().FindBelow<Button>()->Click();
        if (ending == "replaced") GUIController::ShowDialog("news", {GUIController::AddTextLabel("text")});
        // This also runs after a confirmed or replaced dialog, so a second ending must not pay
        // again.
        town.Dialog().Close();
        EXPECT_EQ(town.Items().ItemCount("gem"), 5);
    }
}

TEST(UpdateDialogs, OnlyANewerVersionIsAnnouncedAndOnlyOnce) {
    // 1.6 is newer and asks, while 1.5 is the running version and doesn't. A first part too big
    // for a 32-bit int, with a letter after it, counts as nothing newer.
    for (const auto& [announced, asks] : {std::pair{"1.6", true}, {"1.5", false}, {"99999999999.x", false}}) {
        SCOPED_TRACE(announced);
        TestUpdateDialogs town(R"({"type": "RemoteConfigData"}, {"type": "VCForceUpdate"})");
        ProfileDictionary profile = town.Save();
        profile["cdt"] = fmt::format(R"({{"remote": {{"current_version": "{}"}}}})", announced);
        town.Load(profile);
        EXPECT_EQ(town.Dialog().IsOpened(), asks);
        town.Dialog().Close();
        town.Reload();
        // The remote data arrives once more after the reload, and the player must not be asked
        // again.
        RemoteConfigData::OnDataLoad.Raise();
        EXPECT_FALSE(town.Dialog().IsOpened());
    }
}

}  // namespace
}  // namespace Tolvar::SDK
