/*
 * Checks the offers that run for a limited time: the rotation of special offers, the energy offers
 * bound to a scene, and the column that holds their buttons. An offer in these tests lasts 3600
 * seconds and is followed by a cooldown, which is counted from its planned end even if it was
 * bought earlier. The tests raise the level or lower the energy to start an offer, move the clock
 * with Wait or Restart, and answer purchases through the test store. They then compare the running
 * offer and the visible interface.
 */
#include "core/localisation/LanguageReciever.h"
#include "engine/canvas/widgets/Button.h"
#include "offers/special/EnergyOffers.h"
#include "offers/special/SpecialOffers.h"
#include "offers/special/UIEnergyOffer.h"
#include "offers/special/UISpecialOffer.h"
#include "offers/TestOffers.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

// Builds a rotation that is locked until level 2, starts offers without delay and pauses 500
// seconds between them. The given offers are inserted in order, which is also the order of the
// rotation.
std::string RotationOf(const std::vector<std::string>& offers) {
    return fmt::format(R"({{"name": "rotation", "components": [{{"type": "SpecialOffers", "OfferCooldown": 500,
        "offerStartDelay": 0, "Conditions": {{"type": "UnlockConditionLevel", "requiredLevel": 2}}, "Offers": [{}]}}]}})",
                       fmt::join(offers, ", "));
}

TEST(OfferColumn, ShowsOnlyTheFirstTwoActiveButtons) {
    TestOffers test(R"({"components": [{"type": "UIOfferColumn"}], "name": "column", "children": [
        {"children": [{"name": "a"}]}, {"children": [{"name": "b"}]}, {"children": [{"name": "c"}]}]})");
    const auto& slots = test.interface->Descendant("column")->Children();
    // Each case builds on the one before: "c" is cut off in the first and has to come back in the
    // second, when "a" frees a place.
    for (const auto& [active, expected] : {std::pair<std::string, std::string>{"abc", "ab"}, {"bc", "bc"}, {"", ""}}) {
        for (const auto& slot : slots) {
            // Only the button inside a slot is switched here; switching the slot itself is left to
            // the column, which does it in the next step.
            slot->Children().front()->SetActive(active.find(slot->Children().front()->Name()) != std::string::npos);
        }
        test.Step();
        std::string shown;
        for (const auto& slot : slots) shown += slot->IsActive() ? slot->Children().front()->Name() : "";
        EXPECT_EQ(shown, expected);
    }
}

// Asks IsActive first, so that Offer is only read while there is one.
std::string RunningOffer() { return SpecialOffers::IsActive() ? SpecialOffers::Offer()->OfferName() : "-"; }

TEST(SpecialOffers, RotateThroughTheMatchingOffers) {
    // Three of the four offers are limited: "a" can be bought once, "missing" never turns up in
    // the expected order, and "c" needs level 3.
    TestOffers test(RotationOf({TestOffers::Offer("a", R"("MaxBuyCount": 1)"), TestOffers::Offer("b"),
                                TestOffers::Offer("missing"), TestOffers::Offer("c", R"("Level": 3)")}));
    test.Wait(10);
    EXPECT_EQ(RunningOffer(), "-");
    test.Get().SetLevel(2);
    test.Wait(0);
    ASSERT_EQ(RunningOffer(), "a");

    const Deadline end = SpecialOffers::Timeout();
    // Buying the goods of another offer in the store must not end the running one.
    Store::Buy(*GoodsController::GetByID("b"));
    test.store.Answer();
    EXPECT_EQ(RunningOffer(), "a");
    OfferType::Buy(SpecialOffers::Offer());
    test.store.Answer();
    EXPECT_EQ(RunningOffer(), "-");
    // "a" was bought early, but its 3600 seconds are still waited out before the 500 of the
    // cooldown begin.
    EXPECT_EQ(SpecialOffers::Timeout(), end + 500) << "the cooldown runs from the planned end";

    std::string order;
    for (int round = 0; round < 4; ++round) {
        if (round == 2) test.Get().SetLevel(3);
        // Each round lets the whole offer time pass, checks one second before the cooldown ends
        // that nothing runs, and then reads the next offer.
        test.Restart(3600);
        test.Wait(499);
        order += RunningOffer();
        test.Wait(1);
        order += RunningOffer();
    }
    // With "a" sold out, "b" follows itself at level 2. From level 3 on "c" comes after "b", and
    // then the rotation wraps around to "b".
    EXPECT_EQ(order, "-b-b-c-b");
}

