#include "items/goods/Store.h"

#include "core/runtime/Messages.h"
#include "items/goods/BundleBySpendingTag.h"
#include "items/goods/GoodsController.h"
#include "items/goods/StandInStore.h"
#include "items/goods/TestGoods.h"

namespace Tolvar::SDK {
namespace {

class AppStoreTest : public testing::Test {
protected:
    AppStoreTest() {
        store.SetAnswer(StandInStore::Answer::Pay);
        test.Step();
    }
    void Buy(const char* id) {
        Store::Buy(test.Goods(id),
                   Action<PurchaseResult>(&store, [this](PurchaseResult end) { results.push_back(end); }));
    }
    // Asks for the current object each time instead of keeping a reference, as tests load other
    // profiles in between.
    static PlayerValue& Spending() { return *PlayerValue::Current(); }

    // Declared first, so that the game is set up before the store is created in it.
    TestGoods test;
    StandInStore& store = SceneObject::Create("store").Add<StandInStore>();
    std::vector<PurchaseResult> results;
};

TEST_F(AppStoreTest, FindsBundlesByIdOrShopTagAndListsThoseOfThePlatform) {
    // What follows the first dot is ignored, however many parts it has.
    for (const char* id : {"pouch", "pouch.town", "pouch.a.b"})
        EXPECT_EQ(GoodsController::GetByID(id)->GetID(), "pouch");
    EXPECT_FALSE(GoodsController::GetByID(""));
    // Three of the four goods, because "banned" is disabled on this platform. The shop tag joins
    // the id and the suffix of the bundle settings.
    EXPECT_EQ(GoodsController::BundlesList().size(), 3u);
    EXPECT_EQ(GoodsController::BundlesList().back().shopTag, "boost.town");
    EXPECT_EQ(test.Goods("boost").GetPriceText(), "$0.99");
    EXPECT_EQ(test.Goods("banned").PriceText(), "0 ");
}

TEST_F(AppStoreTest, GrantsOnlyAfterTheConfirmation) {
    Action<int> answer;
    Messages::OnDialogRequested.Add(&store, [&](const Messages::Dialog& dialog) { answer = dialog.onResult; });
    store.SetAnswer(StandInStore::Answer::Ask);
    Buy("chest");
    answer(-1);
    Buy("banned");
    // This purchase replaces the stored answer with its own. Nothing is granted while the dialog
    // waits; answer(0) then confirms, where -1 had cancelled.
    Buy("chest");
    EXPECT_EQ(Spending().GetBuyCount(), 0);
    answer(0);
    EXPECT_THAT(results, testing::ElementsAre(PurchaseResult::Cancelled, PurchaseResult::Failed, PurchaseResult::Paid));
    EXPECT_EQ(test.Count("gem"), 20);
    EXPECT_EQ(test.Count("cake"), 1);
    EXPECT_EQ(Spending().GetBuyCount("chest"), 1);
}

TEST_F(AppStoreTest, GrantsExactlyOnceWhicheverSaveWasTheLast) {
    std::vector<ProfileDictionary> saves;

    test.Get().OnPlayerSaved.Add(&store, [&](const ProfileDictionary& saved) { saves.push_back(saved); });
    // Adds a save in the middle of the purchase, so that the profile is also captured at that
    // point.
    GoodsController::OnPurchase.Add(&store, [&] { test.Get().Save(); });
    Buy("pouch");
    // The loop below walks through this vector, and a save during it would otherwise append to it.
    test.Get().OnPlayerSaved.Clear();
    ASSERT_EQ(saves.size(), 3u);
    for (const ProfileDictionary& saved : saves) {
        test.Load(saved);
        // The second load shows that a purchase settled by the first is not granted again.
        test.Reload();
        EXPECT_EQ(test.Count("gem"), 10);
        EXPECT_EQ(Spending().GetBuyCount(), 1);
    }
}

TEST_F(AppStoreTest, HoldsAPaymentThatArrivesInAnyFrameOfALoad) {
    for (int frame = 1; frame < 10; ++frame) {
        SCOPED_TRACE(frame);
        results.clear();
        // Each round moves the payment 1/64 of a second later, to meet another moment of the load.
        // The empty profile resets the gems, so 10 is right in each round.
        store.SetDelay(frame / 64.0);
        Buy("pouch");
        test.Load({});
        test.Step(10);
        EXPECT_THAT(results, testing::ElementsAre(PurchaseResult::Paid));
        EXPECT_EQ(test.Count("gem"), 10);
    }
}

TEST_F(AppStoreTest, BuyingATimedBundleAgainRestartsItsTime) {
    Buy("boost");
    test.Wait(1000);
    Buy("boost");
    // The time starts anew at 3600; it neither stays at 2600 nor adds up to 6200.
    EXPECT_EQ(test.Haste().SecondsTill(), 3600);
    EXPECT_TRUE(test.Goods("boost").IsActive());
    test.Wait(3600);
    EXPECT_FALSE(test.Haste().IsActive());
}

TEST_F(AppStoreTest, TheSpendingProfileReportsThresholdsAndSurvivesASave) {
    test.SetTime(63'900'000'000);  // a date after 1970
    test.Step();
    std::vector<int> reached, firstDays;
    PlayerValue::OnValueReached.Add(&store, [&](int sum) { reached.push_back(sum); });
    PlayerValue::OnFirstPurchaseInDays.Add(&store, [&](int days) { firstDays.push_back(days); });
    Buy("pouch");
    Buy("chest");
    // The pouch brings the sum to 3 and passes 1, 2 and 3; the chest brings it to 7 and passes 5.
    // Each threshold is reported once.
    EXPECT_THAT(reached, testing::ElementsAre(1, 2, 3, 5));
    EXPECT_THAT(firstDays, testing::ElementsAre(3));
    EXPECT_THAT(test.TakeInfo(), testing::AllOf(testing::HasSubstr("PAYMENT"), testing::HasSubstr("PURCHASE5")));

    // Counted at face value whatever the currency: 3 + 4 + 0.99 = 7.99, or 799 in hundredths.
    Spending().PurchaseValidated("boost.town", 0.99f, "EUR", false);
    test.Reload();
    EXPECT_FLOAT_EQ(Spending().CrudeLTV(), 7.99f);
    EXPECT_EQ(Spending().MaxPayment(), 4);
    EXPECT_EQ(Spending().GetBuySum(), 799);
    EXPECT_EQ(Spending().GetLastBuy("chest"), Clocks::UnixTime());
    EXPECT_EQ(Spending().GetLastBuy(""), 0);
    // Gems received through purchases, 10 from the pouch and 20 from the chest.
    EXPECT_EQ(Spending().Serialize()->Get("gem").Text(), "30");
}

TEST_F(AppStoreTest, ANewGameDoesNotInheritThePurchasesOfTheOneBefore) {
    const ProfileDictionary fresh = test.Save();
    Buy("pouch");
    // Tries both a profile with no data and one saved before the purchase. The paid profile is
    // loaded again each time, to show that its record was not lost.
    for (const ProfileDictionary& other : {ProfileDictionary(), fresh}) {
        const ProfileDictionary paid = test.Save();
        test.Load(other);
        EXPECT_FALSE(Spending().isPaying());
        EXPECT_EQ(test.Save().at("ltv").find("iaps"), std::string::npos);
        test.Load(paid);
        EXPECT_EQ(Spending().GetBuyCount("pouch"), 1);
    }
}

TEST_F(AppStoreTest, ChoosesABundleBySpendingAndLevel) {
    using enum PlayerValue::SpendingType;
    // Entries are tried in order and the first match wins. After the chest both fit, as the ranges
    // include their ends: the sum of 4 lies in 4 to 9, and level 5 in 5 to 5.
    const BundleBySpendingTag choice{{{{.SpendingMask = {IsPaying}, .totalPurchase = {4, 9}}, "chest"},
                                      {{.SpendingMask = {NotSpend, IsPaying}, .playerLevel = {5, 5}}, "pouch"}}};
    EXPECT_EQ(choice.GetByItem(Spending()), "");
    test.SetLevel(5);
    EXPECT_EQ(choice.GetByItem(Spending()), "pouch");
    Buy("chest");
    EXPECT_EQ(choice.GetByItem(Spending()), "chest");
}

}  // namespace
}  // namespace Tolvar::SDK
