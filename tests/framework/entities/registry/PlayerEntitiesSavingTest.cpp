/*
 * Checks what a town writes into a save and what it makes of good, damaged and old ones. A test
 * fills a town or hands Load a profile whose values are texts, then compares Names, the log or the
 * next number given out. In these saves eId is twice the local number, so 20, 22 and 24 stand for
 * 10, 11 and 12, and sId is the id of the record: 1 for house, 2 for mill and 5 for tree.
 */
#include "core/data/JSONHelper.h"
#include "entities/base/EntityTemporary.h"
#include "entities/components/TestHeating.h"
#include "entities/repair/CCRepairable.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

/// "house 10, tree 11": what is there, by its numbers.
std::string Names(const TestEntities& town) {
    std::vector<Ref<EntityBase>> all = town.Registry().FindAll<EntityBase>();
    std::ranges::sort(all, {}, [](const Ref<EntityBase>& entity) { return entity->GetEntityID(); });
    std::string names;
    for (const Ref<EntityBase>& entity : all) {
        names += fmt::format("{}{} {}", names.empty() ? "" : ", ", entity->Name(), entity->IDLocal());
    }
    return names;
}

// The defaults belong to the scene and not to the profile, so they must be set before Load places
// them.
void PlaceDefaults(const char* entities) {
    const auto defaults = MakeShared<EntitiesData>();
    TestItems::Fill(*defaults, fmt::format(R"({{"entities": {}}})", entities));
    SceneData::Set("en", defaults);
}

TEST(PlayerEntitiesSaving, BringsEachOneBackAsItWas) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    EntityBase& house = town.Make("house", {}, {.isComplete = false});
    house.StateChange(EntityState::PRODUCE);
    house.GetData<ComponentHeatingData>()->degrees = 90;
    town.Make("tree").SetTemporary(true);
    town.Make("mill");
    EXPECT_EQ(Json::Write(house.Serialize()),
              R"({"eId":20,"sId":1,"st":4,"cm":{"MAP":{"px":0,"pz":0},"HEAT":{"d":90}},"IsComp":false})");
    // The temporary tree is left out of the list, but its number 11 is kept as free in fid, which
    // is why the next tree gets 11 after the reload. The counter max is 13, one above the mill's
    // 12.
    EXPECT_EQ(
        Json::Write(town.Registry().SerializeScene()),
        R"({"max":13,"list":[{"eId":20,"sId":1,"st":4,"cm":{"MAP":{"px":0,"pz":0},"HEAT":{"d":90}},"IsComp":false},)"
        R"({"eId":24,"sId":2,"cm":{"MAP":{"px":0,"pz":0}},"IsComp":true}],"rem":[],"fid":[11],"v":5})");

    town.Reload();
    EXPECT_EQ(Names(town), "house 10, mill 12");
    const Ref<EntityBase> again = town.Registry().GetEntity("house");
    EXPECT_FALSE(again->IsComplete());
    EXPECT_EQ(again->CurrentEntityState(), EntityState::PRODUCE);
    EXPECT_EQ(again->GetData<ComponentHeatingData>()->degrees, 90);
    EXPECT_FALSE(again->GetData<ComponentHeatingData>()->seconds.empty()) << "a load brings everything up to date";
    EXPECT_EQ(town.Make("tree").IDLocal(), 11);
    EXPECT_EQ(town.TakeLog(), "");
}

