/*
 * Runs the tutorial stages that show something, such as pointers, camera moves, bubbles,
 * animations, cutscenes and windows, on a small screen built from JSON. The fixture is itself a
 * TestLessons, so a test plays stages directly, lets time pass with RunFor and asks IsThrough
 * whether the lesson has gone on. The stages act on the shared targets first, second and widgets,
 * which some tests replace before they play. Many checks come in pairs around the expected end of
 * a stage, so changed durations in a stage can break them.
 */
#include "engine/animation/SequencePlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "engine/input/PointerEvent.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/pointers/FloatingKinds.h"
#include "gui/windows/GUIManager.h"
#include "tutorial/TestLessons.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {
namespace {

class LessonVisuals : public testing::Test, public TestLessons {
protected:
    LessonVisuals() {
        // A value such as "#eye" refers to the object or component with that key elsewhere in the
        // same JSON, even if it comes later. The window and the three pointers start inactive, and
        // the pool beside FloatingGUI is supplied with those pointers.
        screen = &Spawn(R"({"name": "screen", "components": [{"type": "Rect"}, {"type": "Canvas", "camera": "#eye"},
            {"type": "GUIManager", "canvasCamera": "#eye"}], "children": [
            {"name": "eye", "components": [{"type": "Camera", "key": "eye"}]},
            {"name": "a", "components": [{"type": "Rect"}]}, {"name": "b", "components": [{"type": "Rect"}]},
            {"name": "window", "active": false, "components": [{"type": "Rect"}, {"type": "WindowBase"}]},
            {"name": "gui", "components": [{"type": "Rect"}, {"type": "FloatingGUI"}, {"type": "Pool",
                "supplies": [{"object": "#hand"}, {"object": "#arrow"}, {"object": "#frame"}]}], "children": [
                {"key": "hand", "name": "FloatingHand", "active": false, "components": [{"type": "Rect"}, {"type": "TutorialHand"}],
                 "children": [{"components": [{"type": "Image"}]}]},
                {"key": "arrow", "name": "FloatingArrow", "active": false, "components": [{"type": "Rect"}, {"type": "TutorialArrow"}],
                 "children": [{"components": [{"type": "Rect"}]}]},
                {"key": "frame", "name": "FloatingFrame", "active": false,
                 "components": [{"type": "Rect", "key": "size"}, {"type": "FloatingFrame", "sizeTransform": "#size"}]}]}]})");
        widgets = {screen->Child("a"), screen->Child("b")};
        RunFor(2);
    }

    static GameCamera& View() { return *GameCamera::Instance(); }

    Ref<SceneObject> screen;
};

TEST_F(LessonVisuals, PointAtTheRightTarget) {
    const Ref<SceneObject> view = first->ViewGameObject();
    // For modes that join two ends, the expected target is the end named first: widget a for
    // "UI2Entity" and the entity's view for "Entity2UI". Only "HandEntity" expects the second
    // entity.
    const std::pair<const char*, Ref<SceneObject>> cases[] = {{"FirstEntity", view},
                                                              {"FirstUI", widgets[0]},
                                                              {"UI2Entity", widgets[0]},
                                                              {"Entity2UI", view},
                                                              {"UIs", widgets[0]},
                                                              {"Entities", view},
                                                              {"SwapClear", widgets[0]},
                                                              {"FrameUI", widgets[0]},
                                                              {"FrameEntity", view},
                                                              {"HandUI", widgets[0]},
                                                              {"HandEntity", second->ViewGameObject()},
                                                              {"Hide", nullptr}};
    // The table above has already copied widget a, so this changes only what the stages see: null,
    // a, b. Modes that expect a widget must therefore pass over the null and still find a.
    widgets.insert(widgets.begin(), nullptr);
    for (const auto& [mode, target] : cases) {
        // The mode under test runs after an arrow stage with default fields in the same lesson, so
        // the check sees the target that stands after both. For "Hide" that must be none.
        Tutorial& lesson =
            Play({Do("TutorialActionArrow"), Do("TutorialActionArrow", fmt::format(R"("ArrowMode": "{}")", mode))});
        EXPECT_EQ(FloatingGUI::GetTarget(&lesson), target) << mode;
        FloatingGUI::Hide(&lesson);
    }
}

