/*
 * Tests how a counter writes its numbers into the label beside it. A helper steps the engine and
 * collects the texts that appear, and the tests compare that list with the expected count. The
 * same counter is used throughout, so a list may begin with the text left by the count before it.
 */
#include "presentation/animators/CounterTextAnimated.h"

#include "engine/canvas/Label.h"
#include "presentation/BuiltObjects.h"

namespace Tolvar::SDK {
namespace {

using Counters = BuiltObjects;

TEST_F(Counters, CountUpInTheirLabels) {
    SceneObject& reward = Build(
        R"({"components": [{"type": "Rect"}, {"type": "Label"}, {"type": "CounterTextAnimated", "round": false}]})");
    CounterTextAnimated& counter = *reward.Find<CounterTextAnimated>();
    const Label& label = *reward.Find<Label>();
    int calls = 0;
    const auto seen = [&] {
        std::vector<std::string> texts;
        for (int i = 0; i < 100; ++i) {
            Step();
            // Empty and repeated texts are left out, so a number that stays for several frames is
            // listed once.
            if (!label.Text().empty() && (texts.empty() || texts.back() != label.Text())) texts.push_back(label.Text());
        }
        return texts;
    };
    counter.Set(0, 3, Action<Label&>(&reward, [&](Label&) { calls += 100; }));
    counter.Set(0, 3, Action<Label&>(&reward, [&](Label& text) { calls += &text == &label; }));
    EXPECT_THAT(seen(), testing::ElementsAre("0", "1", "2", "3"));
    // The second Set replaced the first with its callback, which would have added 100.
    EXPECT_EQ(calls, 1);

    counter.Set(0, 6500);
    const std::vector<std::string> hundreds = seen();
    EXPECT_EQ(hundreds.size(), 1 + 65 + 1) << "the 3 from before, then from 0 to 6400, then the end";
    EXPECT_EQ(hundreds.back(), "6500");

    counter.CountTo(6502);
    EXPECT_THAT(seen(), testing::ElementsAre("6500", "6501", "6502"));

    counter.Set(10, 3);
    // There is no counting down: the end appears at once, without 10 or the numbers between.
    EXPECT_THAT(seen(), testing::ElementsAre("6502", "3"));
    counter.Set(0, 3);
    counter.SetWithoutAnimation(8);
    EXPECT_THAT(seen(), testing::ElementsAre("8"));

    SceneObject& hidden = Build(
        R"({"active": false, "components": [{"type": "Rect"}, {"type": "Label"}, {"type": "CounterTextAnimated"}]})");
    hidden.Find<CounterTextAnimated>()->SetWithoutAnimation(5);
    // An inactive counter has to write its label without a frame.
    EXPECT_EQ(hidden.Find<Label>()->Text(), "5");
}

}  // namespace
}  // namespace Tolvar::SDK
