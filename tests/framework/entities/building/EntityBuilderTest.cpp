/*
 * Follows a bought building from the drag to the finished house. In between, an EntityBuilder with
 * a tent stands in its place, holds the record to be built, counts down the time and asks for the
 * last parts. The tests drive it by taps, dialog buttons and restarts, and `heard` collects
 * confirmations and finished buildings in their order. A restart creates the entities anew, so the
 * builder is looked up again for each use.
 */
#include "entities/building/EntityBuilder.h"

#include "engine/input/InputSource.h"
#include "entities/population/Population.h"
#include "entities/TestBuildings.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

class EntityBuilderTest : public TestBuildings {
protected:
    using Source = EntityBuilder::Source;

    EntityBuilderTest() : TestBuildings(Prepare()) {
        Camera::Main()->GetObject().Add<GameCamera>();
        Step(2);
        // Enough for one house at 50 coins, and for the 2 wood that finish it.
        Give("coin", 80);
        Give("wood", 5);
        EntityBuilder::OnGlobalConfirm.Add(
            &listener, [this](EntityBase&, bool isPaid) { heard += isPaid ? "paid " : "declined "; });
        EntityBuilder::OnGlobalBuilt.Add(&listener, [this](EntityBase& entity, bool) { heard += entity.Name() + " "; });
    }

    static std::string Prepare() {
        return R"({
            "builder": {"id": 1, "view": "views/builder", "behaviour": {"type": "EntityBuilder"}},
            "house": {"id": 2, "view": "views/house", "components": {"MAP": {"size": [2.3, 1, 2]},
                "Population": {"AddPopulation": 4},
                "SHOP": {"packs": [{"price": "items#coin 50", "time": 60, "finalizePrice": ["items#wood 2"],
                                    "rewards": ["items#bread"]}]}}}})";
    }

    // The pointer is already down when the draggable is made, and letting go ends the drag. A
    // failed ASSERT leaves only this helper, not the test that called it.
    void Buy(Source source = Source::Shop) {
        hand.Press(0, {640, 360});
        Step();
        ASSERT_TRUE(EntityBuilder::CreateDraggable(TestEntities::Record("house"), source, PlacementDrag::Drop::Stays));
        hand.Release(0);
        Step(5);
    }
    // Empty when no builder is left, which is how the tests see that it has gone.
    static Ref<EntityBuilder> Builder() { return Registry().FindFirst<EntityBuilder>(); }
    static BuilderTentViewController& TentView() {
        return *Builder()->GetViewComponentInChildren<BuilderTentViewController>();
    }

    InputSource hand;
    std::string heard;
};

// The text is that of a saved game, which later versions must be able to read.
TEST_F(EntityBuilderTest, ASavedGamesBuildingGoesOn) {
    // The saved entity is the builder itself, "sId" 1, and "bld" 2 names the house it is to
    // become. The job's length of 60 seconds is all still to come after loading.
    Load({{"ver", "1.5"}, {"sver", "2"}, {"en_town", R"({"v": 5, "max": 11, "list": [{"eId": 20, "sId": 1, "st": 4,
        "cm": {"JOB": {"jb": [{"i": -1, "t": 1000060, "l": 60}]}, "MAP": {"x": 2.3, "y": 1, "z": 2, "px": -0.5}},
        "IsComp": false, "bld": 2}]})"}});
    Step(5);
    EXPECT_EQ(Builder()->Entity(), TestEntities::Record("house"));
    EXPECT_EQ(Builder()->PushMessage().at(0).TimeLeft, 60);
    Wait(60);
    EXPECT_TRUE(Builder()->IsTimeOver());
}

