/*
 * Checks how a payment that the player can't cover turns into a dialog selling the missing items
 * for gems. A test starts a payment, reads the dialog's text, changes the stock or presses the
 * button, then checks which callback was noted and what is left in the inventory. TakeHeard
 * empties the notes, so each check sees only what came since the one before.
 */
#include "hud/dialogs/NeedResourcePreset.h"

#include "hud/dialogs/TestDialog.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {
namespace {

/// A gem is worth 100 coins.
class NeedResourcePresetTest : public testing::Test, public TestDialog {
protected:
    NeedResourcePresetTest()
        : TestDialog(R"({"components": [{"type": "NeedResourcePreset", "buttonDefaultText": "buy"}]})") {
        Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"-({"coinToGems": {"1": "ceil(V / 100)"}})-");
        Add("gem", 50);
    }

    void Pay(const ItemList& price) { Payment::Pay(price, Note("paid"), Note("declined"), "test"); }
    std::string Missing() const {
        const std::string text = Read();
        // The labels are joined by " | ", so the items stand between the first two bars: "Title |
        // wood x5 | buy" gives "wood x5". Without a second bar, substr takes the rest of the text.
        const size_t begin = text.find("| "), end = text.find(" | ", begin + 2);
        return begin == std::string::npos ? "" : text.substr(begin + 2, end - begin - 2);
    }
    void Buy() { Press(Language::Get("buy")); }
};

TEST_F(NeedResourcePresetTest, SellsWhatIsMissing) {
    Add("wood", 3);
    Pay({Some("wood", 5), Some("bread", 1)});
    EXPECT_EQ(Missing(), "wood x2, bread x1");
    Dialog().Close();
    EXPECT_EQ(TakeHeard(), "declined; ");
    Pay({Some("wood", 5)});
    Buy();
    EXPECT_EQ(TakeHeard(), "paid; ");
    // The two missing wood cost 5 gems after rounding up. Together with the three already owned
    // they are then spent on the payment, so no wood remains.
    EXPECT_EQ(Count("gem"), 45);
    EXPECT_EQ(Count("wood"), 0);
}

TEST_F(NeedResourcePresetTest, GoesAlongWithTheInventory) {
    Pay({Some("wood", 5)});
    Add("bread", 1);
    EXPECT_EQ(Missing(), "wood x5");
    Add("wood", 2);
    EXPECT_EQ(Missing(), "wood x3");
    // The fifth wood completes the price, so the dialog closes and the payment takes all five
    // without a press.
    Add("wood", 3);
    EXPECT_EQ(Read(), "");
    EXPECT_EQ(TakeHeard(), "paid; ");
    EXPECT_EQ(Count("wood"), 0);
    EXPECT_EQ(Count("gem"), 50) << "nothing was bought";
    Add("wood", 5);
    EXPECT_EQ(Count("wood"), 5);
}

TEST_F(NeedResourcePresetTest, DeclinesWhatNobodySeesAnyMore) {
    Pay({Some("wood", 5)});
    Add("wood", 1);
    EXPECT_EQ(TakeHeard(), "") << "the same payment, shown anew";
    // The payment's dialog loses its place to this one, which declines the payment at once.
    GUIController::ShowDialog("News", {GUIController::AddTextLabel("It rains")}, Note("cancel"));
    EXPECT_EQ(TakeHeard(), "declined; ");
    EXPECT_EQ(Read(), "News | It rains");
    Add("wood", 4);
    EXPECT_EQ(Count("wood"), 5) << "nobody pays any more";
    Dialog().Close();
    EXPECT_EQ(TakeHeard(), "cancel; ");

    Pay({Some("bread", 1)});
    Pay({Some("wood", 6)});
    EXPECT_EQ(TakeHeard(), "declined; ");
    Buy();
    EXPECT_EQ(TakeHeard(), "paid; ");

    // While this handler refuses every window, the payment has no way to ask and is declined
    // within the call.
    const Token veto = WindowBase::CanOpenGlobal.Add(&Items(), [](WindowBase&) { return false; });
    Pay({Some("bread", 1)});
    EXPECT_EQ(TakeHeard(), "declined; ") << "it can't even be asked";
    Add("bread", 1);
    EXPECT_EQ(Count("bread"), 1);
}

TEST_F(NeedResourcePresetTest, OffersAVideoForWhatIsCheapEnough) {
    Fill(*Scenes::FindFirst<NeedResourcePreset>(), R"({"useAdLimitations": true, "maxPriceForAd": 2})");
    std::string offered;
    GUIController::CallDialog.Add(&Items(), [&](const GUIController::DialogRequest& shown) {
        offered.clear();
        for (const GUIController::Element& element : shown.elements) {
            const auto* video = dynamic_cast<const GUIController::ButtonVideo*>(element.Get());
            if (video != nullptr) offered = Names({video->Item});
        }
    });
    Pay({Some("wood", 3)});
    EXPECT_EQ(offered, "");
    // Wood is still too dear for a video, so bread is offered, and just one of the two missing.
    Pay({Some("wood", 3), Some("bread", 2)});
    EXPECT_EQ(offered, "bread x1");
}

TEST_F(NeedResourcePresetTest, StopsBuyingWhatHasArrived) {
    // Unlike Pay, this only fills up the stock: the five wood stay with the player afterwards.
    Payment::PurchaseShortage({Some("wood", 5)}, Note("bought"), Note("declined"), "test");
    Add("wood", 1);
    EXPECT_EQ(Missing(), "wood x4");
    Add("wood", 4);
    EXPECT_EQ(TakeHeard(), "bought; ");
    EXPECT_EQ(Count("wood"), 5);
    EXPECT_EQ(Count("gem"), 50);
}

}  // namespace
}  // namespace Tolvar::SDK
