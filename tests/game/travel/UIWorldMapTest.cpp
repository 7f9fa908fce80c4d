#include "game/travel/UILoadingScreen.h"
#include "game/travel/UIWorldMap.h"

#include "characters/events/QuestLogicEvent.h"
#include "engine/canvas/Image.h"
#include "entities/map/ComponentMapObject.h"
#include "game/travel/EntitySceneTeleport.h"
#include "game/travel/SceneDependantObject.h"
#include "game/travel/UIWorldMapLocation.h"
#include "game/travel/UIWorldMapTrack.h"
#include "game/Types.h"
#include "gui/windows/GUIManager.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

using PlaceMode = UIWorldMapLocation::Mode;

/// A player in the town. The map shows the town, the island, to which the cave belongs, and the zoo of level 5.
class WorldMap : public testing::Test, public TestQuests {
protected:
    WorldMap()
        : TestQuests(R"({"gate": {"id": 1, "behaviour": {"type": "EntitySceneTeleport", "targetScene": "island",
                         "conditionLevel": {"requiredLevel": 2}}}})",
                     Game::RegisterGameTypes) {
        for (const std::string name : {"town", "island", "cave", "zoo"}) {
            Write("scenes/" + name + ".json", R"({"object": {"children": [{"name": "ground"}]}})");
        }
        Write("step.json", R"({"object": {"name": "step"}})");
        Write("game.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"},
            {"type": "GamePricing"}, {"type": "PlayerSceneManager", "awaiters": [{"type": "UIWorldMapAwaiter"}],
             "scenes": [{"Name": "town"}, {"Name": "island"}, {"Name": "cave"}, {"Name": "zoo"}]}], "children": [
            {"name": "map", "active": false, "components": [{"type": "Rect"}, {"type": "UIWorldMap", "homeScene": "town",
                "markerCurrentLocation": "#here", "markerTargetLocation": "#target"}], "children": [
                {"name": "here", "key": "here"}, {"name": "target", "key": "target"},
                {"name": "town", "components": [{"type": "UIWorldMapLocation", "location": "town"}]},
                {"name": "island", "position": [70, 0, 0],
                 "components": [{"type": "UIWorldMapLocation", "location": "island", "subLocations": ["cave"]}]},
                {"name": "zoo", "components": [{"type": "UIWorldMapLocation", "location": "zoo", "requiredLevel": 5}]},
                {"name": "track", "components": [{"type": "UIWorldMapTrack", "stepPrefab": "step", "pathCurve": 0,
                                                  "stepDistance": 10, "stepSideDistance": 2}]}]}]}})");
        Assets::Get<Template>("game")->Spawn();
        Step(10);
        Arrive();
        map = GUIManager::GetWindow<UIWorldMap>();
        map->Open();
    }

    /// Waits for the end of the running trip, if there is one, and returns the active scene.
    std::string Arrive() {
        while (PlayerSceneManager::IsLoading()) Step();
        return PlayerSceneManager::ActiveScene()->Name();
    }
    SceneObject& Part(std::string_view name) const { return *map->GetObject().Child(name); }
    Ref<UIWorldMapLocation> Place(std::string_view name) const { return Part(name).Find<UIWorldMapLocation>(); }
    PlaceMode ModeOf(std::string_view name) const { return Place(name)->SelectionMode.Value(); }
    void Tap(std::string_view name) const {
        PointerEvent event;
        Place(name)->OnPointerClick(event);
    }
    UIWorldMapTrack& Track() const { return *Part("track").Find<UIWorldMapTrack>(); }
    ptrdiff_t ShownSteps() const { return std::ranges::count_if(Part("track").Children(), &SceneObject::IsActive); }

    Ref<UIWorldMap> map;
};

/// A trip that costs two loaves of bread.
class FaredTrip final : public QuestLogicEnterScene, public IQuestLogicItem {
public:
    static void Describe(TypeBuilder<FaredTrip>& type) { type.Name("FaredTrip").Base<QuestLogicEnterScene>(); }
    Shared<Item> ItemRequested() const override { return TestItems::Some("bread", 2); }
};

