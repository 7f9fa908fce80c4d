/*
 * Follows a price through Payment to its end: taken at once when the player has everything, sent
 * to the bank when money is missing, or offered for gems through a dialog when goods are. The
 * fixture plays the dialog and the bank by writing requests into heard and keeping the dialog's
 * answers in yes and no, which the tests then call. The paid and declined callbacks write into the
 * same string, so one comparison shows what happened and in which order.
 */
#include "items/payment/Payment.h"

#include "core/runtime/Deadline.h"
#include "core/runtime/Messages.h"
#include "items/payment/GamePricing.h"
#include "items/payment/ItemEvents.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

/// A player with 50 gems, where a gem is worth 100 coins, and a dialog that waits for its answer.
class PaymentTest : public testing::Test {
protected:
    PaymentTest() {
        // The raw string needs a delimiter of its own because the JSON contains a closing bracket
        // followed by a quote, which would end a plain one.
        test.Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"-({"coinToGems": {"1": "ceil(V / 100)"}})-");
        test.Add("gem", 50);
        Payment::OnConfirmationRequested.Add(nullptr, [this](const Payment::Shortage& shortage) {
            heard += "ask " + Names(shortage.items) + " for " + shortage.price->ToString() + "; ";
            yes = shortage.accept, no = shortage.decline;
        });
        Payment::OnBankWindowRequestedFull.Add(nullptr, [this](const Payment::BankRequest& bank) {
            heard += "bank " + Item(bank.itemId, bank.count).ToString() + "; ";
        });
    }

    void Pay(const ItemList& price) { Payment::Pay(price, Note("paid"), Note("declined"), "test"); }
    Action<> Note(const char* what) {
        return Action(&test.Items(), [this, what] { heard += std::string(what) + "; "; });
    }
    std::string TakeHeard() { return std::exchange(heard, {}); }

    TestInventory test;
    std::string heard;
    Action<> yes, no;
};

TEST_F(PaymentTest, TakesWhatThePlayerHas) {
    test.Add("wood", 5);
    Pay({test.Some("wood", 2), test.Some("gem", 1), test.Some("wood", 3)});
    EXPECT_EQ(TakeHeard(), "paid; ");
    EXPECT_EQ(test.Count("wood"), 0);
    EXPECT_EQ(test.Count("gem"), 49);
    Pay({});
    EXPECT_EQ(TakeHeard(), "paid; ");
}

TEST_F(PaymentTest, MissingMoneyOpensTheBank) {
    // Both currencies are short, yet one bank request is made, for 70 - 50 = 20 gems; the payment
    // is declined at once and the missing wood is not offered.
    Pay({test.Some("coin", 30), test.Some("gem", 70), test.Some("wood", 5)});
    EXPECT_EQ(TakeHeard(), "bank gem x20; declined; ") << "the last currency counts";
    Payment::Pay(*test.Some("coin", 30), Note("paid"), Note("declined"), "test");
    EXPECT_EQ(TakeHeard(), "bank coin x30; declined; ");
}

TEST_F(PaymentTest, GemsSkipTheRestOfAWaitOnce) {
    test.Fill(*GamePricing::Instance(), R"({"timeToGems": {"60": 2, "3600": "V / 10"}})");
    Deadline wait = Deadline::In(600);
    const auto skip = [&] {
        Payment::PaySpeedUp(wait, Action<>(&test.Items(), [&] { wait.Finish(); }), "hurry", nullptr);
        return wait.SecondsLeft();
    };
    // 600 seconds cost 600 / 10 = 60 gems, so 10 are missing and the wait goes on. At 60 seconds
    // the price is 2, which leaves 48, and a finished wait costs nothing more.
    EXPECT_EQ(skip(), 600);
    EXPECT_EQ(TakeHeard(), "bank gem x10; ");
    test.TakeInfo();
    wait = Deadline::In(60);
    EXPECT_EQ(skip(), 0);
    EXPECT_EQ(test.TakeInfo(), "[Statistics] GEM =hurry");
    skip();
    EXPECT_EQ(test.Count("gem"), 48) << "nothing is left to pay for";
}

