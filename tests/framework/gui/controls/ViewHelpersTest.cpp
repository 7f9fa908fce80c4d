/*
 * Checks small view components, among them buttons, toggles, cursors and tweens, by building one
 * object from JSON and watching how it reacts. A test builds its widget, drives it with a
 * simulated pointer, with frames or by hiding and showing it, and then reads back a mode, an
 * animator flag, a scale or a mesh. Inside the JSON, a value such as #mark points at the component
 * whose key is mark. Components that react to being shown are tested through Reopen, and those
 * that react to clicks through Press and Release.
 */
#include "gui/controls/ViewHelpers.h"

#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tween.h"
#include "engine/canvas/Image.h"
#include "engine/input/Input.h"
#include "gui/controls/ButtonKinds.h"
#include "gui/lists/LayoutGroups.h"
#include "gui/TestWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class ViewHelpers : public WidgetTest {
protected:
    // The asset must exist before a test builds a StateAnimator whose machine is flags, so it is
    // written here. Its two parameters are the flags that the toggle and confirm button tests rely
    // on.
    ViewHelpers() {
        Write("flags.json", R"({"type": "StateMachine", "parameters": [{"name": "isOn"}, {"name": "isWait"}],
                                "layers": [{"states": [{"name": "idle"}]}]})");
    }

    // Runs the hide and show reactions back to back with no frame in between, so whatever a test
    // reads next was done by the switch itself.
    static void Reopen(Component& view) {
        view.GetObject().SetActive(false);
        view.GetObject().SetActive(true);
    }
    // Ten frames pass first so that a freshly built widget has settled before the pointer meets
    // it, and one more lets the press be handled. The default point is where a centred widget
    // lies.
    void Press(Vec2 point = {640, 360}) {
        Step(10);
        hand.Press(0, point);
        Step();
    }
    void Release() {
        hand.Release(0);
        Step();
    }

    InputSource hand;
};

TEST_F(ViewHelpers, ACheckBoxReportsClicksOnly) {
    auto& box = Build<CheckBoxButton>(R"({"components": [{"type": "Rect"}, {"type": "Image"},
        {"type": "CheckBoxButton", "checkImage": "#mark"}],
        "children": [{"components": [{"type": "Rect"}, {"type": "Image", "key": "mark"}]}]})");
    std::vector<bool> heard;
    box.OnChange.Add(&box, [&](bool isChecked) { heard.push_back(isChecked); });
    // Setting the state from code must stay silent: a report from here would put an extra entry
    // before the two clicks.
    box.SetActive(false);
    for (int click = 0; click < 2; ++click) {
        Press();
        Release();
    }
    EXPECT_THAT(heard, testing::ElementsAre(true, false));
}

TEST_F(ViewHelpers, ALongPressIsReportedBeforeTheRelease) {
    auto& button =
        Build<LongPressButton>(R"({"components": [{"type": "Rect"}, {"type": "Image"}, {"type": "LongPressButton"}]})");
    std::vector<bool> heard;
    // The listener notes the button's state at the moment of the report. The list is compared
    // before Release, so a report that waited for the release would fail.
    button.OnPressed.Add(&button, [&] { heard.push_back(button.IsPressed()); });
    Press();
    EXPECT_THAT(heard, testing::ElementsAre(true));
    Release();
    EXPECT_FALSE(button.IsPressed());
}

TEST_F(ViewHelpers, AConfirmButtonActsOnTheFirstClickEvenIfThatDestroysIt) {
    // A Ref is kept, not a reference, because the last check asks whether the button still exists
    // after its own click has destroyed it.
    const Ref<ConfirmButton> button = &Build<ConfirmButton>(R"({"components": [{"type": "Rect"}, {"type": "Image"},
        {"type": "ConfirmButton"}, {"type": "StateAnimator", "machine": "flags"},
        {"type": "ModeSwitcher", "ModeObjects": [{}, {}]}]})");
    button->SetMode(ConfirmButton::Modes::Wait);
    // Hiding drops the half-confirmed Wait state, so the button comes back in mode 0.
    Reopen(*button);
    EXPECT_EQ(button->Find<ModeSwitcher>()->Mode(), 0);
    // The screen owns this listener, since the button dies while its click is still being handled.
    // Whatever ConfirmButton does after OnClick must not touch its own members.
    button->OnClick.Add(screen.Get(), [&] { button->GetObject().DestroyNow(); });
    Press();
    Release();
    EXPECT_FALSE(button);
}

TEST_F(ViewHelpers, AToggleKeepsItsAnimatorInStepAfterBeingHidden) {
    auto& toggle = Build<ToggleSlider>(R"({"components": [
        {"type": "ToggleSlider", "animator": "#knob", "ModeObjects": [{}, {}]}],
        "children": [{"name": "knob", "components": [{"type": "StateAnimator", "key": "knob", "machine": "flags"}]}]})");
    const StateAnimator& knob = Part<StateAnimator>("knob");
    toggle.SetMode(1);
    EXPECT_TRUE(knob.GetBool("isOn"));
    // The knob is a child, so its animator is switched off and on together with the toggle. The
    // flag must hold again at once, without another SetMode.
    Reopen(toggle);
    EXPECT_TRUE(knob.GetBool("isOn"));
    toggle.SetMode(0);
    EXPECT_FALSE(knob.GetBool("isOn"));
}

