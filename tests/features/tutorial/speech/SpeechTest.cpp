/*
 * Checks how lessons speak to the player: in a speech window, in a bubble over an entity and in a
 * window whose parts are chosen by key. The fixture spawns one screen with all three, initially
 * inactive, and the tests drive it through lesson stages or by calling the windows directly. Lines
 * end by a button, a tap, a scroll, a timer or the end of the lesson. Opening and closing may take
 * a few steps, so most checks come after the game has run on.
 */
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/particles/Particles.h"
#include "gui/windows/GUIManager.h"
#include "tutorial/lessons/AnimationHelpers.h"
#include "tutorial/speech/BubbleDialog.h"
#include "tutorial/speech/UITutorialController.h"
#include "tutorial/speech/UITutorialInterface.h"
#include "tutorial/speech/UITutorialParts.h"
#include "tutorial/TestLessons.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {
namespace {

class LessonSpeech : public testing::Test, public TestLessons {
protected:
    LessonSpeech() {
        // Components find each other by key: "#eye" is the camera of the canvas, and "#bubble" is
        // the inactive object that the speech window uses as the pattern for bubbles. A key
        // changed in one place breaks its link.
        screen = &Spawn(R"({"components": [{"type": "Rect"}, {"type": "Canvas", "camera": "#eye"},
            {"type": "GUIManager", "canvasCamera": "#eye"}, {"type": "Bubbles"}], "children": [
            {"components": [{"type": "Camera", "key": "eye"}]},
            {"active": false, "components": [{"type": "Rect"}, {"type": "BubbleDialog", "key": "bubble"}]},
            {"name": "speech", "active": false, "components": [{"type": "Rect", "key": "panel"},
                {"type": "UITutorialInterface", "settings": 263, "text": "#line", "nextButton": "#next", "tail": "#tail",
                 "mainPanel": "#panel", "dialogBubblePrefab": "#bubble"}], "children": [
                {"name": "tail", "components": [{"type": "Rect", "key": "tail"}]},
                {"components": [{"type": "Rect"}, {"type": "Label", "key": "line"}]},
                {"components": [{"type": "Rect"}, {"type": "Button", "key": "next"}]}]},
            {"name": "keyed", "active": false, "components": [{"type": "Rect"}, {"type": "UITutorialController"}],
             "children": [{"components": [{"type": "UITutorialSwitcher", "Key": "s"}]},
                          {"components": [{"type": "UITutorialInstantComplete", "Key": "now"}]}]}]})");
        // The switcher sits below an inactive window, so the search has to include inactive
        // objects.
        switcher = screen->FindBelow<UITutorialSwitcher>(Search::All);
        RunFor(1);
    }

    // A line with a position is shown in the speech window, and one without it in a bubble over
    // the first target.
    static std::string Say(const std::string& fields = "") { return Do("TutorialStageDialog", fields); }
    static UITutorialInterface& Window() { return *GUIManager::GetWindow<UITutorialInterface>(); }
    // Gives null if no active bubble hangs below the view of the first bakery. A bubble over the
    // second is not found.
    Ref<BubbleDialog> Spoken() const { return first->ViewGameObject()->FindBelow<BubbleDialog>(Search::Active); }

    Ref<SceneObject> screen;
    Ref<UITutorialSwitcher> switcher;
};

TEST_F(LessonSpeech, KeepsTheWindowOpenBetweenLinesAndClosesItAfterTheLast) {
    const Tutorial& lesson = Play({Say(R"("position": "TopRight")"), Say(R"("position": "Bottom")")});
    // On the right side the whole window is mirrored by a scale of -1.
    EXPECT_EQ(Window().GetObject().LocalScale().x, -1);
    EXPECT_TRUE(Window().GetObject().Child("tail")->IsActive());
    // This line does not set closeOnAnyClick, so the tap must not use up a line. If it did, the
    // two clicks on the button would be one too many.
    GameCamera::OnClick.Raise(false);
    UITutorialInterface::NextButton()->Click();
    Step(5);
    EXPECT_TRUE(UITutorialInterface::IsOpen());
    EXPECT_FALSE(IsThrough(lesson));
    UITutorialInterface::NextButton()->Click();
    EXPECT_TRUE(IsThrough(lesson));
    // The lesson goes on at once, but the window needs some steps to close. That gap lets a
    // following line take it over without closing it.
    Step(3);
    EXPECT_FALSE(UITutorialInterface::IsOpen());
}

