/*
 * Checks that the guard lifts input restrictions once nothing has been left to tap or drag for
 * long enough, and logs it. The test blocks everything but one button, then hides the button or
 * makes it a scrollable list while time passes.
 */
#include "engine/canvas/widgets/ScrollView.h"
#include "progression/stages/LockoutGuard.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

using LockoutGuardTest = CameraTest;

TEST_F(LockoutGuardTest, EndsRestrictionsThatLeaveNothingToTapOrDrag) {
    LockoutGuard::Reset();
    LockoutGuard::SubscribeEvents();
    Load();
    GameCamera::Block(&Eye(), Restrictions::Everything);
    GameCamera::Allow(&Eye(), Restrictions::None, {Ref<SceneObject>(&Button())});
    const auto isLockedAfter = [this](int seconds) {
        content.engine.Step(seconds * 64);
        Press(Middle), Release();
        return GameCamera::IsRestricted(Restrictions::UI);
    };
    Button().SetActive(false);
    EXPECT_TRUE(isLockedAfter(5)) << "the player may be watching a cutscene";
    Button().SetActive(true);
    Button().Add<ScrollView>();
    EXPECT_TRUE(isLockedAfter(16)) << "the list can be dragged";
    EXPECT_EQ(TakeLog(), "");
    Button().SetActive(false);
    // The 16 seconds with the list don't count towards the limit. Time starts when the list goes:
    // one second is too short, 15 more are enough.
    EXPECT_TRUE(isLockedAfter(1)) << "the list has just been there";
    EXPECT_EQ(TakeLog(), "");
    EXPECT_FALSE(isLockedAfter(15));
    EXPECT_THAT(TakeLog(), testing::HasSubstr("nothing to tap"));
}

}  // namespace
}  // namespace Tolvar::SDK