TEST_F(PaymentTest, SellsWhatIsMissing) {
    test.Add("wood", 3);
    test.Add("bread", 1);
    const ItemList price{test.Some("wood", 5), test.Some("bread", 1)};
    Pay(price);
    EXPECT_EQ(TakeHeard(), "ask wood x2 for gem x5; ");
    no();
    yes();
    EXPECT_EQ(TakeHeard(), "declined; ") << "an answer counts once";
    Pay(price);
    yes();
    EXPECT_EQ(TakeHeard(), "ask wood x2 for gem x5; paid; ");
    EXPECT_EQ(test.Count("wood") + test.Count("bread"), 0);
    EXPECT_EQ(test.Count("gem"), 45);
    EXPECT_TRUE(Payment::DidPaid());
    test.Step(1, 0.6);
    EXPECT_FALSE(Payment::DidPaid());

    Pay({test.Some("wood", 30)});
    // Accepting asks for 75 gems with 45 left, so it leads to the bank for 30 and the payment is
    // declined.
    yes();
    EXPECT_EQ(TakeHeard(), "ask wood x30 for gem x75; bank gem x30; declined; ");
}

TEST_F(PaymentTest, ItemsThatArriveMeanwhileAreNotSold) {
    Pay({test.Some("wood", 5)});
    // Bread is not part of the price and changes nothing, while one wood makes Payment ask again
    // for the other four, and yes then belongs to the new question.
    test.Add("bread", 1);
    test.Add("wood", 1);
    EXPECT_EQ(TakeHeard(), "ask wood x5 for gem x13; ask wood x4 for gem x10; ");
    // A dialog that is notified of new items before Payment is, and then accepts.
    PlayerItems::OnGlobalItemsUpdate.Clear();
    // Runs while the wood is being added; accepting must count the stock afresh, find all 5 and
    // take no gems.
    PlayerItems::OnGlobalItemsUpdate.Add(nullptr, [&] { yes(); });
    test.Add("wood", 4);
    EXPECT_EQ(TakeHeard(), "paid; ");
    EXPECT_EQ(test.Count("wood"), 0);
    EXPECT_EQ(test.Count("gem"), 50);

    Pay({test.Some("wood", 5)});
    const Action<> oldYes = yes;
    test.Add("wood", 5);
    oldYes();
    EXPECT_EQ(TakeHeard(), "ask wood x5 for gem x13; paid; ");
    EXPECT_EQ(test.Count("gem"), 50);
}

TEST_F(PaymentTest, NothingIsTakenForSomebodyWhoIsGone) {
    SceneObject& house = SceneObject::Create("house");
    // Tries both ways a waiting payment can end, by an answer and by the wood arriving. The
    // arrival comes last, since its 5 wood stay and would cover another round's price.
    for (const bool isAnswered : {true, false}) {
        SceneObject& asker = SceneObject::Create("house", &house);
        Payment::Pay({test.Some("wood", 5)}, Action(&asker, [this] { heard += "built; "; }), Note("declined"), "test");
        asker.DestroyNow();
        isAnswered ? yes() : void(test.Add("wood", 5));
        EXPECT_EQ(TakeHeard(), "ask wood x5 for gem x13; declined; ");
    }
    EXPECT_EQ(test.Count("wood"), 5);
    EXPECT_EQ(test.Count("gem"), 50);
}

TEST_F(PaymentTest, PurchaseShortageKeepsWhatItBuys) {
    test.Add("wood", 3);
    const auto purchase = [&] {
        Payment::PurchaseShortage({test.Some("wood", 5)}, Note("bought"), Note("declined"), "test");
    };
    purchase();
    yes();
    EXPECT_EQ(TakeHeard(), "ask wood x2 for gem x5; bought; ");
    EXPECT_EQ(test.Count("wood"), 5);
    EXPECT_EQ(test.Count("gem"), 45);
    // Nothing is missing now, so the action runs without a question. The 5 wood stay, because this
    // call charges gems for the gap and does not take the price itself.
    purchase();
    EXPECT_EQ(TakeHeard(), "bought; ");
    EXPECT_EQ(test.Count("wood"), 5);
}