TEST(PlayerEntitiesSaving, MendsWhatIsWrongInASave) {
    // The section is the saved text of the scene, nextId the number that a new house gets after
    // the load, and lines the length of the log.
    struct Case {
        const char *name, *section, *entities;
        int nextId, lines;
        bool isDamage = false;  // must be reported to the player
    };
    // Here max is the next new number and fid lists the free ones. A number used twice stays with
    // the first, and the second takes 12 from the counter. A max of 10 is raised to 11 when 10 is
    // in use, so the tree without a number gets 11. Of the free numbers 0, 10 and 15 just 10
    // remains, because nothing below 10 or from max on was ever given out.
    for (const Case& c : {
             Case{"an unknown record", R"({"max":12,"list":[{"eId":20,"sId":99},{"eId":22,"sId":1}]})", "house 11", 12,
                  1},
             Case{"two of one number", R"({"max":12,"list":[{"eId":20,"sId":1},{"eId":20,"sId":5}]})",
                  "house 10, tree 12", 13, 1},
             Case{"a counter that is too low", R"({"max":10,"list":[{"eId":20,"sId":1},{"sId":5}]})",
                  "house 10, tree 11", 12, 1},
             Case{"a counter that makes no sense", R"({"max":-4,"list":[]})", "", 10, 1},
             Case{"a free number that is taken", R"({"max":11,"fid":[10],"list":[{"eId":20,"sId":1}]})", "house 10", 11,
                  1},
             Case{"a free number twice, and one that is none", R"({"max":11,"fid":[10,10,"x"],"list":[]})", "", 10, 2},
             Case{"free numbers that nobody ever had", R"({"max":11,"fid":[0,10,15],"list":[]})", "", 10, 2},
             Case{"a number that is too large", R"({"max":11,"list":[{"eId":70000,"sId":1}]})", "house 11", 12, 1},
             Case{"no entity at all", R"({"max":11,"list":[5,{"eId":20,"sId":1}]})", "house 10", 11, 1, true},
             Case{"no kind", R"({"max":12,"list":[{"eId":22,"cm":{}},{"eId":20,"sId":1}]})", "house 10", 12, 1, true},
             Case{"no list", R"({"max":11,"list":7})", "", 11, 1, true},
         }) {
        SCOPED_TRACE(c.name);
        TestEntities town;
        town.Load({{"ver", "1.5"}, {"sver", "2"}, {"en", R"({"v":5})"}, {"en_town", c.section}});
        EXPECT_EQ(Names(town), c.entities);
        EXPECT_EQ(town.Make("house").IDLocal(), c.nextId);
        const std::string log = town.TakeLog();
        // The last line has no line break, so two messages hold one break and count as 2.
        EXPECT_EQ(std::ranges::count(log, '\n') + (log.empty() ? 0 : 1), c.lines) << log;
        EXPECT_EQ(log.find("The save is damaged") != std::string::npos, c.isDamage) << log;
    }
}

TEST(PlayerEntitiesSaving, LosesOnlyWhatIsDamaged) {
    TestEntities town;
    // A handler that throws must not keep the entity from being loaded.
    EntityBase::OnEntityCreate.Add(&town.Get(), [] { throw std::runtime_error("I can't count that far."); });
    // The 5 in jb is no job, yet the MAP data after it is still read. Both lists use eId 20: the
    // scene's house keeps 10, and the tree from the common section gets 11, the next number.
    town.Load({{"ver", "1.5"},
               {"sver", "2"},
               {"en", R"({"v":5,"list":[{"eId":20,"sId":5}]})"},
               {"en_town", R"({"v":5,"max":11,"list":[{"eId":20,"sId":1,"st":77,"IsComp":false,
                               "cm":{"JOB":{"jb":[5]},"MAP":{"px":3,"pz":2}}}]})"}});
    EXPECT_EQ(Names(town), "house 10, tree 11") << "a number that is taken by one of the scene";
    const Ref<EntityBase> house = town.Registry().GetEntity("house");
    EXPECT_EQ(house->Position(), Vec3(3, 0, 2));
    EXPECT_FALSE(house->IsComplete());
    EXPECT_EQ(house->CurrentEntityState(), EntityState{77}) << "one of a newer version";
    EXPECT_NE(town.TakeLog(), "");
}