TEST_F(WorldMap, TravelsToOpenPlacesOnly) {
    EXPECT_EQ(ModeOf("town"), PlaceMode::CurrentSelected);
    EXPECT_EQ(ModeOf("zoo"), PlaceMode::Blocked);
    Place("island")->ChangeBlock(true);
    for (const char* name : {"town", "island", "zoo"}) Tap(name);
    EXPECT_TRUE(map->IsOpened());
    EXPECT_EQ(Arrive(), "town");

    Place("island")->ChangeBlock(false);
    Tap("island");
    EXPECT_FALSE(map->IsOpened());
    EXPECT_EQ(Arrive(), "island");
    map->OnHomeTapped();
    EXPECT_EQ(Arrive(), "town");
}

TEST_F(WorldMap, MarksThePlaceToWhichTheSceneBelongs) {
    map->Close();
    PlayerSceneManager::Load("cave");
    Arrive();
    map->Open();
    EXPECT_EQ(ModeOf("island"), PlaceMode::CurrentSelected);
    EXPECT_EQ(ModeOf("town"), PlaceMode::NotSelected);
    EXPECT_EQ(Part("here").Position(), Part("island").Position());
    EXPECT_FALSE(Part("target").IsActive());
}

TEST_F(WorldMap, APaidTripCanBeDeclinedAndStartsEvenIfTheWindowIsClosed) {
    Type::Register<FaredTrip>();
    Install(Simple("voyage", 1, "", R"("type": "FaredTrip", "scene": "cave")"));
    Step(10);
    map->Open();
    EXPECT_TRUE(Place("island")->IsVisible());
    EXPECT_FALSE(UIWorldMap::GetItemRequired(*Place("zoo")));
    Action<> decline;
    Payment::OnConfirmationRequested.Add(map.Get(), [&](const Payment::Shortage& offer) { decline = offer.decline; });
    Tap("island");
    EXPECT_EQ(ModeOf("town"), PlaceMode::CurrentNotSelected);
    decline();
    EXPECT_EQ(ModeOf("island"), PlaceMode::Selected);
    EXPECT_EQ(Arrive(), "town");

    map->CloseNow();
    map->Open();
    Tap("island");
    map->CloseNow();
    Give("bread", 3);  // This settles the open payment.
    EXPECT_EQ(Arrive(), "island");
    EXPECT_EQ(Held("bread"), 1);
}

TEST_F(WorldMap, ItsAnimationHoldsBackTheEndOfALoad) {
    map->IsAnimationPlaying = true;
    PlayerSceneManager::Load("island");
    while (PlayerSceneManager::Phase() != PlayerSceneManager::LoadingPhase::AfterProfileLoad) Step();
    Step(10);
    EXPECT_TRUE(PlayerSceneManager::IsLoading());
    map->IsAnimationPlaying = false;
    Step(3);
    EXPECT_FALSE(PlayerSceneManager::IsLoading());
}

TEST_F(WorldMap, FootstepsAlternateAlongThePath) {
    struct Case {
        float distance;
        size_t steps;
    };
    for (const Case& c : {Case{24, 0}, Case{30, 1}, Case{70, 5}}) {
        Part("island").SetLocalPosition({c.distance, 0, 0});
        Track().PreparePath(Place("town"), Place("island"));
        Step();
        ASSERT_EQ(Part("track").Children().size(), c.steps) << c.distance;
    }
    EXPECT_EQ(ShownSteps(), 0);
    const auto steps = Part("track").Children();
    EXPECT_LT(Distance(steps[2]->LocalPosition(), Vec3{35, -2, 0}), 0.01f);
    EXPECT_NEAR(steps[3]->LocalPosition().y, 2, 0.01);
    Track().SetProgress(0.5f);
    EXPECT_EQ(ShownSteps(), 2) << "2.5 rounds to the even number";
    map->CloseNow();
    Step();
    EXPECT_TRUE(Part("track").Children().empty());
}

