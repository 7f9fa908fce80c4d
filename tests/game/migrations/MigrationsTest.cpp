#include "core/config/SceneData.h"
#include "game/Types.h"
#include "itemgui/TestItemWindows.h"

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

    void Install(const std::string& components) {
        Write("migrations.json", R"({"object": {"components": [)" + components + "]}}");
        Assets::Get<Template>("migrations")->Spawn();
    }
    /// Starts the game on the current profile as version 1.2 would have saved it, with some sections replaced.
    void Update(const ProfileDictionary& sections = {}) {
        ProfileDictionary profile = Save();
        profile["ver"] = "1.2";
        profile["lvl"] = "9";
        for (const auto& [key, text] : sections) profile[key] = text;
        Get().Unload();
        Load(profile);
        Step(10);
    }
    static Ref<EntityBase> Placed(int id, bool isGlobal = false) {
        return Registry().GetEntityByID(EntityID(id, {.isDefault = true, .isGlobal = isGlobal}));
    }
};

TEST_F(Migrations, AFlatInventoryIsSpreadOverAllStoragesAndCountedOnce) {
    Install(R"({"type": "LegacyMorpher"}, {"type": "LegacyMorpher"})");
    Update({{"it", fmt::format(R"({{"i": [{}, {}, {}]}})", Json::Write(Item(0, 70).Serialize()),
                               Json::Write(Item(5, 4).Serialize()), Json::Write(Item(999, 1).Serialize()))}});
    EXPECT_EQ(Count("coin"), 70);
    EXPECT_EQ(Count("wood"), 4);
}

TEST_F(Migrations, AnInventoryThatCanNotBeConvertedFailsTheLoad) {
    Install(R"({"type": "LegacyMorpher"})");
    Get().Unload();
    AllowErrors("no JSON object");
    Get().LoadProfile({{"ver", "1.2"}, {"lvl", "9"}, {"it", R"({"i": [7]})"}});
    Step(10);
    EXPECT_FALSE(Get().Loaded());
    EXPECT_THAT(Get().LastLoadError(), testing::HasSubstr("Items"));
}

TEST_F(Migrations, IdsAreConvertedInRecordsAndInTheListOfRemovedEntities) {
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
    ProfileDictionary profile = Save();
    profile.erase("en");
    profile["ver"] = "1.2";
    profile["lvl"] = "9";
    profile["en_town"] = R"({"list": [{"eId": 13, "x": 8, "z": 3}]})";
    Get().Unload();
    Load(profile);
    EXPECT_EQ(Placed(6, true)->ViewObjectPosition(), Vec3(8, 0, 3));
}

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

    Own("wood", 2);
    Reload();
    EXPECT_EQ(Count("wood"), 2);
}

TEST_F(Migrations, AFreedAreaStoresBuildingsAndDestroysTheListedCategories) {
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
    Update();
    EXPECT_EQ(Count("gem"), 5);
}

}  // namespace
}  // namespace Tolvar::SDK