TEST_F(PaymentTest, HelpIsOfferedInPlaceOfTheDialog) {
    Payment::OnHelpRequested.Add(nullptr, [this](const Payment::Shortage& shortage) {
        heard += "help " + Names(shortage.items) + " at " + shortage.helpTargetId + "; ";
        yes = shortage.accept;
    });
    Payment::PayWithHelp({test.Some("wood", 5)}, Note("paid"), {}, "test", nullptr, "forest");
    // The arriving wood does not settle the first request. The second call does the paying, since
    // otherwise it would find no wood and ask for help again.
    test.Add("wood", 5);
    Payment::PayWithHelp({test.Some("wood", 5)}, Note("paid"), {}, "test", nullptr, "forest");
    EXPECT_EQ(TakeHeard(), "help wood x5 at forest; paid; ");
    EXPECT_EQ(test.Count("wood"), 0);
}

TEST_F(PaymentTest, OthersMayDealWithTheBank) {
    const auto intercept = [&](const char* name, DelayPriority priority, bool answer) {
        Payment::AddBankInterceptor(Payment::BankInterceptor(&test.Items(),
                                                             [=, this](int, double, Ref<SceneObject>) {
                                                                 heard += std::string(name) + "; ";
                                                                 return answer;
                                                             }),
                                    priority);
    };
    // Interceptors run by priority, then in the order added, until one returns true. B ends the
    // chain, so the throwing one is not reached and the bank is not asked; after Reset it is.
    intercept("A", DelayPriority::Normal, false);
    intercept("B", DelayPriority::Normal, true);
    intercept("first", DelayPriority::High, false);
    Payment::AddBankInterceptor([](int, double, Ref<SceneObject>) -> bool { throw std::runtime_error("broken"); });
    Payment::ShowBank(test.ID("gem"), 5, nullptr);
    EXPECT_EQ(TakeHeard(), "first; A; B; ");
    Payment::Reset();
    Payment::ShowBank(test.ID("gem"), 5, nullptr);
    EXPECT_EQ(TakeHeard(), "bank gem x5; ");
}

TEST_F(PaymentTest, ReportsWhatGemsWerePaidFor) {
    test.TakeInfo();
    Payment::Pay(*test.Some("gem", 5), {}, {}, "hurry");
    EXPECT_EQ(test.TakeInfo(), "[Statistics] GEM =hurry");
    Payment::Pay(*test.Some("gem", 5), {}, {}, {});
    EXPECT_EQ(test.TakeLog(), "Payment tag is null or empty.");
    EXPECT_EQ(test.TakeInfo(), "[Statistics] GEM =undefined");
    Pay({test.Some("gem", 5), test.Some("coin", 0)});
    EXPECT_EQ(test.TakeLog(), "");
    EXPECT_EQ(PaymentTag("house").GetTag("build"), "build_house");
    EXPECT_EQ(PaymentTag("house").GetTag("  "), "house");
}

TEST_F(PaymentTest, NoShortageIsBoughtForSomebodyWhoIsGone) {
    SceneObject& asker = SceneObject::Create("barn");
    Payment::PurchaseShortage({test.Some("wood", 5)}, Action(&asker, [this] { heard += "bought; "; }), Note("declined"),
                              "test");
    asker.DestroyNow();
    // The answer comes after the asker is gone: the gems stay, and the decline callback, tied to
    // the inventory, still runs.
    yes();
    EXPECT_EQ(TakeHeard(), "ask wood x5 for gem x13; declined; ");
    EXPECT_EQ(test.Count("gem"), 50);
}

}  // namespace
}  // namespace Tolvar::SDK
