#include "interior/views/InteriorView.h"

#include <gtest/gtest.h>

#include "interior/rooms/InteriorViewController.h"
#include "interior/TestRooms.h"
#include "interior/views/InteriorAtlas.h"
#include "interior/views/InteriorPositionTweener.h"
#include "interior/views/RoomEffectsSpawner.h"

namespace Tolvar::SDK {
namespace {

/// Loads rooms into a view and records how the loads end.
struct TestRoomLoads : TestRooms {
    void Load(const char* name) {
        const auto note = [this](const Shared<IRoom>& room, bool isSuccess) {
            EXPECT_EQ(InteriorAtlas::Current->Room().Get(), room.Get());
            ends += room->Data()->Name() + (isSuccess ? " " : " failed ");
        };
        view.LoadRoom(Interiors().GetRoomByName(name), InteriorView::LoadCallback(&view, note));
    }

    InteriorView& view = SceneObject::Create("view").Add<InteriorView>();
    std::string ends;
};

TEST(InteriorView, AnswersOnlyTheLastOfQuickRequests) {
    for (int gap = 0; gap < 2; ++gap) {
        for (const std::vector<const char*>& rooms :
             {std::vector{"kitchen", "attic"}, std::vector{"kitchen", "kitchen"},
              std::vector{"kitchen", "attic", "kitchen"}, std::vector{"kitchen", "attic", "kitchen", "attic"}}) {
            SCOPED_TRACE(fmt::format("{}, {} frames apart", fmt::join(rooms, " "), gap));
            TestRoomLoads town;
            for (const char* room : rooms) {
                town.Step(gap);
                town.ends.clear();
                town.Load(room);
            }
            town.Step(10);
            EXPECT_EQ(town.ends, std::string(rooms.back()) + " ");
        }
    }
}

TEST(InteriorView, TriesAFailedAtlasAgain) {
    TestRoomLoads town;
    RoomDatabase::Instance()->enableDeliverables = true;
    town.Kitchen().Data()->atlasReference = AssetReferenceSpriteAtlas("atlas/missing");
    town.Load("kitchen");
    town.Step(10);
    RoomDatabase::Instance()->enableDeliverables = false;
    town.Load("kitchen");
    town.Step(10);
    EXPECT_EQ(town.ends, "kitchen failed kitchen ");
    town.TakeLog();
}

TEST(InteriorView, PositionsStayFiniteWithoutTiltOrRoomToScroll) {
    const Vec3 tilted = SpiteViewSlot::Tilted({10, 4, 1}, 2, 30);
    EXPECT_FLOAT_EQ(tilted.y, 1);
    EXPECT_NEAR(tilted.z, 4, 1e-4);
    EXPECT_EQ(SpiteViewSlot::Tilted({10, 4, 1}, 2, 0), (Vec3{10, 4, 1}));
    EXPECT_EQ(InteriorPositionTweener::ScrollTarget({300, 100}, {800, 720}, {400, 720}), (Vec2{0.25f, 0.5f}));
}

TEST(InteriorView, ALessonWaitsForItsRoomAndHidesTheBubbles) {
    TestRoomLoads town;
    town.Lesson({town.Stage("TutorialConditionWaitRoomLoad", "wait", R"("_room": "rooms#attic")"),
                 town.Stage("TutorialStageSetModeRoomBubble", "hide"), town.Waiting("end")})
        .Begin();
    town.Load("kitchen");
    town.Step(10);
    EXPECT_TRUE(InteriorViewController::BubbleShow());
    town.Load("attic");
    town.Step(10);
    EXPECT_FALSE(InteriorViewController::BubbleShow());
}

TEST(RoomRewardDrop, PresentsRewardsWithoutAddingThemAgain) {
    TestRooms town;
    SceneObject::Create("rewards").Add<RoomRewardDrop>();
    town.Kitchen().Data()->rewards[1].items.clear();
    for (const char* stage : {"junk", "floor", "sofa"}) town.Pick(stage);
    town.Step(80);
    EXPECT_TRUE(town.Kitchen().GiveReward(nullptr, {}));
    EXPECT_TRUE(town.Kitchen().GiveReward(nullptr, {}));
    town.Step(80);
    EXPECT_EQ(town.Coins(), 10);
}

}  // namespace
}  // namespace Tolvar::SDK