TEST_F(LessonSpeech, KeepsTheSpeechThatAReplacedCallbackShows) {
    std::string calls;
    const auto say = [&](const char* name, Action<> then) {
        // The callback runs after this call has returned, so it copies the name and the next
        // action. The string of calls is held by reference and has to outlive it.
        UITutorialInterface::Show({.text = name, .onNext = Action<>(screen.Get(), [&calls, name, then] {
                                                     calls += name;
                                                     if (then) then();
                                                 })});
    };
    say("a", Action<>(screen.Get(), [&] { say("c", {}); }));
    // Showing "b" replaces "a" and so runs the callback of "a", which shows "c". That in turn
    // replaces "b", whose callback runs as well. The calls are therefore "ab", and "c" must stay
    // on the screen.
    say("b", {});
    EXPECT_EQ(calls, "ab");
    EXPECT_EQ(Window().GetObject().FindBelow<Label>()->Text(), "c");
    // The first weak request leaves "c" open, and its callback has not run. Only the second one
    // closes it and adds "c" to the calls.
    UITutorialInterface::Hide(UITutorialInterface::Hiding::Weak);
    Step(4);
    EXPECT_EQ(calls, "ab");
    UITutorialInterface::Hide(UITutorialInterface::Hiding::Weak);
    Step(4);
    EXPECT_EQ(calls, "abc");
}

TEST_F(LessonSpeech, UsesTheWindowWhileAnotherIsOpenAndClosesOnATapIfItDoesNotWait) {
    GUIManager::OpenWindow<UITutorialController>();
    // The lesson goes on without waiting for the player, but its line stays on the screen until
    // the tap below.
    EXPECT_TRUE(IsThrough(Play({Say(R"("doNotWait": true)")})));
    EXPECT_TRUE(UITutorialInterface::IsOpen());
    GameCamera::OnClick.Raise(false);
    Step(3);
    EXPECT_FALSE(UITutorialInterface::IsOpen());
}

TEST_F(LessonSpeech, ATapOnTheMapContinuesItIfItMay) {
    const Tutorial& lesson = Play({Say(R"("position": "TopRight", "closeOnAnyClick": true)")});
    GameCamera::OnClick.Raise(false);
    Step(3);
    EXPECT_TRUE(IsThrough(lesson));
}

TEST_F(LessonSpeech, ClosesTheWindowWhenAnotherTownIsLoaded) {
    // With the button hidden and no closing on a tap, neither of these can close the window before
    // the load does.
    Play({Say(R"("position": "TopRight", "hideNextButton": true)")});
    ASSERT_TRUE(UITutorialInterface::IsOpen());
    Reload();
    Step(3);
    EXPECT_FALSE(UITutorialInterface::IsOpen());
}

TEST_F(LessonSpeech, SpeaksTwoLinesOverOneEntityAndClosesTheBubbleWithTheLesson) {
    Tutorial& lesson = Play({Say(), Say(), Say(R"("hideNextButton": true)")});
    // The first two bubbles have to be closed one by one. The half second gives the next line time
    // to appear before the loop looks for it.
    for (int line = 0; line < 2; ++line) {
        EXPECT_FALSE(IsThrough(lesson));
        ASSERT_TRUE(Spoken());
        Spoken()->Close();
        RunFor(0.5);
    }
    // The third line has no button and does not hold the lesson, so its bubble is still open while
    // the lesson already waits at its end.
    EXPECT_TRUE(IsThrough(lesson));
    Play("TutorialStageDialogClose");  // belongs to another lesson
    RunFor(0.5);
    EXPECT_TRUE(Spoken());
    // Completing the last stage ends the lesson that opened the bubble, and this closes it.
    Named(lesson, "end").Complete();
    RunFor(0.5);
    EXPECT_FALSE(Spoken());
}