// The game is restarted during the work, after it, and once the last parts are paid, and no
// payment or reward may be repeated. That leaves 80 - 50 = 30 coins, 5 - 2 = 3 wood and one bread.
// The flip chosen for the builder must also reach the house.
TEST_F(EntityBuilderTest, EachPriceIsPaidOnceWithARestartInEveryState) {
    int completions = 0;
    EntityBase::OnComplete.Add(&listener, [&completions] { ++completions; });
    Buy();
    Builder()->GetData<ComponentMapObjectData>()->SetFlipped(true);
    // Time goes on while the game is closed: 60 - 10 = 50 seconds are left.
    Restart(10);
    EXPECT_FALSE(Builder()->IsComplete()) << "quests would count the tent as the building";
    EXPECT_EQ(Builder()->PushMessage().at(0).TimeLeft, 50);
    EXPECT_EQ(Population::Current()->InactiveValue(), 4);
    Tap(*Builder());
    EXPECT_TRUE(dialog.empty());

    Restart(100);
    EXPECT_TRUE(TentView().IsComplete());
    Tap(*Builder());
    // Pays the last parts. Taking the button also empties `dialog`, so the check after the restart
    // would notice a second request.
    TakeButton()();
    Tap(*Builder());
    Restart();
    Tap(*Builder());
    EXPECT_TRUE(dialog.empty());
    // Raised by hand in place of the tent's animation. This event, not the payment, turns the
    // builder into the house.
    TentView().Tent()->EventReceiver()->onEvent.Raise("OpenTent");

    EXPECT_FALSE(Builder());
    EXPECT_TRUE(The("house").GetData<ComponentMapObjectData>()->IsFlipped());
    EXPECT_EQ(Population::GetValue(), 4);
    // Six more seconds, in which nothing may be announced, completed or given a second time.
    Step(12, 0.5);
    EXPECT_EQ(heard, "paid house ");
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(Names({Some("coin", Count("coin")), Some("wood", Count("wood")), Some("bread", Count("bread"))}),
              "coin x30, wood x3, bread x1");
}

// There is no tent and no waiting here: the house is built before the confirmation is heard.
// Nothing is paid, and the storage is empty afterwards.
TEST_F(EntityBuilderTest, AStoredBuildingAppearsAtOnceForFree) {
    Registry().AddEntityInStorage(*TestEntities::Record("house"));
    Buy(Source::Storage);
    EXPECT_EQ(heard, "house paid ");
    EXPECT_EQ(Count("coin"), 80);
    EXPECT_EQ(Count("bread"), 0) << "the reward belongs to the purchase";
    EXPECT_TRUE(Registry().GetEntitiesInStorage().empty());
}

// Two attempts fail in different ways. A listener refuses the first, and for the second only 80 -
// 40 = 40 of the 50 coins are left. Neither may leave an entity, and the drag must not leave its
// listener on the map.
TEST_F(EntityBuilderTest, ARefusedOrUnpaidStartLeavesNothingBehind) {
    EntityBuilder::OnStartBuild.Add(&listener, [] { return false; });
    Buy();
    EXPECT_TRUE(Map::OnDragEnd.IsEmpty());
    EntityBuilder::OnStartBuild.Clear();
    PlayerItems::Current()->RemoveItem(*Some("coin", 40));
    Buy();
    EXPECT_EQ(heard, "declined ");
    EXPECT_TRUE(Registry().GetEntities().empty());
}

// The templates are tried in their order: small, square (2 x 2), long (3 x 1). A footprint of 3 x
// 2 has room for all, so it gets the long one; 2 x 3 is too narrow for that and gets the square
// one. The smallest footprint still gets the first template.
TEST_F(EntityBuilderTest, TheTentIsTheLastTemplateOfTheLeadingOnesThatFit) {
    EntityBuilder::CreateStatic(TestEntities::Record("house"), {}, EntityBuilder::Snap::ToGrid);
    EXPECT_TRUE(Builder()->IsTimeOver());
    // The record's size of 2.3 x 2 is rounded up to whole cells.
    EXPECT_EQ(TentView().Size(), Vec3(3, 1, 2));
    for (const auto& [footprint, width] : {std::pair{Vec3(3, 1, 2), 3}, {{2, 1, 3}, 2}, {{0.5f, 1, 0.5f}, 1}}) {
        TentView().SetSize(footprint);
        EXPECT_EQ(TentView().Tent()->DefaultSize().x, width);
    }
    Restart();
    EXPECT_TRUE(Builder()->IsTimeOver());
}

TEST_F(EntityBuilderTest, ASavedBuilderOfAnUnknownRecordIsDropped) {
    EntityBuilder::CreateStatic(TestEntities::Record("house"), {}, EntityBuilder::Snap::No);
    const Shared<JsonObject> saved = Builder()->Serialize();
    // No record has this id, so the builder has nothing to build and removes itself while it is
    // being read.
    saved->Set("bld", 99);
    Builder()->Deserialize(saved);
    EXPECT_FALSE(Builder());
}

}  // namespace

}  // namespace Tolvar::SDK
