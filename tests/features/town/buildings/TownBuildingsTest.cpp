/*
 * Tests the town's special buildings and the small view components that belong to them: the name
 * sign, the population hint, the premium building, the camera mover, the storage, balloons and
 * construction sites. Most tests place a record, attach a view by hand where one is needed, and
 * then raise the event or tap that the component listens to. Time moves only through Step, Wait
 * and the like, so delays are exact.
 */
#include "characters/events/MapEvent.h"
#include "characters/people/TestPeople.h"
#include "construction/sites/ConstructionSite.h"
#include "core/runtime/Effects.h"
#include "entities/building/TentViewController.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/TestBuildings.h"
#include "gui/windows/GUIManager.h"
#include "items/inventory/Storage.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "presentation/modes/ModeSwitcher.h"
#include "town/buildings/Balloons.h"
#include "town/buildings/BuildingViews.h"
#include "town/buildings/CityBillboard.h"
#include "town/buildings/ConstructionEventsController.h"
#include "town/buildings/PremiumBuilding.h"
#include "town/buildings/SmallEntities.h"
#include "town/Types.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

class TownBuildingsTest : public TestBuildings {
protected:
    TownBuildingsTest()
        : TestBuildings(R"({"all/": {
            "sign": {"id": 1, "behaviour": {"type": "EntityCityBillboard"}},
            "signpost": {"id": 3, "view": "views/tree", "behaviour": {"type": "EntityCameraMover", "CameraTarget": [4, 0, -3]}},
            "wheel": {"id": 2, "view": "views/tree", "behaviour": {"type": "EntityPremiumBuilding"},
                      "components": {"JOB": {"recipeList": [{"item": "items#coin 5", "time": 60}]}}},
            "house": {"id": 4, "components": {"Population": {"AddPopulation": 60}}},
            "hall": {"id": 5, "components": {"Population": {"AddPopulationLimit": [20]}}}}})",
                        RegisterTownTypes) {}
};

TEST_F(TownBuildingsTest, LongNamesAreBrokenIntoLines) {
    struct Case {
        const char *name, *text;
        float size;
    };
    // The size is a width divided by the number of letters in the whole name: 0.95 / 15 for "Green
    // Hill Town" and 0.8 / 9 for the single word "Riverside". Letters count, not bytes, so
    // "Озёрки" has 6. Two words lose the space at the break, while three keep theirs. An empty
    // name keeps the size passed in, which also avoids a division by zero.
    for (const Case& c :
         {Case{"Green Hill Town", "Green \r\nHill \r\nTown ", 0.95f / 15}, Case{"New York", "New\r\nYork", 0.95f / 8},
          Case{"Riverside", "Riverside", 0.8f / 9}, Case{"Озёрки", "Озёрки", 0.8f / 6}, Case{"", "", 0.25f}}) {
        const CityBillboard::Lettering lettering = CityBillboard::Arrange(c.name, 0.25f);
        EXPECT_EQ(lettering.text, c.text);
        EXPECT_FLOAT_EQ(lettering.characterSize, c.size) << c.name;
    }
}

TEST_F(TownBuildingsTest, TheTownsNameIsBoundedPlainTextAndSaved) {
    Make("sign");
    // A name of nothing but white space is not accepted, so the town keeps its default one.
    EntityCityBillboard::OfPlayer()->SetCityName(" \n ");
    EXPECT_TRUE(EntityCityBillboard::OfPlayer()->IsDefaultName());
    // The line break is removed, which leaves "Ab " and 100 letters, 103 characters in all. The
    // limit of 100 then cuts the last three, hence 97 below.
    EntityCityBillboard::OfPlayer()->SetCityName("A\nb " + std::string(100, 'c'));
    Restart();
    EXPECT_EQ(EntityCityBillboard::OfPlayer()->CityName(), "Ab " + std::string(97, 'c'));
}

