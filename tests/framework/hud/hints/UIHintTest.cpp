/*
 * Checks where a hint appears beside the finger and which touches or calls close it. The tests
 * press a simulated finger, show the hint and compare its place, measured from the middle of the
 * screen, or whether it is open. ShowAt leaves the finger down, so Release has to follow before
 * the next tap.
 */
#include "engine/drawing/Camera.h"
#include "engine/input/InputSource.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/TestWindows.h"
#include "hud/hints/UIBaseHint.h"

namespace Tolvar::SDK {
namespace {

// Holds a hint window with a panel and, inside that, an arrow, which the hint moves about.
class HintTest : public testing::Test, public TestWindows {
protected:
    void Begin(const char* fields = "{}") {
        canvas.Find<Canvas>()->SetCamera(&SceneObject::Create("eye", &root).Add<Camera>());
        hint = &Add<UIBaseHint>(WindowSettings::NoCloseallOnOpen);
        panel = &SceneObject::Create("panel", &hint->GetObject()).Add<Rect>();
        arrow = &SceneObject::Create("arrow", &panel->GetObject()).Add<Rect>();
        struct Context final : FieldContext {
            Object* Find(std::string_view name, const Type&) override {
                // Any name but "#panel" gives the arrow, so the sideways and the vertical arrow
                // are the same object and one check serves both.
                return (name == "#panel" ? panel : arrow).Get();
            }
            Ref<Rect> panel, arrow;
        } context;
        context.panel = panel;
        context.arrow = arrow;
        ReadFields(*hint,
                   *Json::Read(R"({"hintTransform": "#panel", "arrow": "#arrow", "verticalArrow": "#arrow"})").Map(),
                   context);
        Fill(*hint, fields);
        TestWindows::Begin();
    }
    /// With a finger that stays down.
    void ShowAt(Vec2 point) {
        input.Press(0, point);
        // The press must have been taken in before the hint is shown, as without a target it goes
        // by the finger.
        Step();
        GUIController::ShowHint({}, {});
        Step(2);
    }
    void Release() {
        input.Release(0);
        Step(2);
    }

    InputSource input;
    Ref<UIBaseHint> hint;
    Ref<Rect> panel, arrow;
};

TEST_F(HintTest, StandsBesideTheFinger) {
    struct Case {
        const char* name;
        const char* fields;
        Vec2 point, pivot, place, arrow;
    };
    const char *beside = "{}", *above = R"({"useVerticalHint": true, "verticalForAllCases": true})";
    // The screen measures 1280 by 720, so the finger at {0, 0} is at {-640, -360} from the middle,
    // and a gap of 8 each way gives {-632, -352}. The pivot picks the side the panel grows to: {0,
    // 0} at the lower left, {1, 1} at the upper right. At half height there is no vertical gap.
    for (const Case& c : {Case{"lower left", beside, {0, 0}, {0, 0}, {-632, -352}, {-2.5f, 22.8f}},
                          Case{"upper right", beside, {1280, 720}, {1, 1}, {632, 352}, {0, -22.8f}},
                          Case{"half way up", beside, {320, 360}, {0, 0.5f}, {-312, 0}, {-2.5f, 0}},
                          Case{"above", above, {640, 100}, {0.5f, 0}, {8, -252}, {0, -22.8f}},
                          Case{"below", above, {640, 620}, {0.5f, 1}, {8, 252}, {0, 22.8f}}}) {
        SCOPED_TRACE(c.name);
        // One hint serves all cases, and a field missing from the JSON keeps its value, so the
        // cases without fields must come before those that turn the vertical placement on.
        if (!hint) Begin();
        Fill(*hint, c.fields);
        ShowAt(c.point);
        EXPECT_EQ(panel->Pivot(), c.pivot);
        const Vec3 place = panel->GetObject().LocalPosition();
        EXPECT_NEAR(place.x, c.place.x, 0.01);
        EXPECT_NEAR(place.y, c.place.y, 0.01);
        EXPECT_EQ(arrow->AnchoredPosition(), c.arrow);
        hint->Close();
        Release();
    }
}

TEST_F(HintTest, StaysOnTheScreen) {
    Begin();
    auto& screen = hint->GetObject().Add<Rect>();
    // Stretches the hint's own rect over its whole parent.
    screen.SetAnchors({0, 0}, {1, 1});
    screen.SetSizeAgainstAnchors({0, 0});
    panel->SetSize({1000, 100});
    // From 320 the panel would start at -320 + 8 = -312 and end at 688, which is 48 beyond the
    // right edge at 640, so it moves to -360. From 960 the same happens mirrored.
    for (const auto& [x, place] : {std::pair(320.0f, -360.0f), std::pair(960.0f, 360.0f)}) {
        ShowAt({x, 360});
        EXPECT_NEAR(panel->GetObject().LocalPosition().x, place, 0.01);
        hint->Close();
        Release();
    }
}

TEST_F(HintTest, TheNextTapClosesIt) {
    Begin();
    ShowAt({100, 100});
    Step(50);
    EXPECT_TRUE(hint->IsOpened());
    // Lifting the finger that was down when the hint appeared doesn't count. The hint closes when
    // the next finger is lifted, not when it is pressed.
    Release();
    EXPECT_TRUE(hint->IsOpened());
    input.Press(0, {900, 500});
    Step(5);
    EXPECT_TRUE(hint->IsOpened());
    Release();
    EXPECT_FALSE(hint->IsOpened());
}

TEST_F(HintTest, TheSameTargetClosesIt) {
    Begin();
    SceneObject &oven = SceneObject::Create("oven", &canvas), &mill = SceneObject::Create("mill", &canvas);
    oven.Add<Rect>(), mill.Add<Rect>();
    GUIController::ShowHint(&oven, {});
    // Another target keeps the hint open, and only a repeated one closes it. Closing also forgets
    // the target, so the last call opens it again.
    GUIController::ShowHint(&mill, {});
    EXPECT_TRUE(hint->IsOpened());
    GUIController::ShowHint(&mill, {});
    EXPECT_FALSE(hint->IsOpened());
    GUIController::ShowHint(&mill, {});
    EXPECT_TRUE(hint->IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