TEST(PlayerEntitiesSaving, KeepsWhatThePlayerDidWithTheDefaults) {
    TestEntities town;
    // The house owns 2 and 3, so these trees are held back until it is destroyed.
    PlaceDefaults(R"([
        {"id": 1, "entity": "entities#house", "position": [2, 0, 2], "owns": [2, 3]},
        {"id": 2, "entity": "entities#tree", "position": [3, 0, 2]},
        {"id": 3, "entity": "entities#tree"},
        {"id": 4, "entity": "entities#mill", "rotation": [0, 90, 0], "fields": {"isTemporary": true, "customComponents": [
            {"type": "CCRepairable", "repairingDataPacks": [{"startPrice": ["items#wood 2"]}]}]}}
    ])");
    town.Load({});
    EXPECT_EQ(Names(town), "house 1, mill 4");
    const Ref<EntityBase> mill = town.Registry().GetEntity("mill");
    EXPECT_EQ(mill->ViewObjectRotation(), Vec3(0, 90, 0));
    EXPECT_TRUE(mill->IsTemporary());
    EXPECT_EQ(CCRepairableController::GetRepairData(*mill)->RepairingData()->StartPrice.at(0).data,
              TestItems::Record("wood"));

    town.Registry().GetEntity("house")->Destroy();
    EXPECT_EQ(Names(town), "tree 2, tree 3, mill 4");
    EXPECT_EQ(town.Registry().GetEntity("tree")->Position(), Vec3(3, 0, 2));
    town.Registry().GetEntityByID(EntityID(3, {.isDefault = true}))->Destroy();
    town.Registry().GetEntityByID(EntityID(2, {.isDefault = true}))->StateChange(EntityState::IDLE);
    // The defaults still list the house and tree 3, but what was removed must stay removed.
    town.Reload();
    EXPECT_EQ(Names(town), "tree 2") << "temporary ones go with the save";
    EXPECT_EQ(town.Registry().GetEntity("tree")->CurrentEntityState(), EntityState::IDLE);
}

TEST(PlayerEntitiesSaving, PlacesDefaultsByTheVersionOfTheProfile) {
    struct Case {
        const char *version, *entities;
        float x;
        bool wasPlayed;
    };
    // A profile of 1.1 that has played this scene does not get the house, but one that has not
    // played it does. The tree's legacy position holds up to and including 1.2, played or not; at
    // 1.3 it stands at 0.
    for (const Case& c : {Case{"1.1", "tree 2", 9, true}, Case{"1.2", "house 1, tree 2", 9, true},
                          Case{"1.3", "house 1, tree 2", 0, true}, Case{"1.1", "house 1, tree 2", 9, false}}) {
        SCOPED_TRACE(c.version);
        TestEntities town;
        PlaceDefaults(R"([
            {"id": 1, "entity": "entities#house", "onlyFromVersion": "1.2"},
            {"id": 2, "entity": "entities#tree", "legacyPositionVersion": "1.2", "legacyPosition": [9, 0, 0]}
        ])");
        ProfileDictionary profile{{"ver", c.version}, {"sver", "2"}, {"lvl", "9"}};
        // A section without entities is enough to mark the scene as played.
        if (c.wasPlayed) profile["en_town"] = R"({"v":5})";
        town.Load(profile);
        EXPECT_EQ(Names(town), c.entities);
        EXPECT_EQ(town.Registry().GetEntity("tree")->Position().x, c.x);
    }
}

TEST(PlayerEntitiesSaving, ReadsTheOneSectionOfOldProfilesInTheMainScene) {
    TestEntities town;
    // There is no section for the town, so the common one is read. It has the position as x and z
    // beside the ids, and stlist holds the record ids of what was put away.
    town.Load(
        {{"ver", "1.5"}, {"sver", "0"}, {"en", R"({"max":11,"list":[{"eId":20,"sId":1,"x":4,"z":5}],"stlist":[5]})"}});
    EXPECT_EQ(Names(town), "house 10");
    EXPECT_EQ(town.Registry().GetEntity("house")->Position(), Vec3(4, 0, 5));
    EXPECT_EQ(town.Registry().GetEntitiesInStorage().size(), 1u);
}

}  // namespace
}  // namespace Tolvar::SDK
