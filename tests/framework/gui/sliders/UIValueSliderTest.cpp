/*
 * Checks the slider that shows a count against a maximum as a bar and a text, together with its
 * variants for time and for stages. AddSlider() connects every slider to the same bar and label
 * and counts the finished animations. SetInstant() and Init() show a value directly, while Set()
 * counts towards it over the following steps, so tests of Set() step the engine before reading the
 * final text.
 */
#include "gui/sliders/UIValueSlider.h"

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/TestLists.h"
#include "gui/sliders/SliderKinds.h"
#include "gui/sliders/UIMultistageItem.h"
#include "gui/sliders/UIMultistageSlider.h"
#include "gui/sliders/UITimeSlider.h"

namespace Tolvar::SDK {
namespace {

class UIValueSliderTest : public GUITest {
protected:
    template<class T = UIValueSlider>
    T& AddSlider(ValueMap fields = {}) {
        // Made a Ref to the base class Slider, since the bar is an AnchorSlider and the field is
        // not tied to that kind.
        fields.Set("Slider", Ref<Slider>(&bar));
        fields.Set("Count", Ref(&text));
        T& slider = Fill(Add<T>("slider", root), fields);
        slider.OnAnimationFinish.Add(&root, [this] { ++finished; });
        return slider;
    }

    AnchorSlider& bar = Add<AnchorSlider>("bar", root);
    Label& text = Add<Label>("text", root);
    int finished = 0;
};

TEST_F(UIValueSliderTest, ShowsACountAgainstAMaximum) {
    struct Case {
        const char* name;
        ValueMap fields;
        double value, maximum;
        float share;
        const char* text;
    };
    const ValueMap patterns{{"usePatterns", true}, {"normalMode", "{0} of {1}"}, {"fullMode", "all {1}"}};
    for (const Case& c :
         {Case{"plain", {}, 35, 100, 0.35f, "35/100"}, Case{"no maximum", {}, 7, 0, 1, "7"},
          Case{"pattern", patterns, 99, 100, 0.99f, "99 of 100"}, Case{"full", patterns, 100, 100, 1, "all 100"},
          Case{"short from a number on", {{"minShort", 5'000'000}}, 4'999'999.7, 5'000'000, 1, "4999999/5M"},
          Case{"in full", {{"shortForm", false}}, 2'500'000, 10'000'000, 0.25f, "2500000/10000000"}}) {
        SCOPED_TRACE(c.name);
        AddSlider(c.fields).SetInstant(c.value, c.maximum);
        EXPECT_NEAR(bar.Value(), c.share, 0.001f);
        EXPECT_EQ(text.Text(), c.text);
    }
}

TEST_F(UIValueSliderTest, CountsThereAndTellsOnce) {
    UIValueSlider& slider = AddSlider();
    slider.SetInstant(0, 100);
    slider.Set(50);  // within 0.325 s
    // Ten steps are roughly half of the 0.325 s, so the value must be on its way between 0 and 50.
    // Twenty more steps pass the end.
    engine.Step(10);
    EXPECT_GT(slider.Value(), 15);
    EXPECT_LT(slider.Value(), 35);
    engine.Step(20);
    EXPECT_EQ(text.Text(), "50/100");
    EXPECT_EQ(finished, 1);
    slider.Set(80);
    engine.Step(5);
    slider.Set(20);
    // Init() breaks off the running count and shows 60. The broken count must not be told as
    // finished, so the total stays at 1 even after 40 more steps.
    slider.Init(60);
    engine.Step(40);
    EXPECT_EQ(text.Text(), "60/100");
    EXPECT_EQ(finished, 1);
}

TEST_F(UIValueSliderTest, AChangeWhileItIsHiddenIsSeenLater) {
    UIValueSlider& slider = AddSlider();
    slider.SetInstant(50, 100);
    slider.GetObject().SetActive(false);
    // The rise is kept while the slider is hidden: on return the old 50 is still shown, and the
    // count to 80 starts from there.
    slider.Set(80);
    slider.GetObject().SetActive(true);
    EXPECT_EQ(text.Text(), "50/100");
    engine.Step(10);
    // Hiding in the middle of the count ends it, and the end is told right then, as no later step
    // would do it.
    slider.GetObject().SetActive(false);
    EXPECT_EQ(finished, 1) << "listeners of the end must not wait any longer";
    // This time the new value is there as soon as the slider returns, with no steps in between.
    slider.Set(20);
    slider.GetObject().SetActive(true);
    EXPECT_EQ(text.Text(), "20/100");
    slider.SetMax(40);
    EXPECT_EQ(text.Text(), "20/40");
    slider.GetObject().SetActive(false);
    slider.Set(20, 60);
    slider.GetObject().SetActive(true);
    EXPECT_EQ(text.Text(), "20/60");
}

TEST_F(UIValueSliderTest, TimeFillsTheBar) {
    auto& slider = AddSlider<UITimeSlider>();
    // The value is the time left, so the bar shows the part that has passed: 1 - 15 / 60 = 0.75.
    // With no duration at all it is full.
    slider.SetInstant(15, 60);
    EXPECT_EQ(bar.Value(), 0.75f);
    slider.SetInstant(15, 0);
    EXPECT_EQ(bar.Value(), 1);
}

TEST_F(UIValueSliderTest, MarksStandAtTheirStages) {
    auto& mark = AddTemplate<UIMultistageItem>("mark", {20, 20});
    auto& label = Add<Label>("text", mark.GetObject());
    Fill(mark, {{"count", Ref(&label)}, {"actionButton", Ref(&mark.GetObject().Add<Button>())}});
    Rect& track = Add("track", root, {}, {400, 40});
    auto& marks = Fill(track.GetObject().Add<GUIList>(), {{"prefab", Ref<GUIItem>(&mark)}});
    auto& slider = AddSlider<UIMultistageSlider>({{"delimiterList", Ref(&marks)}});
    slider.SetInstant(1499.9, 6000);
    // The shares become stages of the maximum: 0.25 * 6000 = 1500 and 0.5 * 6000 = 3000. The share
    // 1.5 lies beyond the bar, and its mark falls back to stage 0.
    slider.SetStageShares({0.25f, 0.5f, 1.5f});
    std::string seen;
    const auto look = [&] {
        seen.clear();
        for (const auto& item : marks.Items<UIMultistageItem>()) {
            // Local positions count from the middle of the 400 wide track, so adding 200 measures
            // from its left end: 1500 / 6000 * 400 = 100.
            const auto place = static_cast<int>(item->GetObject().LocalPosition().x + 200);
            seen += item->GetObject().FindBelow<Label>()->Text() + " at " + std::to_string(place);
            seen += item->Mode() == UIMultistageItem::ItemMode::Completed ? " done, " : ", ";
        }
        return seen;
    };
    EXPECT_EQ(look(), "1,500 at 100, 3,000 at 200, 0 at 0 done, ");
    slider.Set(3000);
    // The marks follow the moving value, not its target: after five steps the first one is still
    // open. At the end 3000 completes the mark at exactly 3000 too.
    engine.Step(5);
    EXPECT_EQ(look(), "1,500 at 100, 3,000 at 200, 0 at 0 done, ");
    engine.Step(40);
    EXPECT_EQ(look(), "1,500 at 100 done, 3,000 at 200 done, 0 at 0 done, ");

    double clicked = 0;
    slider.OnDelimiterClicked.Add(&root, [&](SceneObject&, double stage) { clicked += stage; });
    // Switching the slider off and on must neither lose the click handler nor add it twice, which
    // would make the sum 6000.
    slider.GetObject().SetActive(false);
    slider.GetObject().SetActive(true);
    marks[1]->Find<Button>()->Click();
    EXPECT_EQ(clicked, 3000);
    // With a maximum of 0 a stage has no place on the bar, so the single mark left stands at 0.
    slider.SetMax(0);
    slider.SetStages({5});
    EXPECT_EQ(look(), "0 at 0 done, ");
}

}  // namespace
}  // namespace Tolvar::SDK
