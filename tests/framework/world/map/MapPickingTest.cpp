/*
 * Checks what a tap on the map hits when several objects lie under the finger, and how selection
 * follows from it. Listen writes clicks, selections and deselections into `diary`, and TapFor
 * hands out what a single tap added, so the strings show both the target and the order of events.
 * Layers, restrictions and the foreground change which object comes first. The tests at the end
 * cover what makes an object tappable at all: cells of the map, or a box shape where cells can't
 * be used.
 */
#include "engine/drawing/SortGroup.h"
#include "engine/physics/Shape.h"
#include "world/map/Foreground.h"
#include "world/map/LayersManager.h"
#include "world/map/OnTapListener.h"
#include "world/map/TestMap.h"

namespace Tolvar::SDK {
namespace {

class MapPickingTest : public MapTest {
protected:
    // The names of what was tapped, selected and deselected.
    void Listen() {
        // Adds a word just for empty ground, as things on the map are named by the next listener.
        // A shape that is no map object, such as a bubble, therefore leaves the diary empty
        // although it takes the tap.
        Map::OnClick.Add(&Grid(), [this](const Ref<SceneObject>& target) { diary += target ? "" : "nothing "; });
        Map::OnObjectClick.Add(&Grid(), [this](IMapObject& object) { diary += object.GetObject().Name() + " "; });
        Map::OnObjectSelect.Add(&Grid(),
                                [this](IMapObject& object) { diary += "+" + object.GetObject().Name() + " "; });
        Map::OnObjectDeselect.Add(&Grid(),
                                  [this](IMapObject& object) { diary += "-" + object.GetObject().Name() + " "; });
    }
    std::string TapFor(Vec3 point) {
        Tap(point);
        return std::exchange(diary, {});
    }
    Thing& Put(const char* name, Vec3 position) {
        // Needs the qualified name, because this overload hides those of MapTest.
        Thing& thing = MapTest::Put(position);
        thing.SetName(name);
        return thing;
    }

    static SceneObject& PutBubble(Vec3 position) {
        SceneObject& bubble = SceneObject::Create("bubble");
        bubble.SetPosition(position);
        bubble.Add<BoxShape>();
        // On this layer a shape is offered to taps before the things standing on the map.
        bubble.SetLayer(LayersManager::clickerLayer());
        return bubble;
    }