TEST_F(TownBuildingsTest, TheCounterTellsWhetherTheTownIsFull) {
    Write("interface.json", R"({"object": {
        "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
        "children": [{"components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"},
            {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}]},
            {"type": "UIPopulationHint", "townName": "#text", "currentPopulationText": "#text",
             "maxPopulationText": "#text", "modes": "#modes"}]}]}})");
    const SceneObject& interface = Assets::Get<Template>("interface")->Spawn();
    Step(20);
    // The window is closed and opened again for each reading, so that the hint shows the present
    // numbers.
    const auto shownMode = [&] {
        GUIManager::CloseAllWindows();
        GUIManager::OpenWindow<UIPopulationHint>();
        return interface.FindBelow<ModeSwitcher>(Search::All)->Mode();
    };
    Make("hall");
    Make("house");
    EXPECT_EQ(shownMode(), 0);
    Make("house");
    // The hall adds 20 to a limit that is 100 without it. One house brings 60 people and two bring
    // 120, so a town counts as full when the limit is reached, not only when it is passed.
    EXPECT_EQ(shownMode(), 1) << "120 of 120 people";
}

TEST_F(TownBuildingsTest, APremiumBuildingWorksFromItsCompletionOnAndATapCollects) {
    auto& wheel = dynamic_cast<EntityPremiumBuilding&>(Make("wheel", {}, {.isComplete = false}));
    Step(3);
    EXPECT_FALSE(wheel.IsWorking());
    // The view is attached while the building is unfinished, so that it is there when SetComplete
    // starts the work.
    wheel.ViewGameObject()->Add<EntityPremiumBuildingView>().Init(wheel, wheel.EntityData());
    wheel.SetComplete(true);
    const double coins = Count("coin");
    // This tap comes before the job of 60 seconds is done and must collect nothing, as the
    // unchanged count below confirms.
    Tap(wheel);
    Wait(61);
    EXPECT_FALSE(wheel.GetData<ComponentMapObjectData>()->OnSelectFirst.Any(false));
    EXPECT_EQ(Count("coin"), coins) << "a visitor's tap collects nothing";
    Tap(wheel);
    EXPECT_EQ(Count("coin"), coins + 5);
    EXPECT_TRUE(wheel.IsWorking());
}

TEST_F(TownBuildingsTest, ATapOnACameraMoverMovesTheCameraAndGoesOn) {
    const GameCamera& camera = Camera::Main()->GetObject().Add<GameCamera>();
    ComponentMapObjectData& signpost = Put("signpost", {});
    Step(3);
    int unhandledTaps = 0;
    // The second round of listeners is reached only if the mover does not claim the tap, so the
    // count proves that it goes on.
    signpost.OnSelectSecond.Add(&listener, [&] { ++unhandledTaps; });
    Tap(*signpost.Entity());
    Step(30, 0.1);
    EXPECT_LT(Distance(camera.GetPosition(), Vec3{4, 0, -3}), 0.1f);
    EXPECT_EQ(unhandledTaps, 1);
}

TEST_F(TownBuildingsTest, AStorageBuildingCelebratesOnlyItsOwnUpgrade) {
    EntityBase& building = *Put("signpost", {2, 0, 2}).Entity();
    Step(3);
    StorageView& view = building.ViewGameObject()->Add<StorageView>();
    Fill(view, R"({"storageName": "barn"})");
    view.Init(building, building.EntityData());
    Type::Register<Storage>();
    AllowErrors("has no effect");  // This town has no particles.
    std::vector<Vec3> puffs;
    Effects::OnEffectRequested.Add(&listener, [&](Vec3 position) { puffs.push_back(position); });
    // The update for "silo" comes first and must be ignored. A view that did not compare names
    // would leave two puffs. The event is raised directly, without a real upgrade.
    for (const char* json : {R"({"storageName": "silo"})", R"({"storageName": "barn"})"}) {
        const auto storage = MakeShared<Storage>();
        Fill(*storage, json);
        Storage::OnStorageUpdate.Raise(*storage, nullptr);
    }
    EXPECT_EQ(puffs, std::vector{building.ViewObjectWorldPosition()});
}

