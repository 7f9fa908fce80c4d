/*
 * Checks the short message that appears over the game, shrinks and vanishes by itself. The fixture
 * builds a toast with a label and two tweens under the test canvas and begins the game only after
 * the fields are read. Tests show texts through the static calls, move time on with Step() and
 * read what is visible with Seen(). They also cover what ends a message early, a variant with
 * items, and placing it over an element.
 */
#include "gui/toasts/SoaringText.h"

#include "core/runtime/Messages.h"
#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/Camera.h"
#include "engine/input/InputSource.h"
#include "gui/controls/ButtonKinds.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/toasts/SoaringTextItems.h"
#include "gui/windows/TestWindows.h"

namespace Tolvar::SDK {
namespace {

class SoaringTextTest : public testing::Test {
protected:
    SoaringTextTest() {
        SceneObject& words = SceneObject::Create("words", &object);
        words.Add<Rect>().SetSize({10, 40});
        label = &words.Add<Label>();
        words.SetActive(false);
        FieldContext context;
        auto& colors = words.Add<ColorTween>();
        auto& scales = words.Add<ScaleTween>();
        // From full size to half size, so a scale below 1 shows that the text is already leaving.
        scales.SetStages({{1, 1, 1}, {0.5f, 0.5f, 1}});
        // Kept as a member because the toast with items is later given the same parts.
        parts = {
            {"text", label}, {"colorTweener", Ref(&colors)}, {"scaleTweener", Ref(&scales)}, {"defaultWidth", 600}};
        ReadFields(toast, parts, context);
        game.Begin();
    }
    /// What can be read now.
    std::string Seen() const { return toast.IsActive() ? label->Text() : ""; }

    TestWindows game;
    SceneObject& object = SceneObject::Create("toast", &game.canvas);
    // Order matters here: the object needs the canvas of the game, and the toast needs the object.
    SoaringText& toast = object.Add<SoaringText>();
    Ref<Label> label;
    ValueMap parts;
};

TEST_F(SoaringTextTest, ShowsTheLastTextForItsTime) {
    SoaringText::Show("one", 2);
    game.Step(1, 1);
    // The new text starts its own two seconds. After five quarter steps 2.25 s have passed since
    // "one" was shown, more than its time, yet "two" still has its full size.
    Messages::Show("two", 2);
    EXPECT_EQ(Seen(), "two");
    game.Step(5, 0.25);
    EXPECT_EQ(label->GetObject().LocalScale().x, 1);
    game.Step(3, 0.25);
    EXPECT_LT(label->GetObject().LocalScale().x, 1);
    EXPECT_EQ(Seen(), "two");
    // Now 11 * 0.25 = 2.75 s have passed since "two" appeared, enough for it to shrink and go.
    game.Step(3, 0.25);
    EXPECT_EQ(Seen(), "");
    // Changing the text of a toast that is gone must not bring it back.
    toast.UpdateText("three");
    EXPECT_EQ(Seen(), "");
}

TEST_F(SoaringTextTest, CanShowWhatIsMissing) {
    // With only the plain toast on the scene, the items are dropped and the text is still shown.
    SoaringTextItems::Show({MakeShared<Item>(0, 5)}, "not yet", 1);
    EXPECT_EQ(Seen(), "not yet") << "this toast is a plain one";

    // Added to the same object as the plain toast, so the activity that Seen() reads holds for
    // both.
    auto& withItems = object.Add<SoaringTextItems>();
    auto& list = SceneObject::Create("items", &object).Add<GUIList>();
    SceneObject& card = SceneObject::Create("card", &object);
    card.SetActive(false);
    ValueMap fields = parts;
    fields.Set("items", Ref(&list));
    fields.Set("Animator", Ref(&object.Add<StateAnimator>()));
    FieldContext context;
    auto& icon = card.Add<IconPrefab>();
    ReadFields(icon, {{"Image", Ref(&card.Add<Image>())}}, context);
    ReadFields(list, {{"prefab", Ref(&icon)}}, context);
    ReadFields(withItems, fields, context);
    SoaringTextItems::Show({MakeShared<Item>(0, 5), MakeShared<Item>(1, 2)}, "missing", 1);
    EXPECT_EQ(Seen(), "missing");
    EXPECT_EQ(list.Count(), 2);
    // Hide() only starts the way out, and the cards stay in the list so that they do not vanish
    // before the panel. Deactivate() ends it and empties the list.
    SoaringText::Hide();
    EXPECT_EQ(list.Count(), 2) << "the panel is still on its way out";
    withItems.Deactivate();
    EXPECT_EQ(Seen() + std::to_string(list.Count()), "0");
}

TEST_F(SoaringTextTest, MakesWayForWindows) {
    auto& window = SceneObject::Create("window", &game.canvas).Add<WindowBase>();
    int hidden = 0;
    toast.hideMessage.Add(&window, [&] { ++hidden; });
    SoaringText::Show("post", 2);
    // Opening a window ends the toast without any step in between, and its hide message is raised
    // once.
    window.Open();
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(hidden, 1);
}

TEST_F(SoaringTextTest, LeavesEarlyForATapOnTheMapButNotOnAButton) {
    game.canvas.Find<Canvas>()->SetCamera(&SceneObject::Create("eye", &game.root).Add<Camera>());
    SceneObject& button = SceneObject::Create("button", &game.canvas);
    // An Image without a Button is enough to catch the tap in the middle of the screen.
    button.Add<Image>();
    InputSource hand;
    const auto tap = [&](Vec2 place) {
        SoaringText::Show("saved", 8);
        hand.Press(0, place);
        // A frame between press and release lets both be noticed.
        game.Step();
        hand.Release(0);
        // Two seconds pass of the eight the text was given, so a text that is gone by now has left
        // because of the tap.
        game.Step(2 * 64);
        return Seen();
    };
    EXPECT_EQ(tap({640, 360}), "saved");
    EXPECT_EQ(tap({100, 100}), "");
}

TEST_F(SoaringTextTest, StandsOverTheMiddleOfAnElement) {
    SceneObject& button = SceneObject::Create("button", &object);
    Rect& place = button.Add<Rect>();
    place.SetPivot({0, 0});
    place.SetSize({100, 50});
    place.SetAnchoredPosition({200, -30});
    SoaringText::ShowAnchored("here", 1, &place);
    // With its pivot in the corner the element spans 200 to 300 across, so its middle is 250. Its
    // top is -30 + 50 = 20, and half of the 40 high label on top of that gives 40.
    EXPECT_EQ(label->GetObject().LocalPosition(), (Vec3{250, 40, 0}));
    EXPECT_EQ(label->Find<Rect>()->Size().x, 300);
}

TEST_F(SoaringTextTest, ALockedButtonNamesTheLevelItNeeds) {
    SceneObject& locked = SceneObject::Create("locked", &game.canvas);
    // Kept inactive until the fields are read, so the component already knows its level and
    // message when it becomes active.
    locked.SetActive(false);
    auto& button = locked.Add<Button>();
    FieldContext context;
    ReadFields(locked.Add<NeedLevelNotificator>(), *Json::Read(R"({"level": 12, "message": "locked"})").Map(), context);
    locked.SetActive(true);
    EXPECT_EQ(Seen(), "");
    button.OnClick.Raise();
    EXPECT_EQ(Seen(), Language::Get("locked", {"12"}));
}

}  // namespace
}  // namespace Tolvar::SDK
