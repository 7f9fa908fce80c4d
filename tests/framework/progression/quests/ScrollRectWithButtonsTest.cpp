/*
 * Scrolls a strip with its "next" button and checks that a button is hidden when there is nothing
 * left to scroll on its side. The view's position is read as a fraction, from 0 at the start to 1
 * at the end.
 */
#include "progression/quests/ScrollRectWithButtons.h"

#include "engine/canvas/widgets/ScrollView.h"
#include "gui/controls/HoldableButton.h"
#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

TEST(ScrollRectWithButtons, ScrollsWhileHeldAndHidesTheButtonAtTheEnd) {
    TestItemGui test;
    auto& next = test.Part<HoldableButton>("#next");
    auto& previous = test.Part<HoldableButton>("#previous");
    SceneObject& strip =
        test.Add<ScrollRectWithButtons>(R"({"nextButton": "#next", "previousButton": "#previous"})").GetObject();
    test.Fill(*strip.Find<Rect>(), R"({"size": [100, 50]})");
    Rect& content = SceneObject::Create("content", &strip).Add<Rect>();
    // The content is 125 wide in a strip of 100, which leaves 25 to scroll.
    test.Fill(content, R"({"size": [125, 50]})");
    ScrollView& view = strip.Add<ScrollView>();
    view.SetContent(&content);
    strip.SetActive(true);
    test.Step(2);
    EXPECT_FALSE(previous.GetObject().IsActive());

    next.onPress.Raise();
    // Released at once, yet the tap still scrolls, by about 0.4 x 25 = 10. That is between the two
    // ends, so both buttons show.
    next.onRelease.Raise();
    test.Step(5);
    EXPECT_NEAR(view.Position().x, 0.4f, 0.03f);
    EXPECT_TRUE(previous.GetObject().IsActive() && next.GetObject().IsActive());

    next.onPress.Raise();
    // This time the button stays held, and the scrolling must stop at the end, at 1.
    test.Step(5);
    EXPECT_NEAR(view.Position().x, 1, 0.001f);
    EXPECT_FALSE(next.GetObject().IsActive());
}

}  // namespace
}  // namespace Tolvar::SDK
