/*
 * Scrolls a content by finger, wheel and code, and checks where it comes to rest. `Place` is the
 * distance in units by which the content has moved up from the top, while `Position` runs the
 * other way, from 1 at the top to 0 at the bottom. `Swipe` and `Rest` step the engine themselves;
 * after other input a test must step it before it looks.
 */
#include "engine/canvas/widgets/ScrollView.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/input/InputSource.h"

namespace Engine {
namespace {

/// A view of 200 × 200 units in the middle of the screen over a content of 200 × 600, which hangs from its top.
class ScrollViewTest : public CanvasTest {
protected:
    // Pivot and anchors both sit at the middle of the top edge, so a place of 0 means that the two
    // top edges meet. The lowest place is then 600 - 200 = 400.
    ScrollViewTest() {
        content.SetPivot({0.5f, 1});
        content.SetAnchors({0.5f, 1}, {0.5f, 1});
        content.SetAnchoredPosition({});
        scroll.SetContent(&content);
        engine.Step();
    }
    float Place() const { return content.AnchoredPosition().y; }
    /// Presses in the middle, moves by the given number of pixels in each frame, and releases.
    void Swipe(Vec2 step, int frames) {
        Vec2 at{640, 360};
        hand.Press(0, at);
        engine.Step();
        for (int i = 0; i < frames; ++i) {
            hand.Move(0, at += step);
            engine.Step();
        }
        hand.Release(0);
        engine.Step();
    }
    void Rest() {
        // The bound makes a view that never rests fail its test instead of hanging it.
        for (int i = 0; i < 1000 && scroll.Speed() != Vec2{}; ++i) engine.Step();
        engine.Step(2);
    }

    InputSource hand;
    // The view must be declared before the content, whose initialiser takes it as the parent.
    ScrollView& scroll = Add<Image>("view", root, {}, {200, 200}).GetObject().Add<ScrollView>();
    Rect& content = Add("content", scroll.GetObject(), {}, {200, 600});
};

TEST_F(ScrollViewTest, OneIsTheTop) {
    struct Case {
        const char* name;
        float height, position, place;
    };
    // A position of 0.25 leaves three quarters of the 400 units above the view, which gives 300. A
    // content shorter than the view stays at place 0 and reports 1, whatever was set.
    for (const Case& c : {Case{"top", 600, 1, 0}, Case{"bottom", 600, 0, 400}, Case{"between", 600, 0.25f, 300},
                          Case{"nothing to scroll", 150, 0, 0}}) {
        SCOPED_TRACE(c.name);
        content.SetSize({200, c.height});
        scroll.SetPosition({0, c.position});
        EXPECT_EQ(Place(), c.place);
        EXPECT_EQ(scroll.Position(), (Vec2{0, c.height < 200 ? 1 : c.position}));
    }
}

TEST_F(ScrollViewTest, GlidesOnAndRestsOnWholeUnits) {
    std::vector<float> told;
    scroll.OnMoved.Add(&root, [&](Vec2 position) { told.push_back(position.y); });
    Swipe({0, 11.3f}, 6);
    const float released = Place();
    EXPECT_GT(scroll.Speed().y, 300);
    Rest();
    EXPECT_GT(Place(), released + 50);
    EXPECT_LT(Place(), 400);
    EXPECT_EQ(Place(), std::round(Place()));
    EXPECT_EQ(content.AnchoredPosition().x, 0);
    EXPECT_EQ(told.back(), scroll.Position().y);
    EXPECT_TRUE(std::ranges::is_sorted(told, std::greater())) << "it never turns round";

    // A view at rest must not go on telling its listeners the same position.
    const size_t count = told.size();
    engine.Step(5);
    EXPECT_EQ(told.size(), count);

    scroll.SetInertia(false);
    const float before = Place();
    Swipe({0, -20}, 4);  // the first step only makes it a drag
    Rest();
    EXPECT_NEAR(Place(), before - 60, 0.5f);
}

TEST_F(ScrollViewTest, AnEndGivesWayAndComesBack) {
    hand.Press(0, {640, 360});
    hand.Move(0, {640, 340});
    engine.Step();
    // The finger is now 120 pixels below its start, but beyond the end the content follows by less
    // than half of that.
    hand.Move(0, {640, 240});
    engine.Step();
    EXPECT_LT(Place(), -20);
    EXPECT_GT(Place(), -60);
    EXPECT_GT(scroll.Position().y, 1);
    hand.Release(0);
    engine.Step(60);
    EXPECT_EQ(Place(), 0);

    scroll.SetSpeed({0, 5000});
    Rest();
    EXPECT_EQ(Place(), 400);
    // The end moves from 400 to 500 - 200 = 300, and the content must follow it without any touch.
    content.SetSize({200, 500});
    engine.Step(60);
    EXPECT_EQ(Place(), 300);
}

TEST_F(ScrollViewTest, TheWheelStopsAtTheEnds) {
    hand.Move(0, {640, 360});
    hand.Wheel(-1);
    engine.Step();
    EXPECT_GT(Place(), 0);
    // Three notches back are more than the one notch forward. Unlike a drag, the wheel may not
    // pull the content past the end, not even for one frame.
    hand.Wheel(3);
    engine.Step();
    EXPECT_EQ(Place(), 0);
}

// Goods in a shop can be dragged out of it, and pass their drags on to the list.
TEST_F(ScrollViewTest, GoesOnWhenTheEntryUnderTheFingerIsGone) {
    struct Entry final : Component, IPointerDrag {
        void OnBeginDrag(PointerEvent& event) override { GetObject().FindAbove<ScrollView>()->OnBeginDrag(event); }
        void OnDrag(PointerEvent& event) override { GetObject().FindAbove<ScrollView>()->OnDrag(event); }
        void OnEndDrag(PointerEvent* event) override { GetObject().FindAbove<ScrollView>()->OnEndDrag(event); }
    };
    // The centre of the content is 200 units below that of the view, so this offset brings the
    // entry under the finger.
    SceneObject& entry = Add<Image>("entry", content.GetObject(), {0, 200}, {200, 200}).GetObject();
    entry.Add<Entry>();
    hand.Press(0, {640, 360});
    hand.Move(0, {640, 300});
    engine.Step();
    hand.Move(0, {640, 200});
    engine.Step();
    EXPECT_LT(Place(), 0);
    // The entry vanishes in mid-drag, with the content pulled past its top. Unless the view still
    // learns of the end, it stays dragged and never springs back.
    entry.SetActive(false);
    hand.Release(0);
    engine.Step(60);
    EXPECT_FALSE(scroll.IsDragging());
    EXPECT_EQ(Place(), 0);
}

}  // namespace
}  // namespace Engine
