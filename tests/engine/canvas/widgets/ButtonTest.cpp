/*
 * Presses a button and a toggle with a simulated finger and checks what listeners hear and how the
 * picture looks. Each test puts its widget in the middle of the canvas, where `Tap` presses.
 * Between a press and the check the engine has to step, so that the frames in which the widget
 * reacts can run.
 */
#include "engine/canvas/widgets/Button.h"

#include "engine/canvas/TestCanvas.h"
#include "engine/canvas/widgets/Toggle.h"
#include "engine/input/InputSource.h"

namespace Engine {
namespace {

class ButtonTest : public CanvasTest {
protected:
    // The default place of `Add` is the middle of the 1280 × 720 canvas, so this point lies on the
    // widget.
    void Tap() {
        hand.Press(0, {640, 360});
        hand.Release(0);
        engine.Step(2);
    }

    InputSource hand;
};

TEST_F(ButtonTest, ListenersMayReplaceEachOther) {
    Image& image = Add<Image>("button", root);
    auto& button = image.GetObject().Add<Button>();
    std::string heard;
    // The listener clears the list that is calling it, so the first tap says "buy", the second
    // "sell", and the third, on an unusable button, nothing.
    button.OnClick.Add(&root, [&] {
        heard += "buy ";
        button.OnClick.Clear();
        button.OnClick.Add(&root, [&] { heard += "sell "; });
    });
    Tap();
    Tap();
    button.SetUsable(false);
    Tap();
    EXPECT_EQ(heard, "buy sell ");
}

TEST_F(ButtonTest, GivesWayAndComesBackToItsOwnLook) {
    Image& image = Add<Image>("button", root);
    SceneObject& object = image.GetObject();
    auto& button = object.Add<Button>();
    image.SetColor({0.5f, 1, 1, 1});
    object.SetLocalScale({2, 2, 1});
    hand.Press(0, {640, 360});
    engine.Step(10);
    EXPECT_EQ(object.LocalScale(), (Vec3{1.8f, 1.8f, 1}));
    EXPECT_TRUE(button.IsPressed());
    // The new scale has to survive the release: the 2 from before the press must not come back.
    object.SetLocalScale({1, 1, 1});  // a window that grows in, say
    hand.Release(0);
    engine.Step(20);
    EXPECT_EQ(object.LocalScale(), (Vec3{1, 1, 1}));

    button.SetUsable(false);
    EXPECT_EQ(image.GetColor(), (Color{0.5f, 1, 1, 0.5f}));
    button.SetUsable(true);
    EXPECT_EQ(image.GetColor(), (Color{0.5f, 1, 1, 1}));
    button.SetUsable(false);
    // A colour set while the button is unusable wins over the remembered one.
    image.SetColor(Black);
    button.SetUsable(true);
    EXPECT_EQ(image.GetColor(), Black);

    hand.Press(0, {640, 360});
    engine.Step(5);
    // No step follows, so the look must be restored at once.
    object.SetActive(false);
    EXPECT_EQ(object.LocalScale(), (Vec3{1, 1, 1}));
    EXPECT_FALSE(button.IsPressed());
}

// The edge of a button moves away under the finger that presses it.
TEST_F(ButtonTest, ATapOnTheEdgeCounts) {
    Add<Image>("window", root, {}, {400, 400});
    auto& button = Add<Image>("button", root).GetObject().Add<Button>();
    int clicks = 0;
    button.OnClick.Add(&root, [&] { ++clicks; });
    // The right edge is at 690. At 0.9 of its size the button ends at 685, and the finger at 689
    // is over the window.
    hand.Press(0, {640 + 49, 360});
    engine.Step(10);
    hand.Release(0);
    engine.Step();
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, AToggleGoesOnAndOff) {
    auto& toggle = Add<Image>("toggle", root).GetObject().Add<Toggle>();
    std::string heard;
    toggle.OnChanged.Add(&root, [&](bool isOn) { heard += isOn ? "on " : "off "; });
    Tap();
    Tap();
    toggle.SetOn(true);
    toggle.SetOn(true);
    EXPECT_EQ(heard, "on off on ");
}

}  // namespace
}  // namespace Engine
