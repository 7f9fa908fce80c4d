/*
 * Feeds raw pointer, wheel and back key events into an InputSource and checks what code sees that
 * reads Input once per frame. Events wait until the engine steps, and those that would hide each
 * other within one frame are spread over several. Most tests therefore queue a burst of events and
 * then compare frame after frame. The last one covers the screen's size and safe area.
 */
#include "engine/input/Input.h"

#include "engine/input/Screen.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

class InputTest : public testing::Test {
protected:
    /// The frame as a component sees it that looks at the pointer: "down 10,20 held".
    std::string Look() {
        // Steps before reading, so each call stands for one new frame and uses up queued events.
        engine.Step();
        std::string seen = fmt::format("{:.0f},{:.0f}", Input::Position().x, Input::Position().y);
        if (Input::WentDown()) seen += " down";
        if (Input::IsHeld()) seen += " held";
        if (Input::WentUp()) seen += " up";
        for (const Input::Touch& touch : Input::Touches()) seen += fmt::format(" {}", touch.finger);
        return seen;
    }

    TestEngine engine;
    InputSource hand;
};

TEST_F(InputTest, TheFirstFingerIsThePointer) {
    hand.Move(0, {5, 5});
    EXPECT_EQ(Look(), "5,5");
    hand.Press(7, {10, 20});
    EXPECT_EQ(Look(), "10,20 down held 7");
    // The second finger is listed but doesn't move the pointer, which stays with finger 7.
    hand.Press(3, {30, 40});
    hand.Move(7, {11, 20});
    EXPECT_EQ(Look(), "11,20 held 7 3");
    hand.Release(7);
    // Finger 3 takes over the position without a new "down" or "up", because the pointer was held
    // throughout.
    EXPECT_EQ(Look(), "30,40 held 3");
    hand.Release(7);  // releasing a finger twice has no effect
    hand.Release(3);
    EXPECT_EQ(Look(), "30,40 up");
    EXPECT_EQ(Look(), "30,40");
}

// Code that reads the input once per frame must see each press and each release.
TEST_F(InputTest, NoTapIsTooShortForAFrame) {
    for (const float x : {1.0f, 2.0f}) {
        // Four events queued before a single step need four frames: down and up at 1, then down
        // and up at 2.
        hand.Press(0, {x, 0});
        hand.Release(0);
    }
    EXPECT_EQ(Look(), "1,0 down held 0");
    EXPECT_EQ(Look(), "1,0 up");
    EXPECT_EQ(Look(), "2,0 down held 0");
    EXPECT_EQ(Look(), "2,0 up");

    // The same holds for different fingers: the press of 8 waits until the release of 7 has been
    // seen.
    for (const int finger : {7, 8}) {
        hand.Press(finger, {3, 0});
        hand.Release(finger);
    }
    EXPECT_EQ(Look(), "3,0 down held 7");
    EXPECT_EQ(Look(), "3,0 up");
    EXPECT_EQ(Look(), "3,0 down held 8");
    EXPECT_EQ(Look(), "3,0 up");

    hand.PressBack();
    hand.ReleaseBack();
    engine.Step();
    EXPECT_TRUE(Input::WentBackDown());
    engine.Step();
    EXPECT_FALSE(Input::IsBackHeld());
}

TEST_F(InputTest, NoDragIsTooShortForAFrame) {
    hand.Press(0, {10, 20});
    EXPECT_EQ(Look(), "10,20 down held 0");
    hand.Move(0, {30, 20});
    hand.Release(0);
    // A hover after the release must not shift it: the "up" is still reported at 30,20, and 90
    // shows a frame later.
    hand.Move(0, {90, 20});
    EXPECT_EQ(Look(), "30,20 held 0");
    EXPECT_EQ(Look(), "30,20 up") << "the mouse goes on only afterwards";
    EXPECT_EQ(Look(), "90,20");
}

TEST_F(InputTest, TheWheelCountsForOneFrame) {
    hand.Wheel(1);
    // Turns within one frame add up, here 1 + 0.5, and the next frame starts from zero again.
    hand.Wheel(0.5f);
    engine.Step();
    EXPECT_EQ(Input::Wheel(), 1.5f);
    engine.Step();
    EXPECT_EQ(Input::Wheel(), 0);
}

TEST_F(InputTest, TellsWhenTheScreenHasAnotherSize) {
    int told = 0;
    Screen::OnResized.Add(&SceneObject::Create("ear"), [&] { ++told; });
    engine.Step();
    EXPECT_EQ(told, 0);
    Screen::Resize({1080, 2400});
    hand.Move(0, {1000, 2000});
    // Two frames, to show that one change is told once and not repeated.
    engine.Step(2);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(Input::IsOnScreen());
    EXPECT_EQ(Screen::SafeArea(), (Rectangle{{0, 0}, {1080, 2400}}));
    Screen::SetSafeArea(Rectangle{{0, 80}, {1080, 2200}});
    // The second pair is a size and not a corner, so the top is 80 + 2200.
    EXPECT_EQ(Screen::SafeArea().Top(), 2280);
}

}  // namespace
}  // namespace Engine