TEST_F(LessonVisuals, WaitForTheCyclesOfAnArrowUnlessItIsHidden) {
    const std::string fields = R"("ArrowMode": "FirstUI", "waitForAnimation": true, "cycles": 3)";
    Tutorial& lesson = Play("TutorialActionArrow", fields);
    // Three cycles have to end between 2.5 and 4 seconds after the start, the sum of this wait and
    // the next.
    RunFor(2.5);
    EXPECT_FALSE(IsThrough(lesson));
    RunFor(1.5);
    EXPECT_TRUE(IsThrough(lesson));
    EXPECT_FALSE(FloatingGUI::DoesExists(&lesson));
    Tutorial& interrupted = Play("TutorialActionArrow", fields);
    // Hiding the pointer has to end the wait for its cycles at once, as no time passes before the
    // check.
    FloatingGUI::Hide(&interrupted);
    EXPECT_TRUE(IsThrough(interrupted));
}

TEST_F(LessonVisuals, StepAFrameThroughTheWidgetsAndSurviveAnEmptyList) {
    Tutorial& lesson = Play("TutorialActionAnimatedListArrow");
    EXPECT_EQ(FloatingGUI::GetTarget(&lesson), widgets[0]);
    RunFor(2.5);
    EXPECT_EQ(FloatingGUI::GetTarget(&lesson), widgets[1]);
    // The frame moved on within 2.5 seconds above, so in the next 5 it is due to step while the
    // list is empty, which must not fail.
    lesson.TargetLists().UI.clear();
    RunFor(5);
    lesson.TargetLists().UI = widgets;
    Play("TutorialActionAnimatedListArrow", R"("ArrowMode": "Hide")");
    FloatingGUI::Hide(&lesson);
    // This is longer than the 2.5 seconds in which the frame moved on before, so a stepping that
    // outlived the hiding would show up as a pointer of this lesson.
    RunFor(3);
    EXPECT_FALSE(FloatingGUI::DoesExists(&lesson));
}

TEST_F(LessonVisuals, MoveTheCamera) {
    const Tutorial& move =
        Play("TutorialActionCameraMove", R"("ShowAll": true, "Zoom": "Close", "WaitForAnimation": true)");
    EXPECT_FALSE(IsThrough(move));
    RunFor(3);
    EXPECT_TRUE(IsThrough(move));
    // With "ShowAll" the camera aims at the point midway between both entities, shifted by the
    // offset for height 1.
    const Vec3 center = (first->Position() + second->Position()) / 2 + GameCamera::PointHeightOffset(1);
    EXPECT_LT((View().GetPosition() - center).Length(), 0.1f);
    EXPECT_NEAR(View().GetZoom(), View().GetZoomValue(ZoomLevel::Close), 0.02);

    const Tutorial& rise = Play("TutorialActionCameraMoveAt", R"("CameraTransformPosition": [0, 6, 0], "Duration": 2)");
    EXPECT_LT((View().GetPosition() - center).Length(), 0.5f) << "the move starts from the current view";
    RunFor(3);
    EXPECT_TRUE(IsThrough(rise));
    EXPECT_LT((View().GetPosition() - GameCamera::PointFlattenHeight({0, 6, 0})).Length(), 0.1f);

    const Tutorial& flight =
        Play("TutorialActionCameraPath", R"("path": [{"Position": [0, 0, 0]}, {"Position": [8, 0, 0], "Time": 3}])");
    // The stage takes longer than the 3 given for its second point: it still runs after 3.5
    // seconds and is over by 4.5.
    RunFor(3.5);
    EXPECT_FALSE(IsThrough(flight));
    RunFor(1);
    EXPECT_TRUE(IsThrough(flight));
    EXPECT_NEAR(View().GetPosition().x, 8, 0.3);
}

TEST_F(LessonVisuals, ReplaceACameraMoveThatIsUnderWay) {
    View().Zoom(ZoomLevel::Normal, true);
    // Starts a move towards z 8 that is still under way when the stage begins a quarter of a
    // second later. The end of this replaced move must not count as the end of the stage, hence
    // the check that it still waits.
    View().Show({0, 0, 8}, 5);
    RunFor(0.25);
    const Tutorial& move = Play("TutorialActionCameraMove", R"("WaitForAnimation": true)");
    RunFor(0.25);
    EXPECT_FALSE(IsThrough(move));
    RunFor(3);
    EXPECT_TRUE(IsThrough(move));

    View().Show({0, 0, 8}, 3);
    RunFor(0.25);
    Play("TutorialActionCameraMoveAt", R"("CameraTransformPosition": [8, 0, 0], "Duration": 1)");
    // Well past the Duration of 1, so a view that rests at x 8 shows that the earlier move towards
    // z 8 no longer pulls at it.
    RunFor(4);
    EXPECT_LT((View().GetPosition() - Vec3{8, 0, 0}).Length(), 0.1f);
}

