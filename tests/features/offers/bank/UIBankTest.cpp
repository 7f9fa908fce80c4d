/*
 * Tests the bank window: which goods it lists for a currency, how it opens when a payment falls
 * short, and how it presents a special offer. The fixture builds the whole window from JSON, and
 * the tests open it through GUIController or Payment. Clicks start purchases that stay open in the
 * scripted store until Answer() pays them.
 */
#include "engine/canvas/widgets/Button.h"
#include "items/payment/Payment.h"
#include "offers/bank/BankWidgets.h"
#include "offers/bank/UIBank.h"
#include "offers/special/SpecialOffers.h"
#include "offers/TestOffers.h"

namespace Tolvar::SDK {

namespace {

class UIBankTest : public testing::Test, public TestOffers {
protected:
    // A prefab's tag is the id of the goods it shows: 3 is the chest, 1 the pouch and 0 the purse.
    // The goods with id 2 have no prefab, so they stay off the page. The start delay of 999 keeps
    // the special offer away until a test takes it.
    UIBankTest()
        : TestOffers(
              R"({"name": "rotation", "components": [{"type": "SpecialOffers", "offerStartDelay": 999, "Offers": [)" +
              Offer("a", R"("BaseTag": "chest")") + R"(]}]},
        {"name": "bank", "components": [{"type": "OffersPanel", "offerObject": "#offer"},
            {"type": "UIBank", "items": "#list", "titleText": "#title", "badges": [{"badge": "tab", "key": ["chest"]}], "pages": [
                {"pageName": 0, "itemId": 1, "prefabs": [{"tag": 3, "Prefab": "card"}, {"tag": 1, "Prefab": "card"}]},
                {"pageName": 1, "itemId": 0, "prefabs": [{"tag": 0, "Prefab": "card"}], "button": "#tab", "extraElements": ["#extra"]}]}],
         "children": [)" +
              Labels({"title"}) + R"(
            {"name": "extra", "key": "extra"}, {"template": "tab", "name": "tab", "key": "tab"},
            {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "#entry"}]},
            {"active": false, "components": [{"type": "Button"}, {"type": "Label", "key": "count"},
                {"type": "BankItem", "key": "entry", "countText": "#count", "priceText": "#price", "bg": "#bg",
                 "bagePlace": "#badge", "adsSticker": "#sticker", "addItemsList": "#more"}],
             "children": [)" +
              Labels({"price"}) + R"({"name": "bg", "key": "bg"}, {"name": "badge", "key": "badge"},
                {"name": "sticker", "key": "sticker"}, {"name": "more", "components": [{"type": "GUIList", "key": "more", "prefab": "card"}]}]},
            {"name": "offer", "key": "offer", "components": [{"type": "Button", "key": "buy"},
                {"type": "OfferItem", "newPriceText": "#new", "oldPriceText": "#old", "offerNameText": "#name", "buyButton": "#buy",
                 "offerSaleCountText": "#sale", "countText": "#amount", "typeImage": "#type", "rewards": "#extras"}],
             "children": [)" +
              Labels({"new", "old", "name", "sale", "amount"}) + R"({"components": [{"type": "Image", "key": "type"}]},
                {"name": "extras", "components": [{"type": "GUIList", "key": "extras", "prefab": "card"}]}]}]})") {}

    /// Lists the entries by their counts, with "+" for extra items, "!" for a badge and "*" for a sticker.
    std::string Entries() {
        Step(32);
        std::string text;
        for (const Ref<BankItem>& entry : Part<GUIList>("bank/list").Items<BankItem>()) {
            const SceneObject& object = entry->GetObject();
            EXPECT_EQ(object.Child("bg")->Children().size(), 1u);
            text += entry->Find<Label>()->Text() + std::string(object.Child("more")->Find<GUIList>()->Count(), '+') +
                    std::string(object.Child("badge")->Children().size(), '!') +
                    (object.Child("sticker")->IsActive() ? "* " : " ");
        }
        return text;
    }

    UIBank& bank = Part<UIBank>("bank");
};

TEST_F(UIBankTest, ListsThePageOfTheRequestedCurrencyAndSellsItsEntries) {
    GUIController::ShowBank(5);
    EXPECT_FALSE(bank.IsOpened()) << "no page sells wood";
    GUIController::ShowBank(1, GUIController::AdsSticker::Shown);
    // The pouch gives 10 gems. The chest gives 50 plus wood, which counts as one extra item, and
    // has the badge. The order doesn't follow the prefabs, which name the chest first.
    EXPECT_EQ(Entries(), "10* 50+!* ");
    EXPECT_FALSE(IsShown("bank/extra") || IsShown("bank/offer"));
    Part<Button>("bank/tab").Click();
    EXPECT_EQ(Entries(), "100* ");
    EXPECT_TRUE(IsShown("bank/extra"));
    bank.Close();

    // The player has no gems, so paying 5 opens the bank at the gem page. The stickers asked for
    // earlier are gone after the close.
    Payment::Pay(*Some("gem", 5), {}, {}, "test");
    EXPECT_EQ(Entries(), "10 50+! ");
    Part<GUIList>("bank/list")[1]->Find<Button>()->Click();
    // The window closes on the click, before the store has answered.
    EXPECT_FALSE(bank.IsOpened());
    store.Answer();
    EXPECT_EQ(Count("gem"), 50);
}

TEST_F(UIBankTest, StaysUntouchedWhenItMayNotOpen) {
    bank.CanOpen.Add(&bank, [] { return false; });
    GUIController::ShowBank(1);
    // Checks the object's own flag, as the bank around it is closed. Opening the gem page would
    // have switched the extra element off.
    EXPECT_TRUE(interface->Descendant("bank/extra")->IsActive());
    EXPECT_EQ(Entries(), "");
}

TEST_F(UIBankTest, ShowsTheSpecialOfferUntilItIsBought) {
    Part<SpecialOffers>("rotation").TakeOffer();
    Payment::Pay(*Some("coin", 5), {}, {}, "test");
    EXPECT_FALSE(bank.IsOpened()) << "the offer has coins, so its own window answers";

    Payment::Pay(*Some("gem", 5), {}, {}, "test");
    Step(3);
    ASSERT_TRUE(IsShown("bank/offer"));
    // The offer costs 6.99 against 9.99 for its base, the chest: 1 - 6.99 / 9.99 is about 0.30.
    EXPECT_EQ(Text("bank/offer/sale"), "-30%");
    EXPECT_EQ(Cards("bank/offer/extras"), "wood 1");
    Part<Button>("bank/offer").Click();

    // Changes the shown goods while the first purchase is still open. The answer must pay out the
    // goods that were clicked, with 7 coins, and not "b" with 8.
    Part<OfferItem>("bank/offer").SetOfferInfo(GoodsController::GetByID("b"), GoodsController::GetByID("free"));
    EXPECT_EQ(Cards("bank/offer/extras"), "");
    store.Answer();
    Step(2);
    EXPECT_EQ(Count("coin"), 7);
    EXPECT_FALSE(IsShown("bank/offer"));
}

}  // namespace

}  // namespace Tolvar::SDK