    std::string diary;
};

TEST_F(MapPickingTest, GoesThroughWhatLiesInOnePlace) {
    Load();
    Listen();
    Put("first", {0.5f, 0, 0.5f});
    Put("second", {0.5f, 0, 0.5f});
    const Thing& other = Put("other", {2.5f, 0, 0.5f});
    Put("under", {2.5f, 0, 0.5f});
    const Vec3 here{0.5f, 0, 0.5f};
    EXPECT_EQ(TapFor(here), "first +first ");
    // Tapping the same place again moves on to the next thing there and starts over after the
    // last. The order within a tap is click, deselect, select.
    EXPECT_EQ(TapFor(here), "second -first +second ");
    EXPECT_EQ(TapFor(here), "first -second +first ");
    EXPECT_EQ(TapFor(here), "second -first +second ");
    EXPECT_EQ(TapFor(other.Position()), "other -second +other ") << "another place begins anew";
    // After three seconds the taps no longer belong together, so the top one is meant again; right
    // after the last tap it would have been the turn of "under".
    Step(3 * 64);
    EXPECT_EQ(TapFor(other.Position()), "other ") << "later one means what one sees";
    EXPECT_EQ(TapFor({-3, 0, -3}), "nothing -other ");
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
}

TEST_F(MapPickingTest, TapsTheSelectedOneAgain) {
    Load();
    Listen();
    Thing& tree = Put("tree", {0.5f, 0, 0.5f});
    int taps = 0;
    // The thing's own event comes with every tap on it, also when it is already selected and no
    // selection event follows.
    tree.OnClick.Add(&tree, [&taps] { ++taps; });
    EXPECT_EQ(TapFor(tree.Position()), "tree +tree ");
    EXPECT_EQ(TapFor(tree.Position()), "tree ");
    EXPECT_EQ(taps, 2);
    GameCamera::Block(&Grid(), Restrictions::Clicks);
    EXPECT_EQ(TapFor(tree.Position()), "");
    EXPECT_EQ(Map::CurrentSelected(), &tree) << "nothing happens while taps are blocked";
    tree.GetObject().DestroyNow();
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
}

TEST_F(MapPickingTest, OffersShapesFirst) {
    Load();
    Put("tree", {0.5f, 0, 0.5f});
    SceneObject& bubble = PutBubble({0.5f, 0, 0.5f});
    SceneObject& area = SceneObject::Create("area");
    area.Add<BoxShape>().SetSize({20, 9, 20});
    area.SetLayer(LayersManager::areaLayer());

    std::string picked;
    Map::OnClick.Add(&Grid(), [&picked](const Ref<SceneObject>& target) { picked += target->Name() + " "; });
    // The taps take turns between the bubble and the tree and pass over the area, although its box
    // of 20 x 9 x 20 surrounds both.
    for (int i = 0; i < 4; ++i) Tap({0.5f, 0, 0.5f});
    EXPECT_EQ(picked, "bubble tree bubble tree ");
    EXPECT_EQ(Map::GetScreenPointObject(), &bubble);
    bubble.SetActive(false);
    // Unlike a tap, this query does find the area, and even before the tree. The tree is still on
    // the ray, as the next line shows.
    EXPECT_EQ(Map::GetScreenPointObject(), &area);
    EXPECT_TRUE(Map::PointRayContainsObject(*Scenes::FindObject("tree")));
}

TEST_F(MapPickingTest, WhatIsNotAllowedStandsInNobodysWay) {
    Load();
    Listen();
    Put("tree", {0.5f, 0, 0.5f});
    SceneObject& box = Put("box", {0.5f, 0, 0.5f}).GetObject();
    SceneObject& butterfly = PutBubble({0.5f, 0, 0.5f});
    GameCamera::Block(&Grid(), Restrictions::Clicks);
    EXPECT_EQ(TapFor(box.Position()), "");
    // Clicks stay blocked except for the box. Both taps reach it: the tree and the bubble in the
    // same place neither take the tap nor get a turn in between.
    GameCamera::Allow(&Grid(), Restrictions::None, {&box});
    for (int i = 0; i < 2; ++i) EXPECT_EQ(TapFor(box.Position()), i == 0 ? "box +box " : "box ");
    EXPECT_EQ(Map::GetScreenPointObject(), &box);
    GameCamera::Allow(&Grid(), Restrictions::Clicks);
    EXPECT_EQ(Map::GetScreenPointObject(), &butterfly);
}

TEST_F(MapPickingTest, AHiddenObjectCanComeToTheForeground) {
    Foreground::Init();
    Load();
    Listen();
    SceneObject& hen = Put("hen", {0.5f, 0, 0.5f}).GetObject();
    // Hides the hen: the camera looks down at 45 degrees from the side of negative x and z, so its
    // ray to the hen passes the middle of the house at a height of about 1.4, well below its top
    // at 4.
    SceneObject& house = MapTest::Put({-0.5f, 0, -0.5f}, {1, 4, 1}).GetObject();
    house.SetName("house");
    EXPECT_EQ(TapFor(hen.Position()), "house +house ");
    Foreground::Bring(house);
    EXPECT_FALSE(Foreground::Object()) << "nothing hides it";
    // Now the hen is tapped before the house, and again on the next tap, so the two don't take
    // turns. A SortGroup with a high order draws it in front.
    Foreground::Bring(hen);
    EXPECT_EQ(TapFor(hen.Position()), "hen -house +hen ");
    EXPECT_EQ(TapFor(hen.Position()), "hen ");
    EXPECT_EQ(hen.Find<SortGroup>()->SortingOrder(), 1000);
    SceneObject& bubble = PutBubble(hen.Position());
    EXPECT_EQ(TapFor(hen.Position()), "") << "the bubble takes the tap";
    bubble.DestroyNow();
    Foreground::Bring(hen);
    // Selecting something else ends the foreground, and the SortGroup that was added for it is
    // removed again.
    EXPECT_EQ(TapFor(house.Position()), "house -hen +house ");
    EXPECT_FALSE(Foreground::Object());
    EXPECT_FALSE(hen.Find<SortGroup>());
}

TEST_F(MapPickingTest, DoesWhatDesignersWant) {
    Load();
    content.Write("bell.json", R"({"object": {"components": [
        {"type": "BoxShape"}, {"type": "OnTapListener", "OnTap": [{"target": "#rope", "operation": "SetActive",
                                                                  "argument": true}]}],
        "children": [{"key": "rope", "name": "rope", "active": false}]}})");
    SceneObject& bell = Assets::Get<Template>("bell")->Spawn({.position = Vec3{0.5f, 0, 0.5f}});
    // The bell isn't a thing on the map and has no cells, so the tap has to find its box on this
    // layer.
    bell.SetLayer(LayersManager::clickableLayer());
    Tap(bell.Position());
    EXPECT_TRUE(bell.Child("rope")->IsActive());
}