TEST_F(WorldMap, FootstepsLearnFromASlowLoadAndHurryAfterAFastOne) {
    Track().PreparePath(Place("town"), Place("island"));
    Track().Play();
    Step(10, 0.1);
    EXPECT_EQ(ShownSteps(), 3) << "five steps in two seconds";
    Step(30, 0.1);
    Track().SpeedUp();

    Track().Play();
    Step(10, 0.1);
    EXPECT_EQ(ShownSteps(), 2) << "five steps in three seconds";
    Track().SpeedUp();
    Step(2, 0.1);
    EXPECT_EQ(ShownSteps(), 5);
}

TEST_F(WorldMap, ATeleportNeedsItsLevelAndTheOwnersTap) {
    const auto tap = [taps = Make("gate").GetData<ComponentMapObjectData>()](bool isOwn) {
        return taps->OnSelectFirst.Any(isOwn);
    };
    EXPECT_FALSE(tap(true));
    Get().SetLevel(2);
    EXPECT_FALSE(tap(false));
    EXPECT_TRUE(tap(true));
    EXPECT_EQ(Arrive(), "island");
}

TEST_F(WorldMap, ObjectsFollowTheLoadedScenes) {
    struct Case {
        const char *mode, *scenes;
        bool inTown, onIsland;
    };
    const Case cases[] = {{"AnyLoaded", R"("town", "zoo")", true, false},
                          {"AllLoaded", R"("town", "zoo")", false, false},
                          {"NoneLoaded", R"("town")", false, true},
                          {"AllLoaded", "", true, true}};
    std::vector<Ref<SceneObject>> objects;
    for (const Case& c : cases) {
        objects.emplace_back(&SceneObject::Create("object", &map->GetObject()));
        Fill(objects.back()->Add<SceneDependantObject>(),
             fmt::format(R"({{"mode": "{}", "scenes": [{}]}})", c.mode, c.scenes));
    }
    Step(3);
    for (size_t i = 0; i < objects.size(); ++i) EXPECT_EQ(objects[i]->IsActive(), cases[i].inTown) << i;
    PlayerSceneManager::Load("island");
    Arrive();
    for (size_t i = 0; i < objects.size(); ++i) EXPECT_EQ(objects[i]->IsActive(), cases[i].onIsland) << i;
}

TEST_F(WorldMap, AMarkNeedsSpritesAndAnImageToRandomize) {
    SceneObject& object = SceneObject::Create("mark", &Part("island"));
    object.SetLocalPosition({5, 5, 0});
    auto& mark = object.Add<UIWorldMapMark>();
    Fill(mark, R"({"sprites": [null]})");
    EXPECT_FALSE(mark.Randomize());
    SceneObject& picture = SceneObject::Create("picture", &object);
    picture.Add<Rect>();
    picture.Add<Image>();
    EXPECT_TRUE(mark.Randomize());
    EXPECT_EQ(object.Position(), Part("island").Position());
}

TEST_F(WorldMap, TheStepsOnTheLoadingScreenLeadToTheTarget) {
    Write("loading.json",
          R"({"object": {"components": [{"type": "Rect"}, {"type": "UILoadingScreen", "track": "#walk"}],
        "children": [
            {"components": [{"type": "UIWorldMapLocation", "location": "town"}]},
            {"position": [70, 0, 0], "components": [{"type": "UIWorldMapLocation", "location": "island"}]},
            {"name": "walk", "components": [{"type": "UIWorldMapTrack", "key": "walk", "stepPrefab": "step",
                                             "pathCurve": 0, "stepDistance": 10}]}]}})");
    const SceneObject& screen = Assets::Get<Template>("loading")->Spawn({.parent = map->GetObject().Parent()});
    Step(5);
    PlayerSceneManager::Instance()->Load("island");
    Step();
    const auto steps = screen.Child("walk")->Children();
    ASSERT_GT(steps.size(), 2u);
    EXPECT_LT(steps.front()->Position().x, steps.back()->Position().x);
    Arrive();
}

}  // namespace
}  // namespace Tolvar::SDK