TEST_F(TownBuildingsTest, BalloonsStayTiedUntilTheyAreReleasedOrBlownAway) {
    Write(
        "tent.json",
        R"({"object": {"components": [{"type": "TentViewController"}, {"type": "AnimatorEventReciever", "key": "events"},
            {"type": "TentBalloonRelease", "receiver": "#events", "fixtures": ["#tied"]},
            {"type": "BalloonsController", "Balloons": ["#bunched"]}], "children": [
        {"key": "tied", "name": "tied", "components": [{"type": "BalloonJoint"}, {"type": "BalloonBody"}]},
        {"key": "bunched", "name": "bunched", "components": [{"type": "BalloonJoint"}, {"type": "BalloonBody"}, {"type": "BalloonController"}]}]}})");
    SceneObject& tent = Assets::Get<Template>("tent")->Spawn();
    const Ref<SceneObject> tied = tent.Child("tied"), bunched = tent.Child("bunched");
    tent.Find<AnimatorEventReciever>()->MakeEvent("Other");
    Step(20, 0.1);
    EXPECT_LT(tied->Position().y, 0.1f);

    // "Open" is sent twice, as a balloon that is already free must bear a second release. The step
    // in the loop header runs after each event.
    for (int i = 0; i < 2; ++i, Step()) tent.Find<AnimatorEventReciever>()->MakeEvent("Open");
    tent.Find<BalloonsController>()->PlayDestroy(*tent.Find<TentViewController>());
    Step(33, 0.1);
    EXPECT_GT(tied->Position().y, 2);
    EXPECT_GT(bunched->Position().y, 2);
    Step(130, 0.1);
    // A Ref turns false once its object is destroyed, so this holds only when both balloons are
    // gone, about 13 seconds after they were seen in the air.
    EXPECT_FALSE(tied || bunched);
}

TEST_F(TownBuildingsTest, TheSiteOfAMapEventIsSavedWithIt) {
    Write("bridge.json",
          R"({"object": {"components": [{"type": "Event", "guid": "bridge"}, {"type": "ConstructionSite"}]}})");
    ConstructionSite& site = *Assets::Get<Template>("bridge")->Spawn().Find<ConstructionSite>();
    auto& controller = SceneObject::Create("events").Add<ConstructionEventsController>();
    controller.DeserializeScene(nullptr);
    site.Deserialize(JsonObject::FromJson(R"({"et": 77})"));
    const Shared<JsonObject> saved = controller.SerializeScene();
    // The site is cleared between saving and loading. Otherwise the end time set by hand would
    // still be there and the last check would prove nothing.
    site.Deserialize(MakeShared<JsonObject>());
    controller.DeserializeScene(saved);
    EXPECT_EQ(site.EndTime(), Deadline(77));
}

// A plain TEST, because the sheep needs the people's town with a record of its own and not the
// fixture above.
TEST(EntityCutsceneSheep, TakesAQuestButNeverWalks) {
    TestPeople town(R"(, "sheep": {"id": 6, "view": "views/house",
        "behaviour": {"type": "EntityCutsceneSheep", "possibleCategories": ["homes"]}})",
                    RegisterTownTypes);
    town.Fill(*TestEntities::Record("sheep"), R"({"view": "views/walker"})");
    // The house is of the category the sheep may visit, so it has somewhere to go and staying put
    // is a real result.
    town.Put<EntityBase>("house", {6, 0, 0});
    const auto& sheep = town.Put<EntityCutsceneSheep>("sheep");
    const Vec3 start = sheep.Position();
    town.RunFor(5);
    EXPECT_TRUE(sheep.IsWaitingForQuest());
    EXPECT_EQ(sheep.Position(), start);
}

}  // namespace

}  // namespace Tolvar::SDK
