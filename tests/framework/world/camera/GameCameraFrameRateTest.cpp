/*
 * Plays through the time after a touch and reads the target frame rate. A press lifts it to the
 * highest value, and it then sinks by way of the middle one to the lowest. Without focus it stays
 * lower still, and a rate chosen by the player holds until it is set to 0.
 */
#include "engine/frame/Application.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

using CameraFrameRateTest = CameraTest;

TEST_F(CameraFrameRateTest, FallsWhileNobodyTouchesTheScreen) {
    Load(R"(, "FPS_Max": 60, "FPS_Mid": 40, "FPS_Min": 20)");
    const auto rateAfter = [this](double seconds) {
        content.engine.Step(static_cast<int>(seconds * 10), 0.1);
        return Time::TargetFrameRate();
    };
    EXPECT_EQ(rateAfter(20), 20) << "from the start on";
    Press(Middle), Release();
    EXPECT_EQ(rateAfter(1.5), 60);
    EXPECT_EQ(rateAfter(1), 40);
    EXPECT_EQ(rateAfter(9), 40);
    // 15 s after the release the rate is half way from 40 to 20: it slides down and doesn't drop.
    EXPECT_NEAR(rateAfter(3.5), 30, 3);
    EXPECT_EQ(rateAfter(3), 20);
    Press(Middle);
    EXPECT_EQ(Time::TargetFrameRate(), 60);
    Release();
    Application::TellFocus(false);
    EXPECT_LT(rateAfter(3), 20) << "another window has the focus";
    GameCamera::Block(&Eye().GetObject(), Restrictions::UI);
    EXPECT_LT(rateAfter(3), 20) << "a lesson begins";
    GameCamera::Unblock(&Eye().GetObject());
    EXPECT_LT(rateAfter(3), 20) << "and ends";
    Application::TellFocus(true);
    EXPECT_EQ(rateAfter(1), 60);

    Eye().SetTargetFPS(30);
    EXPECT_EQ(rateAfter(20), 30) << "the player's own choice";
    Eye().SetTargetFPS(0);
    EXPECT_EQ(Time::TargetFrameRate(), 60);
}

}  // namespace
}  // namespace Tolvar::SDK