TEST_F(LessonVisuals, ShowSelectAndRemoveABubble) {
    Write("plain.json", R"({"object": {"components": [{"type": "Bubble"}]}})");
    SceneObject::Create("bubbles").Add<Bubbles>();
    Tutorial& lesson = Play({Do("TutorialActionShowBubble", R"("CustomBubble": "plain", "Time": 0)"),
                             Do("TutorialActionSelectBubbleNode", R"("TargetBubble": "_icon")")});
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*first);
    ASSERT_TRUE(node->GroupFind("_icon"));
    // The stage replaces widgets a and b in the target list by one entry for each entity: the
    // "_icon" part of the first bubble and the whole node of the second.
    EXPECT_THAT(lesson.TargetLists().UI, testing::ElementsAre(Ref(&node->GroupFind("_icon")->GetObject()),
                                                              Ref(&Bubbles::GetBubbleNode(*second)->GetObject())));
    // Without fields the stage takes the bubble away. The node itself stays, so it can still be
    // asked for the part that is gone.
    Play("TutorialActionShowBubble");
    RunFor(1);
    EXPECT_FALSE(node->GroupFind("_icon"));
}

TEST_F(LessonVisuals, PlayAStateAndWaitForItsEnd) {
    // "Wave" lasts 2 seconds and the wait adds an Offset of 0.5, so the lesson goes on at about
    // 2.5, between the checks at 2.25 and 2.75. "Rest" lasts 9, so waiting for the wrong state
    // would fail the second check.
    Write(
        "motion.json",
        R"({"type": "StateMachine", "layers": [{"states": [{"name": "Rest", "length": 9}, {"name": "Wave", "length": 2}]}]})");
    // Without entities the flag is the only target left, and it is the one that has an animator.
    first = second = nullptr;
    widgets = {&Spawn(R"({"name": "flag", "components": [{"type": "StateAnimator", "machine": "motion"}]})")};
    const Tutorial& lesson = Play({Do("TutorialActionPlayAnim", R"("AnimationName": "Wave")"),
                                   Do("TutorialActionWaitForAnim", R"("Offset": 0.5)")});
    RunFor(2.25);
    EXPECT_FALSE(IsThrough(lesson));
    RunFor(0.5);
    EXPECT_TRUE(IsThrough(lesson));
}

TEST_F(LessonVisuals, PlayAnEffectHalfwayUpTheFirstTarget) {
    Write("puff.json", R"({"object": {"name": "Puff"}})");
    const SceneObject& pool =
        Spawn(R"({"name": "particles", "components": [{"type": "Pool", "supplies": [{"object": "puff"}]}]})");
    Play("Tolvar.SDK.TutorialActionPlayEffect", R"("ChangeScale": true, "Scale": [2, 2, 2])");
    // The pool puts the effect below its own object, under the name given inside the asset,
    // "Puff", and not that of the file.
    const Ref<SceneObject> puff = pool.Child("Puff");
    ASSERT_TRUE(puff);
    EXPECT_EQ(puff->Position(), first->Position() + Up);
    EXPECT_EQ(puff->LocalScale(), Vec3(2, 2, 2));
}

TEST_F(LessonVisuals, ChangeOnlyTheFirstLabel) {
    // Widgets a and b carry no label, so the stage has to look past them to index 2 and then stop,
    // leaving the label at index 3 alone.
    for (int i = 0; i < 2; ++i) widgets.emplace_back(&Spawn(R"({"components": [{"type": "Label", "text": "old"}]})"));
    Play("TutorialActionModifyText");
    EXPECT_NE(widgets[2]->Find<Label>()->Text(), "old");
    EXPECT_EQ(widgets[3]->Find<Label>()->Text(), "old");
}

TEST_F(LessonVisuals, WarnAboutAMissingAnimatorAndGoOn) {
    for (const char* type : {"TutorialActionBlockAnim", "TutorialActionPlayAnim", "TutorialActionSetAnimSpeed"}) {
        EXPECT_TRUE(IsThrough(Play(type))) << type;
        // None of the default targets has an animator, and the message names b, the last of the
        // widgets. The lesson goes on without waiting.
        EXPECT_THAT(TakeLog(), testing::HasSubstr("Object b does not have animator components!")) << type;
    }
}