TEST_F(LessonSpeech, ShowsKeyedWindowsInARow) {
    const Tutorial& lesson = Play(
        {Do("UITutorialShow", R"("data": [{"type": "UITutorialText+UIData", "Key": "s"}])"), Do("UITutorialShow")});
    EXPECT_TRUE(switcher->GetObject().IsActive());
    // Closing the first window lets the second stage open it again. That stage names no keys, so
    // the switcher is off although the lesson still waits in an open window.
    GUIManager::CloseWindow<UITutorialController>();
    EXPECT_FALSE(switcher->GetObject().IsActive());
    EXPECT_FALSE(IsThrough(lesson));
    Play("UITutorialHide");
    EXPECT_TRUE(IsThrough(lesson));
}

TEST_F(LessonSpeech, ForgetsDestroyedPartsAndCompletesAtOnceOnRequest) {
    // The part is gone before its key is asked for. The stage must report the unknown key and
    // still serve the other part, which completes it at once and leaves the window open.
    switcher->GetObject().DestroyNow();
    EXPECT_TRUE(IsThrough(Play("UITutorialShow", R"("data": [{"type": "UITutorialText+UIData", "Key": "s"},
        {"type": "UITutorialInstantComplete+UIData", "Key": "now"}])")));
    EXPECT_TRUE(GUIManager::IsWindowOpened<UITutorialController>());
    EXPECT_NE(testing::PrintToString(TakeLog()).find("Wrong UITutorialData key"), std::string::npos);
}

TEST_F(LessonSpeech, GoesOnIfAnotherWindowKeepsItsWindowsFromOpening) {
    // No window can open from here on, so a stage that waited for its window to close would wait
    // forever.
    WindowBase::CanOpenGlobal.Add(screen.Get(), [](WindowBase&) { return false; });
    EXPECT_TRUE(IsThrough(Play({Say(R"("position": "Top")"), Do("UITutorialShow")})));
}

TEST_F(LessonSpeech, AScrollOfTheMapContinuesASpeechOnlyIfTheWindowAllowsIt) {
    for (const bool isAllowed : {false, true}) {
        // Doubled braces are format's way to write a single one. A bool is written as true or
        // false, which is valid JSON as it stands.
        Fill(Window(), fmt::format(R"({{"allowClosingOnMapClick": {}}})", isAllowed));
        const Tutorial& lesson = Play({Say(R"("position": "Top")")});
        GameCamera::OnScrollBegin.Raise();
        Step(4);
        EXPECT_EQ(IsThrough(lesson), isAllowed);
    }
}

TEST_F(LessonSpeech, ATimedBubbleStaysForTheTimeOfItsLatestLine) {
    auto& controller = SceneObject::Create("remarks").Add<BubbleDialogShowController>();
    controller.Show(first, 1, "one", {}, "");
    RunFor(0.5);
    controller.Show(first, 2, "two", {}, "");
    // The second line came at 0.5 seconds and lasts 2, so it ends at 2.5. At 2.0 the bubble is
    // still open although the first line ran out at 1.0, and at 3.0 it is closed.
    RunFor(1.5);
    EXPECT_TRUE(Spoken());
    RunFor(1);
    EXPECT_FALSE(Spoken());

    controller.Show(first, 5, "three", {}, "");
    controller.Show(second, 5, "four", {}, "");
    RunFor(1);
    EXPECT_FALSE(Spoken()) << "a line over another entity takes the place of this one";
}

TEST_F(LessonSpeech, ACountdownInAnAnimationRestartsAndRunsOnlyInAnOpenWindow) {
    SceneObject& clock = Spawn(R"({"components": [{"type": "Label", "key": "time"},
        {"type": "TimerInAnimation", "timeText": "#time", "fullTime": 50}]})");
    const auto shown = [&] { return clock.Find<Label>()->Text(); };
    clock.Find<TimerInAnimation>()->StartTimer();
    // The clock is not in a window yet, so it stays at 50 however long it runs.
    RunFor(2.5);
    EXPECT_EQ(shown(), Language::SecToTime(50));

    Play({Say(R"("position": "Bottom")")});
    ASSERT_TRUE(Window().IsOpened());
    clock.SetParent(&Window().GetObject());
    // After 2.5 seconds two whole ones are gone, which shows 48. The second run shows 48 again,
    // because starting the timer goes back to 50 instead of counting on.
    for (int run = 0; run < 2; ++run) {
        clock.Find<TimerInAnimation>()->StartTimer();
        RunFor(2.5);
        EXPECT_EQ(shown(), Language::SecToTime(48));
    }
    TakeLog();  // The fixture has no language tables.
}

