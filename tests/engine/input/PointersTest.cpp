/*
 * Plays finger events onto a small canvas and checks which components hear of them, and in what
 * order. Listeners append entries such as "w:down" to one shared diary; a test queues events,
 * steps the engine and compares the text. The large table combines taps and drags with changes to
 * the scene in the middle of a press. The other tests cover cancelled touches, the choice of the
 * receiver, failing handlers, filters and several fingers.
 */
#include "engine/input/Pointers.h"

#include "engine/canvas/HitArea.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/input/Input.h"

namespace Engine {
namespace {

// One text for all listeners, so it keeps the order of events between different objects too.
std::string diary;

class Listener : public Component {
protected:
    // Entries are separated by single spaces, with none at the start, so the text can be compared
    // as a whole.
    void Note(const char* what) { diary += std::string(diary.empty() ? "" : " ") + Name() + ":" + what; }
};

class Presses final : public Listener, public IPointerPress {
public:
    void OnPointerDown(PointerEvent&) override { Note("down"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
};

class Clicks final : public Listener, public IPointerClick {
public:
    void OnPointerClick(PointerEvent&) override { Note("click"); }
};

class Drags final : public Listener, public IPointerDrag {
public:
    void OnBeginDrag(PointerEvent&) override { Note("begin"); }
    void OnDrag(PointerEvent&) override { Note("drag"); }
    // The event is null when the drag was broken off and not ended by a release; the diary tells
    // the two apart.
    void OnEndDrag(PointerEvent* event) override { Note(event != nullptr ? "end" : "cancelled"); }
};

class PointersTest : public CanvasTest {
protected:
    // The diary is a global and outlives a fixture, so leftovers of an earlier test must go.
    PointersTest() { diary.clear(); }

    SceneObject& AddWidget(std::string name, SceneObject& parent, Vec2 size) {
        return Add<Image>(std::move(name), parent, {}, size).GetObject();
    }
    /// From the middle of the screen.
    static Vec2 At(float x, float y = 0) { return {640 + x, 360 + y}; }
    // Reading also empties the diary, so the next comparison covers only what happened since.
    std::string TakeDiary() { return std::exchange(diary, {}); }

    InputSource hand;
};

TEST_F(PointersTest, EachReceiverHearsWhatIsMeantForIt) {
    struct Case {
        const char* name;
        std::vector<const char*> script;
        // A button by itself; one in a list that can be dragged; an item that can be dragged out of that list.
        const char *alone, *inList, *item;
    };
    // Three rules explain the expected texts. A click needs a release over the widget that was
    // pressed and no drag before it. When the list takes over the press, the widget hears "up"
    // first and gets no click. When the widget itself is dragged, "up" waits for the release and
    // comes just before "end". The first move that is far enough reports both "begin" and "drag",
    // later ones only "drag".
    for (const Case& c : {
             Case{"tap", {"press", "release"}, "w:down w:up w:click", "w:down w:up w:click", "w:down w:up w:click"},
             Case{"tap with an unsteady finger",
                  {"press", "near", "release"},  //
                  "w:down w:up w:click",
                  "w:down w:up w:click",
                  "w:down w:up w:click"},
             Case{"moved inside it",
                  {"press", "far", "release"},  //
                  "w:down w:up w:click",
                  "w:down w:up list:begin list:drag list:end",
                  "w:down w:begin w:drag w:up w:end"},
             Case{"moved away and back",
                  {"press", "outside", "near", "release"},
                  "w:down w:up w:click",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag w:drag w:up w:end"},
             Case{"released outside",
                  {"press", "outside", "release"},  //
                  "w:down w:up",
                  "w:down w:up list:begin list:drag list:end",
                  "w:down w:begin w:drag w:up w:end"},
             Case{"covered while pressed", {"press", "cover", "release"}, "w:down w:up", "w:down w:up", "w:down w:up"},
             Case{"covered while dragged",
                  {"press", "far", "cover", "near", "release"},  //
                  "w:down w:up",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag w:drag w:up w:end"},
             Case{"moved to another parent while dragged",
                  {"press", "far", "move out", "near", "release"},  //
                  "w:down w:up w:click",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag w:drag w:up w:end"},
             Case{"siblings switched off",
                  {"press", "far", "siblings off", "near", "release"},  //
                  "w:down w:up w:click",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag w:drag w:up w:end"},
             Case{"switched off while pressed", {"press", "off", "release"}, "w:down", "w:down", "w:down"},
             Case{"switched off while dragged",
                  {"press", "far", "off", "near", "release"},  //
                  "w:down",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag"},
             Case{"switched off and on again while pressed",
                  {"press", "again", "release"},
                  "w:down",
                  "w:down",
                  "w:down"},
             Case{"switched off and on again while dragged",
                  {"press", "far", "again", "near", "release"},  //
                  "w:down",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag"},
             Case{"destroyed while dragged",
                  {"press", "far", "destroy", "near", "release"},  //
                  "w:down",
                  "w:down w:up list:begin list:drag list:drag list:end",
                  "w:down w:begin w:drag"},
         }) {
        SCOPED_TRACE(c.name);
        for (const char* expected : {c.alone, c.inList, c.item}) {
            // Built anew for every run, because scripts hide, move or destroy parts of it.
            SceneObject& window = Add("window", root).GetObject();
            SceneObject& list = AddWidget("list", window, {600, 400});
            if (expected != c.alone) list.Add<Drags>();
            // Lies under the widget, which is added later, so it doesn't get in the way of the
            // press.
            SceneObject& sibling = AddWidget("sibling", list, {300, 300});
            SceneObject& widget = AddWidget("w", list, {100, 100});
            widget.Add<Presses>();
            widget.Add<Clicks>();
            if (expected == c.item) widget.Add<Drags>();

            for (const std::string_view step : c.script) {
                if (step == "press") hand.Press(0, At(0));
                // About 8.5 pixels from the press, which is still an unsteady tap and starts no
                // drag.
                if (step == "near") hand.Move(0, At(6, 6));
                // Far enough for a drag, yet still inside the widget, whose edge is 50 from the
                // middle. A button without any drag around it therefore still clicks.
                if (step == "far") hand.Move(0, At(40));
                // Outside the widget but inside the list, which reaches to 300.
                if (step == "outside") hand.Move(0, At(100));
                if (step == "release") hand.Release(0);
                // Added last, so it lies on top. A release then finds the cover and not the
                // widget, which prevents the click, while a drag under way goes on.
                if (step == "cover") AddWidget("cover", window, {600, 400});
                // The press belongs to the object and not to its place in the tree: the button
                // still clicks, and the list keeps its drag.
                if (step == "move out") widget.SetParent(&root);
                if (step == "siblings off") sibling.SetActive(false);
                // A widget that is switched off loses its press for good. It hears neither "up"
                // nor "end", even if it is on again before the next frame.
                if (step == "off" || step == "again") widget.SetActive(false);
                if (step == "again") widget.SetActive(true);
                // The reference is dead from here on, so no later step of a script may touch the
                // widget.
                if (step == "destroy") widget.DestroyNow();
                // One frame per step, so each change to the scene takes effect between two events
                // of the finger.
                engine.Step();
            }
            EXPECT_EQ(TakeDiary(), expected);
            // A widget that was moved to the root isn't destroyed along with the window and would
            // lie in the way of the next run.
            if (const Ref<SceneObject> moved = root.Child("w")) moved->DestroyNow();
            window.DestroyNow();
        }
    }
}

TEST_F(PointersTest, WhatTheSystemTakesAwayClicksAndDropsNothing) {
    SceneObject& button = AddWidget("button", root, {100, 100});
    button.Add<Presses>();
    button.Add<Clicks>();
    SceneObject& item = Add<Image>("item", root, {200, 0}).GetObject();
    item.Add<Drags>();
    hand.Press(0, At(0));
    // The second finger is on the item, so both presses and the start of the drag fit into one
    // frame.
    hand.Press(1, At(200));
    hand.Move(1, At(240));
    engine.Step();
    EXPECT_EQ(TakeDiary(), "button:down item:begin item:drag");
    hand.Cancel(0);
    hand.Cancel(1);
    engine.Step();
    // The button gets its "up" so that it doesn't stay pressed, but no click. The item gets the
    // null event, which tells it not to drop anything.
    EXPECT_EQ(TakeDiary(), "button:up item:cancelled");
    EXPECT_FALSE(Input::IsHeld());
    EXPECT_TRUE(Input::WasCancelled());
    engine.Step();
    // Like a press or a release, a cancellation is reported for one frame only.
    EXPECT_FALSE(Input::WasCancelled());
}

TEST_F(PointersTest, TheNearestObjectForAnEventTellsAllItsComponents) {
    SceneObject& button = AddWidget("button", root, {200, 200});
    button.Add<Clicks>();
    button.Add<Presses>();
    SceneObject& icon = AddWidget("icon", button, {50, 50});
    icon.Add<Presses>();
    // A disabled component doesn't count as a receiver, so the click passes the icon and goes on
    // to its parent.
    icon.Add<Clicks>().SetEnabled(false);
    hand.Press(0, At(0));
    engine.Step();
    // Added between press and release and still told, so the receivers of a click are looked up at
    // the release.
    button.Add<Clicks>();  // a lesson waits for this tap
    hand.Release(0);
    engine.Step();
    // The icon takes "down" and "up" for itself and the button's own Presses stays silent: each
    // kind of event stops at the nearest object that handles it.
    EXPECT_EQ(TakeDiary(), "icon:down icon:up button:click button:click");
}

TEST_F(PointersTest, AHandlerThatFailsKeepsNothingFromTheOthers) {
    struct Broken final : Component, IPointerClick {
        void OnPointerClick(PointerEvent&) override { throw std::runtime_error("no coins"); }
    };
    SceneObject& button = AddWidget("button", root, {100, 100});
    // Added before Clicks, to show that the exception doesn't stop the loop over the remaining
    // components.
    button.Add<Broken>();
    button.Add<Clicks>();
    hand.Press(0, At(0));
    hand.Release(0);
    // Press and release arrive in separate frames even when queued together, so the click needs
    // the second one.
    engine.Step(2);
    EXPECT_EQ(TakeDiary(), "button:click");
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("no coins"));
}

TEST_F(PointersTest, AFilterDecidesWhatLiesUnderAFinger) {
    SceneObject& button = AddWidget("button", root, {100, 100});
    button.Add<Clicks>();
    SceneObject& wall = SceneObject::Create("wall");
    std::string order;
    // Runs before the canvas is searched, which is why the event has nothing under it yet.
    Pointers::OnPressBegins.Add(&wall, [&](const PointerEvent& event) {
        order += "press ";
        EXPECT_FALSE(event.under);
    });
    Canvas::OnHits.Add(&wall, [&](const Canvas::HitTest& test) {
        order += "hits ";
        // Only replaces hits that exist. The wall then counts as interface, but the button behind
        // it hears nothing; where nothing was hit, the list stays empty.
        if (!test.hits.empty()) test.hits = {{&wall, &test.canvas}};
    });
    hand.Press(0, At(0));
    engine.Step();
    EXPECT_EQ(order, "press hits ");
    EXPECT_TRUE(Pointers::IsOverInterface());
    hand.Release(0);
    engine.Step();
    EXPECT_EQ(TakeDiary(), "");

    // Far outside the button, so there are no hits to replace and the finger is over no interface.
    hand.Move(0, At(300));
    engine.Step();
    EXPECT_FALSE(Pointers::IsOverInterface());
}

// The shop closes as soon as a house is dragged out of it, and the map goes on with the same press.
TEST_F(PointersTest, APressOutlivesTheWindowItBeganOn) {
    SceneObject& shop = AddWidget("shop", root, {300, 300});
    shop.Add<Drags>();
    hand.Press(0, At(0));
    // Still inside the shop, whose edge is at 150, and far enough to begin the drag.
    hand.Move(0, At(100));
    engine.Step();
    // The shop hears nothing more, not even the end of its drag, but the press itself goes on.
    shop.SetActive(false);
    hand.Move(0, At(110));
    engine.Step();
    EXPECT_EQ(TakeDiary(), "shop:begin shop:drag");
    EXPECT_TRUE(Input::IsHeld());
    // This asks what is under the finger now, while BeganOnInterface remembers where the press
    // started. Code that takes over a press can tell the two apart.
    EXPECT_FALSE(Pointers::IsOverInterface());
    EXPECT_TRUE(Pointers::BeganOnInterface(0));
    EXPECT_EQ(Input::Position(), At(110));
    hand.Release(0);
    engine.Step();
    EXPECT_TRUE(Input::WentUp());
    EXPECT_EQ(TakeDiary(), "");
}

TEST_F(PointersTest, CodeEndsADragOnce) {
    SceneObject& item = AddWidget("item", root, {100, 100});
    item.Add<Drags>();
    hand.Press(0, At(0));
    hand.Move(0, At(30));
    engine.Step();
    Pointers::EndDrag(item);
    // The first call has already ended the drag, so the second finds none and reports nothing.
    Pointers::EndDrag(item);
    // The finger is still down, but moving it on doesn't start a second drag with the same press.
    hand.Move(0, At(60));
    hand.Release(0);
    engine.Step();
    EXPECT_EQ(TakeDiary(), "item:begin item:drag item:cancelled");
}

TEST_F(PointersTest, FingersAreApart) {
    SceneObject& left = AddWidget("left", root, {100, 100});
    SceneObject& right = Add<Image>("right", root, {200, 0}).GetObject();
    left.Add<Clicks>();
    left.Add<Drags>();
    right.Add<Clicks>();
    hand.Press(1, At(0));
    hand.Press(2, At(200));
    // Fingers 1 and 3 both press the left object, and finger 2 the right one.
    hand.Press(3, At(10));
    engine.Step();
    hand.Move(1, At(40));
    hand.Move(3, At(45));  // what one finger drags is no other's
    // Finger 2 clicks in the same frame in which finger 1 drags, because a drag affects only what
    // that finger pressed.
    hand.Release(2);
    engine.Step();
    hand.Release(1);
    // Finger 3 moved 35 pixels on an object that finger 1 was dragging, so it brings neither a
    // second drag nor a click.
    hand.Release(3);
    engine.Step();
    EXPECT_EQ(TakeDiary(), "left:begin left:drag right:click left:end");
}

TEST_F(PointersTest, AFingerTakenAwayLeavesTheDragOfAnother) {
    SceneObject& item = AddWidget("item", root, {100, 100});
    item.Add<Drags>();
    hand.Press(0, At(0));
    hand.Press(1, At(10));
    hand.Move(0, At(40));
    engine.Step();
    // Finger 1 pressed the item too but isn't the one dragging it, so its cancellation must not
    // reach the drag.
    hand.Cancel(1);
    hand.Move(0, At(60));
    hand.Release(0);
    // The move is seen in the first frame and the release in the second, which gives "drag" and
    // then a regular "end".
    engine.Step(2);
    EXPECT_EQ(TakeDiary(), "item:begin item:drag item:drag item:end");
}

}  // namespace
}  // namespace Engine