TEST_F(LessonVisuals, LendViewsToACutsceneAndGiveThemBack) {
    // Moves x from 1 to 5 within a second. The final check on the view expects this 5, so the view
    // keeps the place where the cutscene left it.
    Write("go.json", R"({"type": "AnimationClip", "tracks": [{"field": "position.x", "curve": [[0, 1], [1, 5]]}]})");
    Write(
        "walk.json",
        R"({"type": "Sequence", "tracks": [{"type": "ClipTrack", "key": "hero", "blocks": [{"length": 1, "clip": "go"}]}]})");
    Write("cutscene.json",
          R"({"object": {"components": [{"type": "SequencePlayer", "sequence": "walk", "bindings": {"hero": "#hero"}}],
        "children": [{"name": "cast", "children": [{"name": "hero", "key": "hero"}]}]}})");
    // The home is noted before the stage runs, because during the cutscene the view hangs below
    // "cast" in the place of "cast/hero".
    const Ref<SceneObject> view = first->ViewGameObject(), home = view->Parent();
    const Tutorial& lesson = Play("TutorialActionPlayCutscene",
                                  R"("Target": "cutscene", "isAsset": true, "EndTargetPositions": ["cast/hero"])");
    const Ref<SceneObject> cast = view->Parent();
    EXPECT_EQ(cast->Name(), "cast");
    RunFor(1.5);
    EXPECT_TRUE(IsThrough(lesson));
    // The cutscene object is destroyed at its end, which empties this reference. The view has to
    // leave "cast" before that, or it would be destroyed along with its parent.
    EXPECT_FALSE(cast);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Parent(), home.Get());
    EXPECT_EQ(view->Name(), "bakery");
    EXPECT_NEAR(view->Position().x, 5, 0.01);

    // This stage plays the sequence on the target's own player instead of creating a cutscene
    // object, and takes the sequence off again at the end.
    auto& director = second->ViewGameObject()->Add<SequencePlayer>();
    const Tutorial& atTarget = Play("TutorialActionPlayCutsceneAtTarget", R"("Timeine": "walk")");
    EXPECT_FALSE(IsThrough(atTarget));
    RunFor(1.5);
    EXPECT_TRUE(IsThrough(atTarget));
    EXPECT_FALSE(director.GetSequence());
}

TEST_F(LessonVisuals, HearAClickOnAWidgetAndRemoveTheirTriggers) {
    const Tutorial& lesson = Play("TutorialConditionClickUI");
    PointerEvent click;
    // The widgets are built with a Rect alone, so the click handler found here was added by the
    // stage. The click does not complete the stage within the call: the lesson goes on during the
    // following frames, and then the handlers are removed.
    widgets[1]->Find<IPointerClick>()->OnPointerClick(click);
    EXPECT_FALSE(IsThrough(lesson));
    RunFor(0.25);
    EXPECT_TRUE(IsThrough(lesson));
    EXPECT_FALSE(widgets[0]->Find<IPointerClick>());
}

TEST_F(LessonVisuals, BlockAWindowUntilAProfileLoadStopsTheLesson) {
    WindowBase& window = *GUIManager::GetWindow<WindowBase>();
    Play("TutorialActionBlockWindow", R"("Types": ["WindowBase"])");
    // Open reports false while the stage blocks the type. The block belongs to the lesson, so once
    // Reload has stopped the lesson the same window opens.
    EXPECT_FALSE(window.Open());
    Reload();
    EXPECT_TRUE(window.Open());
}

TEST_F(LessonVisuals, OpenCloseAndWaitForWindows) {
    // Both lessons wait before the window opens. Without a type any window will do, while
    // "exclude" makes the other lesson wait for a window that is not a WindowBase.
    const Tutorial& opened = Play("TutorialConditionWindowOpened");
    const Tutorial& other = Play("TutorialConditionWindowOpened", R"("WindowType": "WindowBase", "exclude": true)");
    Play("TutorialActionUIOpen", R"("Target": "WindowBase")");
    EXPECT_TRUE(IsThrough(opened));
    EXPECT_FALSE(IsThrough(other));
    const Tutorial& closed = Play("TutorialConditionWindowClosed", R"("WindowType": "WindowBase")");
    const Tutorial& none = Play("TutorialConditionNoWindows");
    // Destroying a lesson that waits for the same condition must not disturb the one in none,
    // which still has to notice the closing below.
    Play("TutorialConditionNoWindows").GetObject().Destroy();
    RunFor(0.5);
    EXPECT_FALSE(IsThrough(closed) || IsThrough(none));
    Play("TutorialActionUIClose");
    RunFor(1);
    EXPECT_TRUE(IsThrough(closed));
    EXPECT_TRUE(IsThrough(none));
}

