/*
 * Checks how the main display slides its panels in and out as named parts of the interface are
 * hidden, and how a fitter keeps things within the screen's safe area. Begin builds a display with
 * one panel and a given set of rules. After then hides a set of parts, lets the movement finish
 * and returns the panel's place, so a test reads as a series of hidden sets and resulting
 * positions.
 */
#include "hud/display/UIMainInterface.h"

#include "engine/canvas/Rect.h"
#include "engine/input/Screen.h"
#include "gui/windows/TestWindows.h"
#include "hud/display/ScreenSafeAreaFitter.h"

namespace Tolvar::SDK {
namespace {

/// A display with one panel, which stands at 10 and hides at 110.
class DisplayTest : public testing::Test, public TestWindows {
protected:
    void Begin(const std::string& rules) {
        SceneObject& display = SceneObject::Create("display", &canvas);
        // The display stays inactive until its fields are read and the parts A, B and C are
        // declared, so it starts up with its rules in place.
        display.SetActive(false);
        SceneObject& object = SceneObject::Create("panel", &display);
        panel = &object.Add<Rect>();
        panel->SetAnchoredPosition({10, 0});
        auto& main = display.Add<UIMainInterface>();
        struct Context final : FieldContext {
            // Every reference leads to the panel, the only one the JSON uses.
            Object* Find(std::string_view, const Type&) override { return panel.Get(); }
            Ref<Rect> panel;
        } context;
        context.panel = panel;
        ReadFields(
            main,
            *Json::Read(R"({"tweeners": [{"Transform": "#panel", "HiddenAnchoredPosition": [110, 0], )" + rules + "}]}")
                 .Map(),
            context);
        TestWindows::Begin(R"({"uiParts": ["A", "B", "C"]})");
        display.SetActive(true);
    }
    /// Where it is a little more than a second after these parts were hidden, and no others.
    float After(GUIManager::Parts hidden) {
        // A new call under the same name replaces the set from the one before, so After({}) shows
        // everything again.
        GUIManager::UIHide("test", std::move(hidden));
        Step(80);
        return panel->AnchoredPosition().x;
    }

    Ref<Rect> panel;
};

TEST_F(DisplayTest, APanelGoesWithItsParts) {
    Begin(R"("ShowIf": ["A", "B"], "ShowIfMode": "All")");
    EXPECT_FLOAT_EQ(After({"C"}), 10);
    // In mode "All" one hidden part is enough to send the panel away. In mode "Any", tested next,
    // it stays as long as either part is shown.
    EXPECT_FLOAT_EQ(After({"A"}), 110);
    EXPECT_FLOAT_EQ(After({"B"}), 110);
    EXPECT_FLOAT_EQ(After({}), 10);
}

TEST_F(DisplayTest, OrWithAnyOfThem) {
    Begin(R"("ShowIf": ["A", "B"], "ShowIfMode": "Any")");
    EXPECT_FLOAT_EQ(After({"A"}), 10);
    EXPECT_FLOAT_EQ(After({"A", "B"}), 110);
}

TEST_F(DisplayTest, AnotherPartKeepsItAway) {
    Begin(R"("ShowIf": ["A"], "HideIf": ["C"])");
    EXPECT_FLOAT_EQ(After({"C"}), 10);
    EXPECT_FLOAT_EQ(After({}), 10) << "the other part alone doesn't move it";
    EXPECT_FLOAT_EQ(After({"A"}), 110);
    // A is back, but C is shown and blocks the return. The panel comes back only once A is shown
    // and C hidden, as in the last check.
    EXPECT_FLOAT_EQ(After({}), 110);
    EXPECT_FLOAT_EQ(After({"A", "C"}), 110);
    EXPECT_FLOAT_EQ(After({"C"}), 10);
}

TEST_F(DisplayTest, TurnsBackOnItsWay) {
    Begin(R"("ShowIf": ["A"])");
    GUIManager::UIHide("test", {"A"});
    Step(20);
    const float place = panel->AnchoredPosition().x;
    EXPECT_TRUE(place > 20 && place < 110) << place;
    GUIManager::UIReset("test");
    Step(3);
    EXPECT_LT(panel->AnchoredPosition().x, place);
    // After three steps the panel is nearer to its place but not yet there, so it turned round
    // where it was and didn't jump.
    EXPECT_GT(panel->AnchoredPosition().x, 20);
}

TEST_F(DisplayTest, IsAwayWhenSwitchedOffOnItsWay) {
    Begin(R"("ShowIf": ["A"])");
    GUIManager::UIHide("test", {"A"});
    Step(20);
    panel->GetObject().Parent()->SetActive(false);
    // No step follows the switch, so the panel has to be put at its hidden place at once and not
    // be left half way.
    EXPECT_FLOAT_EQ(panel->AnchoredPosition().x, 110);
}

TEST_F(DisplayTest, StaysOffTheCornersOfTheScreen) {
    Screen::Resize({1080, 2400});
    // The second pair is a size, not a corner. The area reaches from 80 to 80 + 2200 = 2280 of
    // 2400, which gives the anchors 80 / 2400 = 0.0333 and 2280 / 2400 = 0.95 expected below.
    Screen::SetSafeArea(Rectangle{{0, 80}, {1080, 2200}});
    Begin(R"("ShowIf": [])");
    SceneObject &whole = SceneObject::Create("whole", &canvas), &window = Add().GetObject();
    SceneObject& display = UIMainInterface::MainInterface->GetObject();
    whole.SetActive(false);
    whole.Add<Rect>();
    auto& fitter = whole.Add<ScreenSafeAreaFitter>();
    struct Context final : FieldContext {
        Object* Find(std::string_view reference, const Type&) override {
            // An unknown reference makes at() throw and so fails the test.
            return targets.at(std::string(reference)).Get();
        }
        std::map<std::string, Ref<Object>> targets;
    } context;
    context.targets = {
        {"#panel", panel}, {"#window", window.Find<WindowBase>()}, {"#display", UIMainInterface::MainInterface}};
    ReadFields(
        fitter,
        *Json::Read(R"({"rectTransformsToResize": ["#panel"], "windowsToResize": ["#window"], "link": "#display"})")
             .Map(),
        context);
    // The three reach the fitter by different fields: the panel and the window through the two
    // lists, the display through "link".
    const std::array fitted{panel.Get(), &window.FindOrAdd<Rect>(), &display.FindOrAdd<Rect>()};
    whole.SetActive(true);
    for (const Rect* rect : fitted) {
        EXPECT_NEAR(rect->LowerAnchor().y, 0.0333, 0.0001);
        EXPECT_NEAR(rect->UpperAnchor().y, 0.95, 0.0001);
    }
    // The screen's state is static and would outlast this test.
    Screen::SetSafeArea();
}

}  // namespace
}  // namespace Tolvar::SDK
