/*
 * Follows a new building from the finger that holds it to the map where it is dropped. The fixture
 * presses a finger, Take creates a temporary house under it, and Release drops it and lets a few
 * steps pass. Coins, confirmations and the remaining entities then show whether it was built, paid
 * for or thrown away.
 */
#include "itemgui/shop/ShoppingController.h"

#include "engine/input/InputSource.h"
#include "entities/building/EntityBuilder.h"
#include "entities/building/EntityBuildingController.h"
#include "itemgui/TestItemGui.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* OneHouse = R"({
    "house": {"id": 1, "view": "views/house", "components": {
        "MAP": {}, "SHOP": {"packs": [{"level": 1, "price": "items#coin 50", "time": 60}]}}}
})";

/// A finger holds something new over an empty map.
class ShoppingControllerTest : public testing::Test, public TestItemGui {
protected:
    using Source = ShoppingController::Source;

    ShoppingControllerTest() : TestItemGui(OneHouse) {
        Write("NodeCheckers.json",
              R"({"type": "Tolvar.SDK.Entities.NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
        Write("MapSettings.json", R"({"type": "Tolvar.SDK.World.MapSettings", "tagSettings": {"Normal": {}}})");
        SceneObject& eye = Camera::Main()->GetObject();
        // The camera is 28.28 up and as far from the origin along the ground, since 20 times the
        // root of 2 is 28.28. Tilted by 45 degrees, it looks straight at the origin.
        eye.SetPosition({-20, 28.28f, -20});
        eye.SetRotation(Quaternion::Euler({45, 45, 0}));
        eye.Add<GameCamera>();
        TestItems::Fill(SceneObject::Create("map").Add<Map>(), R"({"size": [20, 20]})");
        Step(2);
        Own("coin", 80);
        hand.Press(0, {640, 360});
        Step();
        EntityBuilder::OnGlobalConfirm.Add(
            &root, [this](EntityBase&, bool isPaid) { heard += isPaid ? "paid " : "declined "; });
    }
    Ref<EntityBase> Take(Source source = Source::Shop) {
        return ShoppingController::CreateDraggable(TestEntities::Record("house"), source,
                                                   ShoppingController::Drop::Stays);
    }
    void Release() {
        hand.Release(0);
        Step(5);
    }
    static double Coins() { return Items().ItemCount("coin"); }

    InputSource hand;
    std::string heard;
};

TEST_F(ShoppingControllerTest, ItIsPaidWhereItIsDropped) {
    const Ref<EntityBase> house = Take();
    EXPECT_TRUE(house->IsTemporary());
    EXPECT_EQ(Coins(), 80);
    Release();
    EXPECT_FALSE(house->IsTemporary());
    EXPECT_FALSE(house->IsComplete());
    // The price of 50 is taken from the 80 coins on dropping, not on taking. The house then still
    // needs its 60 seconds.
    EXPECT_EQ(Coins(), 30);
    EXPECT_EQ(heard, "paid ");
}

TEST_F(ShoppingControllerTest, NothingStaysOfWhatIsNotBuilt) {
    struct Case {
        const char* name;
        std::function<void()> prepare;
        const char* heard;
    };
    const auto refuse = [](const EntityData&, Vec3) { return false; };
    const auto takeOver = [](const ShoppingController::BuildRequest&) { return true; };
    // The first two are declined by an event, the second because 49 coins are one short. The other
    // two end before any confirmation, so nothing is heard.
    for (const Case& c :
         {Case{"cancelled", [] { Map::Instance()->DragCancel(true); }, "declined "},
          Case{"too dear", [] { Own("coin", 49); }, "declined "},
          Case{"refused", [&] { EntityBuilder::OnStartBuild.Add(&root, refuse); }, ""},
          Case{"built otherwise", [&] { ShoppingController::OnCustomBuild.Add(&root, takeOver); }, ""}}) {
        SCOPED_TRACE(c.name);
        heard.clear();
        // The case before has lifted the finger and may have changed the coins, so both are
        // restored.
        hand.Press(0, {640, 360});
        Step();
        Own("coin", 80);
        const Ref<EntityBase> house = Take();
        c.prepare();
        // Read after prepare, which may itself set the coins.
        const double before = Coins();
        Release();
        EXPECT_FALSE(house);
        EXPECT_TRUE(Registry().GetEntities().empty());
        EXPECT_EQ(Coins(), before);
        EXPECT_EQ(heard, c.heard);
        // These events are shared, so a handler left behind would decide the next case as well.
        EntityBuilder::OnStartBuild.Clear();
        ShoppingController::OnCustomBuild.Clear();
    }
}

TEST_F(ShoppingControllerTest, WhatWasPutAwayCostsNothing) {
    // A stored house has been acquired already: it costs nothing, skips the building time and
    // leaves the storage once it stands.
    Registry().AddEntityInStorage(*TestEntities::Record("house"));
    const Ref<EntityBase> house = Take(Source::Storage);
    Release();
    EXPECT_TRUE(house->IsComplete());
    EXPECT_EQ(Coins(), 80);
    EXPECT_TRUE(Registry().GetEntitiesInStorage().empty());
}

}  // namespace
}  // namespace Tolvar::SDK
