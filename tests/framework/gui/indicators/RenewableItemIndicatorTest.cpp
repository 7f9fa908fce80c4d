/*
 * Follows one renewable item through its indicator: the count and timer text, a flight of pieces
 * towards the counter, and the purchase request. TestRenewable supplies the items and the passing
 * of time, and two plain labels receive the text.
 */
#include "gui/indicators/RenewableItemIndicator.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "items/regeneration/TestRenewable.h"

namespace Tolvar::SDK {
namespace {

// The object stays inactive until both fills are done, so the indicator first wakes with its item
// and labels in place. The labels are live objects and go in as Refs, which the JSON text can't
// express.
RenewableItemIndicator& AddRenewableIndicator(const char* item, Label& count, Label& time) {
    SceneObject& object = SceneObject::Create("indicator");
    object.SetActive(false);
    auto& indicator = object.Add<RenewableItemIndicator>();
    TestItems::Fill(indicator, fmt::format(R"({{"item": "items#{}", "buyMethodTag": "refill"}})", item));
    FieldContext context;
    ReadFields(indicator, {{"label", Ref(&count)}, {"timeText", Ref(&time)}}, context);
    object.SetActive(true);
    return indicator;
}

TEST(RenewableItemIndicator, ShowsTheCountAndTheTimeAndSellsWhatIsMissing) {
    TestRenewable test;
    Label &count = SceneObject::Create("count").Add<Label>(), &time = SceneObject::Create("time").Add<Label>();
    RenewableItemIndicator& indicator = AddRenewableIndicator("candy", count, time);
    // Shares the labels with the candy indicator but switches itself off, so the text below must
    // come from candy.
    const RenewableItemIndicator& unused = AddRenewableIndicator("wood", count, time);
    test.CountAfter(10);
    EXPECT_FALSE(unused.GetObject().IsActive());
    EXPECT_EQ(count.Text() + ' ' + time.Text(), "2 04:50");

    test.Reload();
    test.Add("candy", 3);
    EXPECT_EQ(count.Text() + ' ' + time.Text(), "5 " + Language::Get("max"));

    indicator.AnimationStart("flight", 5, 3);
    indicator.AnimationStep("flight");
    EXPECT_EQ(count.Text(), "5");
    // Spent between the first and second of three pieces. The flight was started towards 5, yet
    // its last steps must end on the real count, 4.
    test.Add("candy", -1);
    for (int i = 0; i < 2; ++i) indicator.AnimationStep("flight");
    EXPECT_EQ(count.Text(), "4") << "a flight must not undo what was spent during it";
    test.Add("candy", 1);

    double offered = 0;
    // Shows what amount Buy asks for. The variable starts at 0, so a Buy that never got here would
    // fail the check.
    Payment::AddBankInterceptor(Payment::BankInterceptor(&count, [&](int, double amount) {
        offered = amount;
        return true;
    }));
    indicator.Buy();
    EXPECT_EQ(offered, 1);
}

}  // namespace
}  // namespace Tolvar::SDK
