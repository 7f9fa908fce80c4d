/*
 * Tests buttons, edge scaling and a fading panel with simulated input and engine steps. The
 * fixture presses and releases one pointer at a fixed point, and the tests compare what the
 * widgets raise and how they look straight after an event with how they look some steps later.
 * Several tests also deactivate a widget in the middle of an action, which must end that action
 * cleanly and exactly once.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/input/InputSource.h"
#include "gui/controls/EnhancedButton.h"
#include "gui/controls/EnhancedButtonSettings.h"
#include "gui/controls/HoldableButton.h"
#include "gui/controls/ScrollbarEdgeScaling.h"
#include "gui/controls/ShowHidePanel.h"
#include "gui/lists/TestLists.h"
#include "presentation/tweeners/FloatLinearTweener.h"

namespace Tolvar::SDK {
namespace {

class ControlsTest : public GUITest {
protected:
    // Input takes effect during a step, so both helpers run one before the test looks at the
    // widget.
    void Press() {
        hand.Press(0, {640, 360});
        engine.Step();
    }
    void Release() {
        hand.Release(0);
        engine.Step();
    }

    InputSource hand;
};

TEST_F(ControlsTest, AButtonAnswersAtOnce) {
    Owned<Material> shining = MakeOwned<Material>();
    // The middle entry of the family is the one a pressed button shows.
    const Value family = ListOf({nullptr, Ref<Material>(shining), nullptr});
    Fill(SceneObject::Create("materials").Add<Materials>(), {{"swaps", ListOf({family})}}).OnCreate();

    auto& image = Add<Image>("button", root);
    SceneObject& object = image.GetObject();
    image.SetColor({1, 0.5f, 1});
    object.SetLocalScale({2, 2, 1});
    // The object stays inactive while it is put together, so that the button wakes up with its
    // tweeners already filled in.
    object.SetActive(false);
    auto& scale = object.Add<ScaleTween>();
    auto& color = object.Add<ColorTween>();
    scale.SetEnabled(false);
    color.SetEnabled(false);
    auto& button = Fill(object.Add<EnhancedButton>(),
                        {{"scaleTweener", ListOf({Ref(&scale)})}, {"colorTweener", ListOf({Ref(&color)})}});
    object.SetActive(true);
    std::string heard;
    button.OnTap.Add(&root, [&](bool isPressed) { heard += isPressed ? "down " : "up "; });
    engine.Step();

    Press();
    EXPECT_EQ(sounds, "tap ");
    EXPECT_EQ(image.GetMaterial(), shining);
    engine.Step(10);
    // Pressing shrinks the scale to nine tenths, from 2 to 1.8, and multiplies each colour channel
    // by 0.37, so 0.5 becomes 0.185.
    EXPECT_FLOAT_EQ(object.LocalScale().x, 1.8f);
    EXPECT_EQ(image.GetColor(), (Color{0.37f, 0.185f, 0.37f}));
    Release();
    EXPECT_EQ(image.GetMaterial(), Graphic::DefaultMaterial());
    // The colour is back within the step of the release, while the scale gets ten more steps to
    // return.
    EXPECT_EQ(image.GetColor(), (Color{1, 0.5f, 1}));
    engine.Step(10);
    EXPECT_EQ(object.LocalScale().x, 2);

    Press();
    // Deactivation during a press must report "up" and restore scale and colour at once, since no
    // step follows.
    object.SetActive(false);
    EXPECT_EQ(heard, "down up down up ");
    EXPECT_EQ(object.LocalScale().x, 2);
    EXPECT_EQ(image.GetColor(), (Color{1, 0.5f, 1}));
}

TEST_F(ControlsTest, AHeldButtonIsLetGoOnce) {
    auto& button = Add<Image>("button", root).GetObject().Add<HoldableButton>();
    std::string heard;
    button.onPress.Add(&root, [&] { heard += "press "; });
    button.onRelease.Add(&root, [&] { heard += "release "; });
    engine.Step();
    Press();
    Release();
    Press();
    button.GetObject().SetActive(false);
    // The button was already let go when it was deactivated, so this release must not be reported
    // again.
    Release();
    EXPECT_EQ(heard, "press release press release ");
}

TEST_F(ControlsTest, AnObjectShrinksAtTheEdge) {
    auto& scroll = Add<Image>("view", root, {}, {200, 100}).GetObject().Add<ScrollView>();
    Rect& content = Add("content", scroll.GetObject(), {}, {1000, 100});
    Fill(scroll, {{"content", Ref(&content)}});
    auto& scaling = Add<ScrollbarEdgeScaling>("item", content.GetObject(), {}, {10, 10});
    struct Case {
        float x, scale;
    };
    // The view reaches 100 units to each side. The scale is the distance from the item to the edge
    // divided by 10, kept between 0 and 1: at 96 it is 4 / 10 = 0.4.
    for (const Case& c : {Case{0, 1}, Case{90, 1}, Case{96, 0.4f}, Case{-96, 0.4f}, Case{100, 0}, Case{150, 0}}) {
        content.SetAnchoredPosition({c.x, 0});
        engine.Step();
        EXPECT_NEAR(scaling.GetObject().LocalScale().x, c.scale, 0.001f) << c.x;
    }
    // The content still stands at 150, so this brings the item back to the middle of the view.
    scaling.Find<Rect>()->SetAnchoredPosition({-150, 0});
    engine.Step();
    EXPECT_EQ(scaling.GetObject().LocalScale().x, 1) << "its row has moved it";
}

TEST_F(ControlsTest, APanelFadesOutAndTellsOnce) {
    auto& image = Add<Image>("dark", root);
    image.SetColor({0, 0, 0, 0.5f});
    image.SetEnabled(false);
    auto& panel = image.GetObject().Add<ShowHidePanel>();
    int hidden = 0;
    panel.OnHidden.Add(&root, [&] { ++hidden; });
    EXPECT_TRUE(panel.IsHidden());
    panel.DoShow(1);
    engine.Step(40);
    EXPECT_FALSE(panel.IsHidden());
    // Showing fades to the image's own alpha of 0.5, not to full opacity.
    EXPECT_EQ(image.GetColor().a, 0.5f);
    panel.DoHide(1);
    engine.Step(10);
    // Showing again interrupts the fade, so the unfinished hide must not raise OnHidden.
    panel.DoShow(1);
    engine.Step(40);
    EXPECT_EQ(hidden, 0);
    // Repeated calls join the running fade and raise the event once.
    for (int i = 0; i < 3; ++i) panel.DoHide(2);
    engine.Step(40);
    EXPECT_EQ(hidden, 1);
    EXPECT_TRUE(panel.IsHidden());
}

}  // namespace
}  // namespace Tolvar::SDK
