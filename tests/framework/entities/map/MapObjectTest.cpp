/*
 * Checks what an entity shows and occupies on the map: its cells or its collider, the part that
 * bounces, and its look while it is carried. Effects that play over time get 30 steps to finish
 * before the outcome is compared, whereas checks without a step in between demand that the change
 * happens at once.
 */
#include "entities/map/MapObject.h"

#include <gmock/gmock.h>

#include "engine/assets/Template.h"
#include "engine/drawing/SpriteView.h"
#include "engine/physics/Shape.h"
#include "entities/map/TestMapObjects.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;

TEST(MapObject, TakesItsCellsAsLongAsItIsSeen) {
    TestMapObjects town;
    ComponentMapObjectData& house = town.Put("house", {1, 0, 0.5f});
    // World 0 is the edge of cell 10. Centred at (1, 0.5), two by one cells cover x from 0 to 2
    // and z from 0 to 1, which gives cells 10 and 11 in one row.
    EXPECT_THAT(town.CellsOf(house), ElementsAre(Cell{10, 10}, Cell{11, 10}));
    house.SetFlipped(true);
    EXPECT_THAT(town.CellsOf(house), ElementsAre(Cell{11, 9}, Cell{11, 10})) << "turned, and moved into whole cells";

    // Kept to see that the map object itself is gone after Destroy, not merely its cells.
    const Ref<MapObject> shown = house.GetMapObject();
    house.Entity()->Destroy();
    EXPECT_TRUE(Map::Instance()->At(Cell{11, 10})->Objects().empty()) << "at once";
    EXPECT_FALSE(shown);
}

TEST(MapObject, HasAShapeInPlaceOfCellsWhenItMoves) {
    TestMapObjects town;
    ComponentMapObjectData& cow = town.Put("cow", {1.5f, 0, 0.5f});
    EXPECT_TRUE(town.CellsOf(cow).empty());
    const Ref<BoxShape> shape = cow.GetMapObject()->Collider();
    EXPECT_EQ(shape->Size(), Vec3(1, 0.7f, 1));
    // What can't be tapped switches its collider off.
    cow.IsClickableSet(&town.Registry(), false, 0);
    EXPECT_FALSE(shape->IsEnabled());
}

TEST(MapObject, KeepsTheDesignedScaleOfThePartThatBounces) {
    TestMapObjects town;
    town.Write("field.json", R"({"object": {"components": [{"type": "MapObject", "scalingRoot": "#cells"}],
        "children": [{"key": "cells", "scale": [0.5, 0.5, 0.5]}]}})");
    const SceneObject& field = Assets::Get<Template>("field")->Spawn();
    field.Find<MapObject>()->Pump();
    town.Step(30);
    // The bounce has to end at the designed 0.5 and not at a full scale of 1.
    EXPECT_EQ(field.Children().front()->LocalScale(), Vec3(0.5f, 0.5f, 0.5f));
}

TEST(MapObject, ShowsThatItIsCarriedUntilItIsDown) {
    TestMapObjects town;
    SceneObject& walls = *town.Record("house")->ViewTemplate()->Root().Child("walls");
    // Added to the template before the house is put down, so that the view made from it has the
    // sprite too.
    auto& sprite = walls.Add<SpriteView>();
    sprite.SetColor({1, 0, 0, 0.5f});
    sprite.SetSortingOrder(3);
    ComponentMapObjectData& house = town.Put("house", {1, 0, 0.5f});
    const Ref<SpriteView> picture = house.GetComponent<SpriteView>();

    house.GetMapObject()->OnDragStart();
    town.Step(30);
    EXPECT_NEAR(picture->GetColor().a, 0.18f, 0.001f);
    EXPECT_NEAR(picture->GetObject().LocalPosition().y, 0.32f, 0.001f);
    EXPECT_GT(picture->SortingOrder(), 100);
    house.GetMapObject()->OnDragEnd();
    town.Step(30);
    // Colour, place and order must return to the designed values, so they have to be remembered
    // from before the drag, including an alpha that wasn't 1.
    EXPECT_EQ(picture->GetColor(), Color(1, 0, 0, 0.5f));
    EXPECT_EQ(picture->GetObject().LocalPosition(), Vec3());
    EXPECT_EQ(picture->SortingOrder(), 3);

    house.GetMapObject()->OnDragStart();
    town.Step(30);
    // Goes off in the middle of a drag, without OnDragEnd and without another step, so the alpha
    // of 0.18 must be undone right here.
    house.View()->SetActive(false);
    EXPECT_EQ(picture->GetColor().a, 0.5f) << "one that goes off doesn't come back half transparent";
}

}  // namespace
}  // namespace Tolvar::SDK