TEST(SpecialOffers, KeepTheirDeadlineAndGrantALatePurchase) {
    TestOffers test(RotationOf({TestOffers::Offer("a")}));
    test.Get().SetLevel(2);
    test.Wait(0);
    const Deadline end = SpecialOffers::Timeout();
    OfferType::Buy(SpecialOffers::Offer());
    // The clock goes back while the purchase is open. The offer must neither gain time nor end
    // early: it still runs after 3599 seconds and is over one second later.
    test.Wait(-1000);
    test.Restart(3599);
    EXPECT_EQ(RunningOffer(), "a");
    test.Wait(1);
    EXPECT_EQ(RunningOffer(), "-");
    // The answer comes after the offer has ended. It still pays the 7 coins and leaves the
    // cooldown as it was.
    test.store.Answer();
    EXPECT_EQ(test.Count("coin"), 7);
    EXPECT_EQ(SpecialOffers::Timeout(), end + 500);
}

TEST(SpecialOffers, WaitUntilThePlayersWindowIsClosed) {
    TestOffers test(RotationOf({TestOffers::Offer("a")}) +
                    R"(, {"name": "other", "active": false, "components": [{"type": "WindowBase"}]})");
    // Makes delays wait for open windows by default, which is what holds the offer back below.
    Delay::Defaults() = ExQueueConditions::GetElements(QueueConditions::Windows);
    auto& window = test.Part<WindowBase>("other");
    window.Open();
    test.Get().SetLevel(2);
    test.Wait(0);
    EXPECT_EQ(RunningOffer(), "-");
    window.Close();
    // The offer doesn't start at the moment of closing; the queue gets two updates to notice it.
    test.Wait(0);
    test.Wait(0);
    EXPECT_EQ(RunningOffer(), "a");
}

TEST(SpecialOffers, OpenTheirWindowAndShowADiscountOnlyAgainstABasePrice) {
    // Only the base "chest" yields a price to compare with. For the other two the label and the
    // old price must stay hidden.
    for (const auto& [base, discount] : {std::pair{"chest", "-30%"}, {"free", ""}, {"", ""}}) {
        SCOPED_TRACE(base);
        TestOffers test(RotationOf({TestOffers::Offer("a", fmt::format(R"("BaseTag": "{}")", base))}) + R"(,
            {"name": "button", "components": [{"type": "Label", "key": "timer"},
                {"type": "UISpecialOfferButton", "Timer": "#timer", "ColorLastSeconds": "#ff0000"}]},
            {"name": "window", "components": [{"type": "UITimeSlider", "key": "time"}, {"type": "Image", "key": "icon"},
                {"type": "UISuperOfferInterface", "oldPrice": "#old", "newPrice": "#new", "discountText": "#sale",
                 "countText": "#count", "icon": "#icon", "slider": "#time", "items": "#list"}],
             "children": [)" +
                        TestOffers::Labels({"old", "new", "sale", "count"}) + R"(
                {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "card"}]}]})");
        EXPECT_FALSE(test.IsShown("button"));
        test.Get().SetLevel(2);
        test.Wait(0);
        test.Wait(0);
        ASSERT_TRUE(test.IsShown("button") && test.IsShown("window"));
        EXPECT_EQ(test.IsShown("window/sale") ? test.Text("window/sale") : "", discount);
        // discount is a C string, so its first character is zero exactly when no discount is
        // expected.
        EXPECT_EQ(test.IsShown("window/old"), *discount != 0);
        // The 7 coins of the bundle are shown as the count, and the list holds only the rest.
        EXPECT_EQ(test.Text("window/count"), "7");
        EXPECT_EQ(test.Cards("window/list"), "wood 1");

        // 3570 of 3600 seconds leave 30, which is late enough for the warning colour.
        test.Wait(3570);
        // A change of language refreshes the labels, and the timer must keep its time and colour
        // through it.
        LanguageReciever::OnChangedLanguage(Language::CurrentLanguage());
        EXPECT_EQ(test.Text("button"), Language::SecToTime(30));
        // The warning colour #ff0000 has no green.
        EXPECT_EQ(test.Part<Label>("button").GetColor().g, 0);
        test.Wait(30);
        test.Wait(1);
        EXPECT_FALSE(test.IsShown("button") || test.IsShown("window"));
    }
}

