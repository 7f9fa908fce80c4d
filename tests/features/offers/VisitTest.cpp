/*
 * Checks that a visit to another player's town leaves the own town intact, whichever way the visit
 * ends. The tests run twice, once going home and once killed and started again from the stored
 * profile. They prepare the own town, call Visit(), let time pass or a payment arrive, and compare
 * after EndVisit(). What must survive a kill has to be saved before it, by the test or by the code
 * under test.
 */
#include "items/goods/PlayerValue.h"
#include "items/regeneration/RenewableItemManager.h"
#include "offers/moneybox/MoneyBox.h"
#include "offers/special/SpecialOffers.h"
#include "offers/special/UISpecialOffer.h"
#include "offers/TestOffers.h"

namespace Tolvar::SDK {

namespace {

/// A player with candy that comes back every 300 seconds, a money box, a special offer from level 2 on, and a host to
/// visit, who has the same things in other states.
class VisitTest : public testing::TestWithParam<bool>, protected TestOffers {
protected:
    VisitTest()
        : TestOffers(R"({"name": "renewables", "components": [{"type": "RenewableItemManager", "items": [
                {"type": "RenewableItem", "item": "items#candy", "startCount": 2, "maxCount": 10, "cooldown": 300}]}]},
            {"name": "box", "components": [{"type": "MoneyBox", "settings": [
                {"bundle": "box", "spendingFilter": )" +
                     std::string(Anybody) + R"(, "itemId": 1, "maxCount": 100}]}]},
            {"name": "rotation", "components": [{"type": "SpecialOffers", "offerStartDelay": 0,
                "Conditions": {"type": "UnlockConditionLevel", "requiredLevel": 2}, "Offers": [)" +
                     Offer("a") + R"(]}]},
            {"name": "button", "components": [{"type": "Label", "key": "timer"},
                {"type": "UISpecialOfferButton", "Timer": "#timer"}]},
            {"name": "window", "components": [{"type": "UITimeSlider", "key": "time"}, {"type": "Image", "key": "icon"},
                {"type": "UISuperOfferInterface", "newPrice": "#new", "discountText": "#sale", "countText": "#count",
                 "icon": "#icon", "slider": "#time", "items": "#list"}],
             "children": [)" +
                     Labels({"new", "sale", "count"}) + R"(
                {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "card"}]}]})") {}

    void Visit() {
        Finish(Player::Create().LoadProfile(
            {{"ver", "1.5"},
             {"cdt", R"({"rwit": {"i": {"2": {"i": 2, "t": 1}}}, "moneybox": {"c": 99, "sn": "box"}})"}}));
        EXPECT_FALSE(Player::IsAtHome());
    }
    /// Goes home, or ends the visit with a kill and starts the game again. Both must lead to the same town.
    void EndVisit() {
        const bool isKilled = GetParam();
        if (isKilled) {
            // Passes a copy, so that the stored profile stays as it is for another load.
            Load(ProfileDictionary(StoreInMemory::stored));
        } else {
            Reload();
        }
        Step(12);
    }
};

INSTANTIATE_TEST_SUITE_P(EndedByAKill, VisitTest, testing::Bool());

TEST_P(VisitTest, RefillsWhatComesBackWithTimeOnlyOnce) {
    const double before = Count("candy");
    Visit();
    // 900 seconds are three cooldowns of 300, so three candies are due. The save during the visit
    // must neither drop them nor let the next load count the same time again, which would give
    // six.
    Wait(900);
    Get().Save();
    EndVisit();
    EXPECT_EQ(Count("candy"), before + 3);
    Wait(300);
    EXPECT_EQ(Count("candy"), before + 4);
}

TEST_P(VisitTest, KeepsAPaymentAtOnceAndGrantsItAtHome) {
    Store::Buy(*GoodsController::GetByID("pouch"), {});
    Visit();
    store.Answer();
    EXPECT_EQ(Count("gem"), 0);
    // The test doesn't save after the answer, so after a kill the ten gems depend on the payment
    // having been stored at once. The second round loads again and must not grant them twice.
    for (int load = 0; load < 2; ++load) {
        EndVisit();
        EXPECT_EQ(Count("gem"), 10);
        EXPECT_EQ(PlayerValue::Current()->GetBuyCount("pouch"), 1);
    }
}

TEST_P(VisitTest, LeavesANewDayToTheOwnTown) {
    std::string days;
    Player::OnLoaded.Add(&store, [&](Player& loaded) {
        if (loaded.IsCurrent()) days += loaded.IsDateChanged() ? "new " : "same ";
    });
    const int daysPlayed = Get().DaysPlayed();
    Get().Save();
    Visit();
    Wait(86'400);
    // This save happens on the new day but away from home. It must not use up the day change,
    // which the first load at home still has to report.
    Get().Save();
    EndVisit();
    Reload();
    EXPECT_EQ(days, "new same ");
    EXPECT_EQ(Get().DaysPlayed(), daysPlayed + 1);
}

TEST_P(VisitTest, LeavesTheMoneyBoxAloneAndOpensOffersAtHome) {
    MoneyBox::TryAddCurrency(Item::GemID(), 40);
    Visit();
    Get().SetLevel(2);
    Wait(10);
    EXPECT_FALSE(IsShown("window"));
    // Stores level 2, without which the killed game would come back below the level the offer
    // requires.
    Get().Save();
    EndVisit();
    Wait(0);
    EXPECT_TRUE(IsShown("window"));
    EXPECT_EQ(MoneyBox::CurrentCount(), 40);
}

}  // namespace

}  // namespace Tolvar::SDK