TEST_F(LessonSpeech, AnAnimationEventPlaysAnEffectWithThePlaceAndScaleOfAnObject) {
    // The pool is supplied by the file name "puff", while the event asks for the object's name
    // "Puff".
    Write("puff.json", R"({"object": {"name": "Puff", "components": [{"type": "Particles"}]}})");
    const SceneObject& pool =
        Spawn(R"({"name": "particles", "components": [{"type": "Pool", "supplies": [{"object": "puff"}]}]})");
    Spawn(R"({"components": [{"type": "EffectsEventHandler", "scalableTransform": "#hand"}],
              "children": [{"key": "hand", "position": [1, 2, 3], "scale": [2, 2, 2]}]})")
        .Find<EffectsEventHandler>()
        ->Play("Puff");
    const Ref<Particles> puff = pool.FindBelow<Particles>(Search::Active);
    ASSERT_TRUE(puff);
    EXPECT_EQ(puff->GetObject().Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(puff->GetObject().LocalScale(), (Vec3{2, 2, 2}));
}

// The same trigger is sent to both animators. The first machine has no such parameter and must be
// passed over without a message in the log, and the second moves from idle to wave.
TEST_F(LessonSpeech, AFigureTriggersOnlyTheAnimatorsThatKnowItsKey) {
    Write("deaf.json", R"({"type": "StateMachine", "layers": [{"states": [{"name": "idle"}]}]})");
    Write("keen.json", R"({"type": "StateMachine", "parameters": [{"name": "left", "kind": "Trigger"}],
        "layers": [{"states": [{"name": "idle"}, {"name": "wave"}],
                    "transitions": [{"to": "wave", "conditions": [{"parameter": "left"}]}]}]})");
    const SceneObject& figure =
        Spawn(R"({"components": [{"type": "UITutorialEntityView", "animators": ["#hat", "#arm"]}],
        "children": [{"components": [{"type": "StateAnimator", "key": "hat", "machine": "deaf"}]},
                     {"name": "arm", "components": [{"type": "StateAnimator", "key": "arm", "machine": "keen"}]}]})");
    figure.Find<UITutorialEntityView>()->Init("left");
    RunFor(1);
    EXPECT_EQ(figure.Child("arm")->Find<StateAnimator>()->Current().name, "wave");
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(LessonSpeech, ShowsAnEntitysIconAndNeverThatOfTheLineBefore) {
    Write("tree-icon.json", R"({"type": "Sprite"})");
    UITutorialEntityIcon::UIData line;
    line.entity = TestEntities::Record("tree");
    // The records of the fixture have no icons, so one is added to the tree here.
    Fill(*line.entity, R"({"icon": "tree-icon"})");
    SceneObject& object = Spawn(R"({"components": [{"type": "Rect"}, {"type": "Image", "key": "image"},
        {"type": "UITutorialEntityIcon", "icon": "#image"}]})");
    // PreOpen comes before Open, as for a window that is about to show a new line.
    const auto show = [&] {
        object.Find<UITutorialEntityIcon>()->PreOpen();
        object.Find<UITutorialEntityIcon>()->Open(line);
        return object.Find<Image>()->GetSprite();
    };
    EXPECT_EQ(show(), Assets::Get<Sprite>("tree-icon"));
    // A line without an entity must leave the image empty, or the tree of the line before would
    // still be seen.
    line.entity = nullptr;
    EXPECT_FALSE(show());
}

TEST_F(LessonSpeech, IsReadableOnEitherSideOfTheScreen) {
    for (const char* place : {"TopLeft", "TopRight", "BottomRight"}) {
        SCOPED_TRACE(place);
        Play({Say(fmt::format(R"("position": "{}")", place))});
        // Scale is the product along all parents, unlike LocalScale. Where the window is mirrored
        // by -1, the label needs a second mirroring below it to come out positive.
        EXPECT_GT(Window().GetObject().FindBelow<Label>()->GetObject().Scale().x, 0) << "no mirror writing";
        // Ends the line, so that the next place starts with a new one.
        UITutorialInterface::NextButton()->Click();
        Step(5);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