TEST_F(ViewHelpers, AViewThatComesBackStartsOver) {
    Write("slide.json", R"({"type": "AnimationClip", "tracks": [{"field": "scale.y", "curve": [[0, 0], [1, 1]]}]})");
    auto& modes = Build<ModeSwitcher>(R"({"components": [
        {"type": "AnimateWhenShow"}, {"type": "ModeSwitcherReseter", "stateIndex": 2},
        {"type": "ClipPlayer", "clips": {"slide": "slide"}, "clip": "slide", "playOnEnable": false},
        {"type": "ModeSwitcher", "ModeObjects": [{}, {}, {}]}]})");
    EXPECT_NE(modes.Mode(), 2) << "the first showing keeps the mode";
    modes.SetMode(1);
    // Lets the one-second clip of the first showing run out. Only a restart can then give the
    // half-grown scale expected 32 frames after the reopening.
    Step(100);
    Reopen(modes);
    EXPECT_EQ(modes.Mode(), 2);
    Step(32);
    EXPECT_NEAR(modes.GetObject().LocalScale().y, 0.5, 0.05);
}

TEST_F(ViewHelpers, ACursorFollowsThePointerAndShowsThePress) {
    auto& modes = Build<ModeSwitcher>(R"({"components": [{"type": "Rect"}, {"type": "CustomCursor", "Modes": "#modes"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}]}]})");
    // The point is 100 to the right of the default (640, 360) and 50 below it in y, which gives
    // the local position (100, -50).
    Press({740, 310});
    EXPECT_EQ(modes.Mode(), 1);
    EXPECT_NEAR(modes.GetObject().LocalPosition().x, 100, 0.1);
    EXPECT_NEAR(modes.GetObject().LocalPosition().y, -50, 0.1);
    Release();
    EXPECT_EQ(modes.Mode(), 0);
}

TEST_F(ViewHelpers, ARibbonBendsDownAtBothEnds) {
    auto& image = Build<Image>(
        R"({"components": [{"type": "Rect", "size": [200, 20]}, {"type": "Image"}, {"type": "Rounded"}]})");
    Step(10);
    const std::vector<Gpu::Vertex>& corners = image.Mesh().vertices;
    ASSERT_EQ(corners.size(), 4u);
    EXPECT_NEAR(corners[0].position.x, -corners[1].position.x, 0.01);
    EXPECT_NEAR(corners[0].position.y, corners[1].position.y, 0.01);
    // A flat image 20 high and centred on its pivot would end at -10, so a corner below -20 shows
    // that the end is bent.
    EXPECT_LT(corners[2].position.y, -20);
}

TEST_F(ViewHelpers, ATiledElementCoversTheRestOfItsParentWithWholeTiles) {
    auto& tiles = Build<TiledLayoutElement>(R"({"components": [{"type": "Rect", "key": "row", "size": [200, 50]}],
        "children": [{"components": [{"type": "Rect"}, {"type": "TiledLayoutElement", "parent": "#row",
                                      "flexible": [1, 0], "tileSize": 40, "totalSiblingSize": 30}]}]})");
    // The siblings take 30 of the 200, and the remaining 170 needs five tiles of 40 to be covered,
    // hence 200. With a parent of 110 the rest is 80, exactly two tiles.
    EXPECT_EQ(tiles.Wish(Axis::Horizontal).minimum, 200);
    tiles.GetObject().Parent()->Find<Rect>()->SetSize({0, 50});
    EXPECT_EQ(tiles.Wish(Axis::Horizontal).minimum, 200) << "a collapsed parent keeps the last width";
    tiles.GetObject().Parent()->Find<Rect>()->SetSize({110, 50});
    EXPECT_EQ(tiles.Wish(Axis::Horizontal).minimum, 80);
}

TEST_F(ViewHelpers, OnlyThePlatformsOwnObjectStays) {
    for (const auto& [platform, isShown] : {std::pair{"ANDROID", true}, std::pair{"AMAZON", false}}) {
        // The doubled braces are how fmt writes the braces of the JSON itself; the single pair
        // takes the platform.
        const SceneObject& badge =
            Build(fmt::format(R"({{"components": [{{"type": "ShowOnPlatform", "platformType": "{}"}}]}})", platform));
        EXPECT_EQ(badge.IsActive(), isShown) << platform;
    }
}

TEST_F(ViewHelpers, ATweenRestartsEachTimeItsObjectIsShown) {
    auto& tween = Build<Tween>(R"({"components": [{"type": "PlayTweenOnEnable"},
        {"type": "ScaleTween", "stages": [[0, 0, 0], [1, 1, 1]], "duration": 1}]})");
    // The tween has to be finished at scale 1 first. If showing the object did not restart it, the
    // scale would still be 1 eight frames after Reopen.
    Step(100);
    EXPECT_EQ(tween.GetObject().LocalScale().x, 1);
    Reopen(tween);
    Step(8);
    EXPECT_LT(tween.GetObject().LocalScale().x, 0.5f);
}

}  // namespace
}  // namespace Tolvar::SDK