/// Energy offers, with candy as the energy, in a scene "isle" that isn't loaded yet.
class EnergyOffersTest : public testing::Test, public TestOffers {
protected:
    // The base class builds the interface from the JSON first. The body then adds the scene and
    // sets 25 candies, enough that no offer starts before a test lowers them.
    EnergyOffersTest()
        : TestOffers(
              R"({"components": [{"type": "EnergyOffers", "scene": "isle", "energyData": "items#candy", "Offers": [)" +
              Offer("a", R"("MaxBuyCount": 1)") + ", " + Offer("b") + R"(]}]},
            {"name": "button", "components": [{"type": "Label", "key": "timer"}, {"type": "UIEnergyOfferButton", "timerText": "#timer"}]},
            {"name": "window", "components": [{"type": "UIEnergyOFfer", "countText": "#count", "priceText": "#price", "buyButton": "#buy"}],
             "children": [)" +
              Labels({"count", "price"}) + R"({"name": "buy", "components": [{"type": "Button", "key": "buy"}]}]})") {
        Write("scenes/isle.json", R"({"object": {"children": []}})");
        Own("candy", 25);
    }

    static std::string Running() { return EnergyOffers::Offer() ? EnergyOffers::Offer()->OfferName() : "-"; }
};

TEST_F(EnergyOffersTest, BeginWhenEnergyRunsLowAndAreShownOnlyInTheirScene) {
    // 10 candies are still enough, 9 are not.
    Own("candy", 10);
    EXPECT_EQ(Running(), "-");
    Own("candy", 9);
    Wait(0);
    EXPECT_EQ(Running(), "a");
    EXPECT_FALSE(IsShown("button") || IsShown("window"));

    // Loading the scene is what makes the running offer visible; it had already started without
    // it.
    const Ref<Scene> isle = Scenes::Load("isle");
    Step(12, 0.25);
    ASSERT_TRUE(IsShown("button") && IsShown("window"));
    EXPECT_EQ(Text("window/count"), "7");
    Wait(3600 - 179);
    // 179 seconds are 2 minutes and 59 seconds.
    EXPECT_EQ(Text("button"), "02:59");
    Part<Button>("window/buy").Click();
    store.Answer();
    EXPECT_FALSE(IsShown("button"));

    // The bought offer had 179 seconds left, and the cooldown takes 900 from there. One second
    // before that nothing runs, then "b" starts, since "a" could be bought only once.
    Wait(179 + 899);
    EXPECT_EQ(Running(), "-");
    Wait(1);
    EXPECT_EQ(Running(), "b");
    // The offer goes on, but its button must go with the scene.
    Scenes::Unload(*isle);
    Step(2);
    EXPECT_FALSE(IsShown("button"));
}

TEST_F(EnergyOffersTest, FollowTheProfileThatIsLoaded) {
    // This save still has 25 candies and no offer.
    const ProfileDictionary locked = Save();
    Own("candy", 0);
    Restart(3599);
    EXPECT_EQ(Running(), "a");
    Wait(1);
    EXPECT_EQ(Running(), "-");

    // The loaded profile replaces the other one in the middle of its cooldown. The 900 seconds
    // pass without an offer because energy is high, and lowering it starts "a" at once.
    Load(locked);
    Wait(900);
    EXPECT_EQ(Running(), "-") << "the other profile's cooldown must not start an offer";
    Own("candy", 0);
    EXPECT_EQ(Running(), "a");
}

}  // namespace

}  // namespace Tolvar::SDK