TEST_F(MapTest, CollidersCoverCellsWhereThereIsAMap) {
    Load();
    Thing& tree = Put({0.5f, 0, 0.5f}, {3, 0, 1});
    // A ground of 3 x 1 units covers three cells. They do the work of a shape, so there is none as
    // long as the thing stays static.
    EXPECT_EQ(CellsOf(tree).size(), 3);
    EXPECT_FALSE(tree.Find<Shape>());
    tree.SetIsClickable(false);
    EXPECT_EQ(CellsOf(tree).size(), 0);
    tree.SetIsClickable(true);
    EXPECT_EQ(CellsOf(tree).size(), 3);

    // A dynamic thing gives up its cells and gets a box on the clickable layer instead; going back
    // swaps them again. It must not have both, or one thing could be hit in two ways.
    tree.SetDynamic(true);
    EXPECT_EQ(CellsOf(tree).size(), 0);
    EXPECT_EQ(tree.Find<BoxShape>()->Size(), (Vec3{3, 0, 1}));
    EXPECT_EQ(tree.GetObject().Layer(), LayersManager::clickableLayer());
    tree.SetDynamic(false);
    EXPECT_EQ(CellsOf(tree).size(), 3);
    EXPECT_FALSE(tree.Find<Shape>());

    EXPECT_THAT(MapCollider::Active(), testing::ElementsAre(Ref<MapCollider>(&tree)));
    // Active() lists what is switched on, while Existing() keeps the collider until it is
    // destroyed.
    tree.GetObject().SetActive(false);
    EXPECT_EQ(CellsOf(tree).size(), 0);
    EXPECT_THAT(MapCollider::Active(), testing::IsEmpty());
    EXPECT_EQ(MapCollider::Existing().size(), 1);
}

TEST_F(MapTest, CollidersHaveAShapeWhereThereIsNone) {
    // No Load here, so there are no cells to cover and the thing becomes dynamic by itself. The
    // centre of its box is at half its height, 1 of 2, so that the box stands on the thing's
    // position.
    Thing& tree = Put({0.5f, 0, 0.5f}, {1, 2, 3});
    EXPECT_TRUE(tree.IsDynamic());
    EXPECT_EQ(tree.Find<BoxShape>()->Size(), (Vec3{1, 2, 3}));
    EXPECT_EQ(tree.Find<BoxShape>()->Center(), (Vec3{0, 1, 0}));
}

}  // namespace
}  // namespace Tolvar::SDK
