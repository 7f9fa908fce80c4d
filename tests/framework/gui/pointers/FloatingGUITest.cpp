/*
 * Drives the static FloatingGUI calls against a small screen built from JSON and checks which
 * pointer is drawn and where it stands. The fixture supplies a hand, an arrow and a frame as
 * inactive templates and two target widgets. A test asks for pointers under a string key, lets
 * frames pass with Step() and then reads the result from the scene through Drawn() or ExpectAt().
 */
#include "engine/canvas/Rect.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/pointers/FloatingKinds.h"
#include "gui/TestWidgets.h"

namespace Tolvar::SDK {
namespace {

class FloatingPointers : public WidgetTest {
protected:
    FloatingPointers() {
        Build(R"({"name": "gui", "components": [{"type": "Rect"}, {"type": "FloatingGUI"}, {"type": "Pool",
            "supplies": [{"object": "#hand"}, {"object": "#arrow"}, {"object": "#frame"}]}], "children": [
            {"key": "hand", "name": "FloatingHand", "active": false,
             "components": [{"type": "Rect"}, {"type": "TutorialHand"}], "children": [{"components": [{"type": "Image"}]}]},
            {"key": "arrow", "name": "FloatingArrow", "active": false,
             "components": [{"type": "Rect"}, {"type": "TutorialArrow"}], "children": [{"components": [{"type": "Rect"}]}]},
            {"key": "frame", "name": "FloatingFrame", "active": false,
             "components": [{"type": "Rect", "key": "size"}, {"type": "FloatingFrame", "sizeTransform": "#size"}]}]})");
    }

    // Joins the names of the pointers found, so comparing with one name also proves that no second
    // pointer is drawn.
    std::string Drawn() const {
        std::string names;
        for (const Ref<FloatingElement>& element : screen->FindAllBelow<FloatingElement>()) names += element->Name();
        return names;
    }
    void ExpectAt(float x, float y) const {
        const Vec3 position = screen->FindBelow<FloatingElement>()->GetObject().LocalPosition();
        EXPECT_NEAR(position.x, x, 0.1);
        EXPECT_NEAR(position.y, y, 0.1);
    }

    // These initialisers run before the constructor body, so the targets exist before the GUI is
    // built. With its pivot in the corner, a size of 100 by 50 puts the middle of this widget at
    // (50, 25).
    Ref<SceneObject> first = &Build(R"({"components": [{"type": "Rect", "size": [100, 50], "pivot": [0, 0]}]})");
    Ref<SceneObject> second = &Build(R"({"components": [{"type": "Rect", "anchoredPosition": [300, 0]}]})");
};

TEST_F(FloatingPointers, FollowAWidgetWithOffsetAndPadding) {
    FloatingGUI::ArrowShow("a", first);
    Step();
    ExpectAt(50, 67.5f);
    // Same key as the arrow, so the frame takes its place. The padding widens 100 to 10 + 100 + 10
    // = 120 and raises 50 to 0 + 50 + 20 = 70. The 20 lies on one side only, which lifts the
    // middle from 25 to 35.
    FloatingGUI::FrameShow("a", first, {.padding = {10, 0, 10, 20}});
    first->Find<Rect>()->SetAnchoredPosition({100, 0});
    Step();
    ExpectAt(150, 35);
    EXPECT_TRUE(screen->FindBelow<FloatingFrame>()->Find<Rect>()->Size() == Vec2(120, 70));
}

TEST_F(FloatingPointers, ShowTheGivenPictureWhateverItsName) {
    // Shares its name with the pooled arrow on purpose: only the child "own" tells the two
    // pictures apart.
    const SceneObject& own = Build(R"({"name": "FloatingArrow", "active": false,
        "components": [{"type": "Rect"}, {"type": "TutorialArrow"}], "children": [{"name": "own"}]})");
    FloatingGUI::CustomShow(*own.Find<FloatingElement>(), "a", first);
    EXPECT_TRUE(screen->FindBelow<FloatingElement>()->GetObject().Child("own"));
}

TEST_F(FloatingPointers, AHandKeepsTheFocusAndEachTargetShowsOnePointer) {
    FloatingGUI::HandBegin("hand", first);
    FloatingGUI::ArrowShow("arrow", second);
    // The arrow and the frame want the same target, so the frame has to wait until the arrow is
    // made invisible, even after the hand has gone.
    FloatingGUI::FrameShow("frame", second, {});
    EXPECT_EQ(Drawn(), "FloatingHand");
    FloatingGUI::Hide("hand");
    EXPECT_EQ(Drawn(), "FloatingArrow");
    FloatingGUI::SetVisible("arrow", false);
    EXPECT_EQ(Drawn(), "FloatingFrame");
}

TEST_F(FloatingPointers, AHandGivesUpTheFocusWhenItsLastTargetIsGone) {
    int hidden = 0;
    FloatingElement::OnHidden.Add(screen.Get(), [&] { ++hidden; });
    SceneObject& third = Build(R"({"components": [{"type": "Rect", "anchoredPosition": [300, 80]}]})");
    FloatingGUI::HandBegin("hand", first);
    FloatingGUI::HandAppend("hand", &third);
    FloatingGUI::ArrowShow("arrow", second);
    first->DestroyNow();
    Step();
    EXPECT_EQ(Drawn(), "FloatingHand");
    ExpectAt(300, 80);
    third.DestroyNow();
    Step();
    EXPECT_FALSE(FloatingGUI::DoesExists("hand"));
    EXPECT_EQ(Drawn(), "FloatingArrow");
    FloatingGUI::HandBegin("other", second);
    // This key ended with its last target. Hiding it again must not take away the hand that
    // "other" now holds.
    FloatingGUI::Hide("hand");
    EXPECT_EQ(Drawn(), "FloatingHand");
    EXPECT_EQ(hidden, 1);
}

TEST_F(FloatingPointers, ReportTheirCycles) {
    int cycles = 0;
    FloatingElement::OnCycleEnd.Add(screen.Get(), [&](const OwnerKey& owner) { cycles += owner == "a"; });
    FloatingGUI::ArrowShow("a", first);
    Step(200);
    EXPECT_EQ(cycles, 3);

    FloatingGUI::HandBegin("a", first);
    FloatingGUI::HandAppend("a", second);
    // The hand visits its targets in turn: the middle of the first after 70 steps, the second
    // after 140. The cycle ends only after both, so the count rises by one, from 3 to 4.
    Step(70);
    ExpectAt(50, 25);
    Step(70);
    ExpectAt(300, 0);
    Step(30);
    EXPECT_EQ(cycles, 4);
}

}  // namespace
}  // namespace Tolvar::SDK