TEST_F(LessonVisuals, TapAndRecolourEveryTarget) {
    Write("grey.json", R"({"type": "Material"})");
    // The sprite sits on a child of the view, so the material has to reach renderers below a
    // target as well. The two taps counted further down are one for each entity.
    const auto& roof = SceneObject::Create("roof", first->ViewGameObject().Get()).Add<SpriteView>();
    int taps = 0;
    for (const Ref<EntityBase>& target : {first, second})
        target->GetData<ComponentMapObjectData>()->OnSelectSecond.Add(screen.Get(), [&] { ++taps; });
    EXPECT_TRUE(IsThrough(
        Play({Do("TutorialActionSimulateClick"), Do("TutorialActionSwapMaterials", R"("Material": "grey")")})));
    EXPECT_EQ(taps, 2);
    EXPECT_EQ(roof.GetMaterial(), Assets::Get<Material>("grey"));
}

TEST_F(LessonVisuals, AConditionStageWithoutAConditionReportsItAndGoesOn) {
    EXPECT_TRUE(IsThrough(Play("TutorialOnCondition")));
    EXPECT_THAT(TakeLog(), testing::HasSubstr("Unlock condition is empty"));
}

TEST_F(LessonVisuals, AConditionStageWaitsForAWindowToClose) {
    GUIManager::OpenWindow<WindowBase>();
    RunFor(1);
    // With "isTrue" false the stage waits until the condition no longer holds, so the window has
    // to be open before the lesson starts.
    const Tutorial& lesson = Play("TutorialOnCondition", R"("isTrue": false,
        "condition": {"type": "ConditionWindowOpened", "Type": "WindowBase"})");
    RunFor(1);
    EXPECT_FALSE(IsThrough(lesson));
    GUIManager::CloseWindow<WindowBase>();
    RunFor(1);
    EXPECT_TRUE(IsThrough(lesson));
}

TEST_F(LessonVisuals, HideThePresentAndLaterPointersOfTheirLesson) {
    const auto drawn = [this] { return screen->FindAllBelow<FloatingFrame>(Search::Active).size(); };
    const auto frame = [](const char* mode) {
        return Do("TutorialActionArrow", fmt::format(R"("ArrowMode": "{}")", mode));
    };
    // The lesson halts at each Waiting stage until the loop below completes it. Frames drawn go
    // from 1 to 0 once pointers are switched off, stay at 0 although a new frame replaces the old
    // one, and return to 1 when the last stage, whose default is visible, switches them on.
    Tutorial& lesson =
        Play({frame("FrameUI"), Waiting("shown"), Do("QuestActionsArrowsEnable", R"("IsVisible": false)"),
              Waiting("hidden"), frame("Hide"), frame("FrameUI"), Waiting("replaced"), Do("QuestActionsArrowsEnable")});
    for (const auto& [stage, count] : {std::pair{"shown", 1u}, {"hidden", 0u}, {"replaced", 0u}, {"end", 1u}}) {
        RunFor(1);
        EXPECT_EQ(drawn(), count) << stage;
        Named(lesson, stage).Complete();
    }
}

TEST_F(LessonVisuals, ZoomWithoutWaiting) {
    // Each level differs from the one before, so the zoom has to change in both passes. The stage
    // is through at once, and the camera needs the following seconds to get there.
    for (const auto& [name, level] : {std::pair{"Close", ZoomLevel::Close}, {"Normal", ZoomLevel::Normal}}) {
        EXPECT_TRUE(IsThrough(Play("TutorialActionCameraZoom", fmt::format(R"("Zoom": "{}")", name))));
        RunFor(3);
        EXPECT_NEAR(View().GetZoom(), View().GetZoomValue(level), 0.02) << name;
    }
}

}  // namespace
}  // namespace Tolvar::SDK
