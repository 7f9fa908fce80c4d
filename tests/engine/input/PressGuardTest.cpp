#include "engine/input/PressGuard.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"

namespace Engine {
namespace {

class PressGuardTest : public CanvasTest {
protected:
    struct Button final : Component, IPointerClick {
        void OnPointerClick(PointerEvent&) override { *diary += Name() + " "; }
        std::string* diary = nullptr;
    };

    struct List final : Component, IPointerDrag {
        void OnBeginDrag(PointerEvent&) override { *diary += "scroll "; }
        void OnDrag(PointerEvent&) override {}
        std::string* diary = nullptr;
    };

    // The image gives the button its 200 by 200 area, which the taps at (640, 360) and (700, 360)
    // both hit. The name is what a click writes, so it tells apart two buttons of the same place
    // and size.
    SceneObject& Put(const char* name) {
        auto& button = Add<Image>(name, root, {}, {200, 200}).GetObject().Add<Button>();
        button.diary = &diary;
        return button.GetObject();
    }
    // Runs whole frames and cuts off the fraction: 0.3 gives 19 frames, 0.5 gives 32 and 1 gives
    // 64.
    void Wait(double seconds) { engine.Step(static_cast<int>(seconds * 64)); }
    void Tap(Vec2 place) {
        hand.Press(0, place);
        engine.Step();
        // The map gets no events but polls, so it has to be asked between press and release. An
        // ignored press does not count as held and writes nothing.
        if (Input::IsHeld() && !Pointers::BeganOnInterface(0)) diary += "map ";
        hand.Release(0);
        engine.Step();
    }

    std::string diary;
    InputSource hand;
};

TEST_F(PressGuardTest, APressBelongsToWhatThePlayerHasSeen) {
    struct Case {
        const char* name;
        std::vector<const char*> script;
        const char* heard;
    };
    // The cases are best read in pairs. "a pause" waits 32 frames and reaches the map, while
    // "tapping on" waits 19 before each tap and stays quiet; with a third such tap, "tapping on
    // for long" gets through. A single frame of 0.8 seconds, as in "a slow frame", does not count
    // as a pause.
    for (const Case& c : {
             Case{"a button that stays", {"button", "tap", "tap", "tap"}, "button button button "},
             Case{"the map", {"tap", "tap"}, "map map "},
             Case{"a button that goes", {"button", "tap", "clear", "tap", "tap"}, "button "},
             Case{"tapping on", {"button", "tap", "clear", "wait", "tap", "wait", "tap"}, "button "},
             Case{"tapping on for long",
                  {"button", "tap", "clear", "wait", "tap", "wait", "tap", "wait", "tap"},
                  "button map "},
             Case{"scrolling the map at once", {"button", "tap", "clear", "drag"}, "button map "},
             Case{
                 "scrolling a new list at once", {"button", "tap", "clear", "other", "list", "drag"}, "button scroll "},
             Case{"slipping off a new button", {"button", "tap", "clear", "other", "drag"}, "button "},
             Case{"flicking in a slow frame", {"button", "tap", "clear", "other", "list", "flick"}, "button scroll "},
             Case{"a pause", {"button", "tap", "clear", "tap", "pause", "tap"}, "button map "},
             Case{"a slow frame", {"button", "tap", "clear", "hitch", "tap"}, "button "},
             Case{"beside it", {"button", "tap", "clear", "tap beside"}, "button map "},
             Case{"another button instead", {"button", "tap", "clear", "other", "tap"}, "button "},
             Case{"an equal button instead", {"button", "tap", "clear", "button", "tap"}, "button button "},
             Case{"the same in a new window", {"button", "tap", "clear", "button", "appear", "tap"}, "button "},
             Case{"a button over the map", {"tap", "button", "tap", "pause", "tap"}, "map button "},
             Case{"a scrolled map", {"drag", "button", "tap"}, "map button "},
             Case{"a purchase", {"button", "tap", "pay", "tap", "tap", "pause", "tap"}, "button button "},
             Case{"a sudden window", {"pause", "button", "appear", "tap beside", "pause", "tap beside"}, "button "},
             Case{"a window that was asked for", {"tap far away", "button", "appear", "tap"}, "map button "},
             Case{"one that opens a little later",
                  {"tap far away", "frames", "button", "appear", "frames", "tap"},
                  "map button "},
         }) {
        SCOPED_TRACE(c.name);
        Ref<SceneObject> shown;
        for (const std::string_view step : c.script) {
            // The view covers a whole literal, so its data ends with a null and can serve as a
            // name.
            if (step == "button" || step == "other") shown = &Put(step.data());
            if (step == "clear") shown->DestroyNow();
            if (step == "appear") PressGuard::NoteAppearance(*shown);
            if (step == "pay") PressGuard::EndTaps();
            if (step == "frames") engine.Step(3);
            if (step == "wait") Wait(0.3);
            if (step == "pause") Wait(0.5);
            if (step == "hitch") engine.Step(1, 0.8);
            if (step == "tap") Tap({640, 360});
            if (step == "tap beside") Tap({700, 360});
            if (step == "tap far away") Tap({100, 100});
            // The list joins the button on the same object, so one press may become either a click
            // or a drag.
            if (step == "list") shown->Add<List>().diary = &diary;
            if (step == "drag" || step == "flick") {
                hand.Press(0, {640, 360});
                engine.Step();
                // A drag moves in six frames, from 360 to 410. A flick skips them, so its whole
                // way and its release fall into one frame.
                for (float y = 360; step == "drag" && y < 420; y += 10) {
                    hand.Move(0, {640, y});
                    engine.Step();
                }
                if (Input::IsHeld() && !Pointers::BeganOnInterface(0)) diary += "map ";
                hand.Move(0, {640, 420});
                hand.Release(0);
                engine.Step(3);
            }
        }
        // Taking the text out also empties the diary for the next case.
        EXPECT_EQ(std::exchange(diary, {}), c.heard);
        // After "clear" the reference is already empty, and a case without a button never set it.
        if (shown) shown->DestroyNow();
        // The engine is shared by the cases, so 64 quiet frames keep the last taps of one from
        // affecting the next.
        Wait(1);
    }
}

// Code that polls the input must not see an ignored press either.
TEST_F(PressGuardTest, AnIgnoredPressIsNone) {
    SceneObject& button = Put("button");
    Tap({640, 360});
    button.DestroyNow();
    hand.Press(0, {640, 360});
    engine.Step();
    EXPECT_FALSE(Input::IsHeld() || Input::WentDown());
    // Moving and letting go must stay unnoticed too, or polling code would see an end without a
    // beginning.
    hand.Move(0, {645, 365});
    hand.Release(0);
    engine.Step();
    EXPECT_FALSE(Input::WentUp());
    EXPECT_EQ(diary, "button ");
}

}  // namespace
}  // namespace Engine
