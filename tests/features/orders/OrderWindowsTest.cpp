/*
 * Plays through the order windows of a small town: orders are chosen, sent, dropped, replaced and
 * paid, and gems or ads shorten waits, replace orders and double rewards. OrderWindow turns a
 * window and its parts into JSON, and TestOrders spawns that JSON under its interface. The tests
 * act on parts found by WindowPart, then check switcher modes, label texts, slot letters and item
 * counts. OpenForBoard opens a window for the town's board, and its result also shows when a
 * window refuses. Time has to be played forward in seconds for the board's timers and the van to
 * move on.
 */
#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/components/CustomComponentsController.h"
#include "gui/lists/GUIList.h"
#include "gui/videos/UIVideoButton.h"
#include "items/payment/Payment.h"
#include "orders/boards/DeliveryBubble.h"
#include "orders/boards/DeliveryComponents.h"
#include "orders/boards/DeliveryRequests.h"
#include "orders/TestOrders.h"
#include "orders/windows/DeliveryOffers.h"
#include "orders/windows/UIEntityDeskOrder.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "orders/windows/UIOrdersInterface.h"
#include "orders/windows/UIRowOrders.h"
#include "player/effects/PlayerEffects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

// Returns a closed window with the given component and named parts. Each part is a child with one component.
std::string OrderWindow(const std::string& window, const std::vector<std::pair<std::string, std::string>>& parts,
                        const std::string& moreChildren = {}) {
    // The extra children go first, so the emptiness test below decides for them as well whether a
    // part needs a comma before it.
    std::string children = moreChildren;
    for (const auto& [name, fields] : parts) {
        children +=
            fmt::format(R"({0}{{"name": "{1}", "key": "{1}", "components": [{{"type": "Rect"}}, {{"type": {2}}}]}})",
                        children.empty() ? "" : ", ", name, fields);
    }
    return R"({"name": "window", "active": false, "components": [{"type": "Rect"}, )" + window + R"(], "children": [)" +
           children + "]}";
}

// Each text starts with the value of "type" and may go on with further fields, because OrderWindow
// pastes it right after "type": and closes the brace itself. PartCards thus becomes {"type":
// "GUIList", "prefab": "card"}.
constexpr const char *PartLabel = R"("Label")", *PartButton = R"("Button")",
                     *PartCards = R"("GUIList", "prefab": "card")",
                     *PartModes = R"("ModeSwitcher", "ModeObjects": [{}, {}, {}])",
                     *PartVideo = R"("UIVideoButton", "actionId": "orders")";

// Finds a part by its path below the spawned interface, such as "window/detail". The results are
// dereferenced unchecked, so the test must have passed a window layout in its setup, and the part
// must have a component of type T.
template<class T>
T& WindowPart(const TestOrders& town, const std::string& name) {
    return *town.interface->Descendant("window/" + name)->Find<T>();
}

// The board is looked up on each call, so this also works after a reload. A false result means the
// window declined to open, which several tests expect.
template<class T>
bool OpenForBoard() {
    return static_cast<EntityWindowBase&>(*GUIManager::GetWindow<T>()).Open(Ref<EntityBase>(&TestOrders::Board()));
}

// Parts refer to one another as "#name", which works because OrderWindow gives each part its name
// as its key too. "panels" switches between the order's details (mode 0) and the wait for a new
// order (mode 1). The inactive "tile" is the pattern from which the "tiles" list makes its
// entries. Its three switcher fields share one switcher, so that switcher's mode can't tell which
// of them set it.
const std::string OrdersLayout = OrderWindow(
    R"({"type": "UIOrdersInterface", "orderList": "#tiles", "detailPanel": "#detail", "timerPanel": "#timer", "_modeSwitcher": "#panels"})",
    {{"tiles", R"("GUIList", "prefab": "#tile")"},
     {"panels", PartModes},
     {"readiness", PartModes},
     {"buttons", PartModes},
     {"rewards", PartCards},
     {"needs", PartCards},
     {"video", PartVideo},
     {"skip", PartButton},
     {"hurry", PartButton},
     {"time", PartLabel},
     {"price", PartLabel},
     {"bar", R"("AnchorSlider")"},
     {"trip", R"("UIOrderHelicopterSlider", "detailPanel": "#detail", "price": "#price", "timeSlider": "#bar")"},
     {"timer", R"("UIQuestProgressBar", "timeText": "#time", "priceText": "#price", "speedUpButton": "#skip")"},
     {"detail", R"("UIOrderDetailPanel", "rewardList": "#rewards", "needList": "#needs", "adsButton": "#video",
                   "speedUpButton": "#hurry", "modeSwitcher": "#readiness", "buttonsModeSwitcher": "#buttons", "returnSlider": "#trip")"}},
    R"({"key": "tile", "active": false, "components": [{"type": "Rect"}, {"type": "ModeSwitcher", "key": "looks"},
        {"type": "GUIList", "key": "pay", "prefab": "card"}, {"type": "UIOrderItem", "rewardList": "#pay",
         "activityModeSwitcher": "#looks", "readyModeSwitcher": "#looks", "selectModeSwitcher": "#looks"}]})");

// "step" and "order" are inactive patterns for the two lists. The limit of 2 displayed orders is
// below the board's three targets, so the tests can see the list being cut.
const std::string RowOrdersLayout = OrderWindow(
    R"({"type": "UIRowOrders", "ordersList": "#steps", "itemsList": "#orders", "bubble": "#hint", "bubbleList": "#hint",
        "maxDiplayedOrders": 2})",
    {{"steps", R"("GUIList", "prefab": "#step")"}, {"orders", R"("GUIList", "prefab": "#order")"}, {"hint", PartCards}},
    R"({"key": "step", "active": false, "components": [{"type": "UIRowOrderView"}]},
       {"key": "order", "active": false, "components": [{"type": "GUIList", "key": "cells", "prefab": "card"},
         {"type": "Rect"}, {"type": "UIVideoButton", "key": "swap", "actionId": "orders"},
         {"type": "UIRowOrderItem", "requestsList": "#cells", "updateButton": "#swap"}]})");

}  // namespace

// Slot 7 does not exist, so selecting it must leave slot 2 selected. One second is less than
// either timeout of the board (5 and 30), so the dropped slot is still waiting when the panel is
// checked. The load event must have fired just once by then, in spite of the drop.
TEST(OrdersWindow, KeepsADroppedSlotSelectedUntilItsWaitIsBoughtOff) {
    TestOrders town({.windows = OrdersLayout});
    int loads = 0;
    UIOrdersInterface::OnAllItemsLoad.Add(&town.Items(), [&] { ++loads; });
    ASSERT_TRUE(OpenForBoard<UIOrdersInterface>());
    UIOrdersInterface& window = *UIOrdersInterface::Instance;
    window.SelectOrder(2);
    window.SelectOrder(7);
    WindowPart<UIOrderDetailPanel>(town, "detail").Delete();
    town.Play(1);
    EXPECT_EQ(window.Selected(), 2);
    EXPECT_EQ(WindowPart<ModeSwitcher>(town, "panels").Mode(), 1);
    EXPECT_EQ(loads, 1);

    // Two gems are enough to buy off the wait. The new order is there at once, without a further
    // frame.
    town.Own("gem", 2);
    WindowPart<Button>(town, "skip").OnClick.Raise();
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_EQ(WindowPart<ModeSwitcher>(town, "panels").Mode(), 0);
}

// After 32 seconds both timeouts, 5 and 30, have run out, so the dropped slot is filled again
// whichever of them applied. The selection then moves from slot 2 to the new order in slot 0.
TEST(OrdersWindow, PicksAnewWhenAnOrderIsReplaced) {
    TestOrders town({.windows = OrdersLayout});
    OpenForBoard<UIOrdersInterface>();
    DeliveryController::DropRequest(town.Board(), town.Slot(0));
    UIOrdersInterface::Instance->SelectOrder(2);
    town.Play(32);
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_EQ(UIOrdersInterface::Instance->Selected(), 0);
}

// The town starts with 10 bread and an order takes 2, so a lack of goods can't be what stops the
// second order. The slots read "APA" because only slot 1 is on its way.
TEST(OrdersWindow, SendsOneOrderAtATimeAndStaysClosedWhileARewardWaits) {
    TestOrders town({.windows = OrdersLayout});
    OpenForBoard<UIOrdersInterface>();
    UIOrdersInterface& window = *UIOrdersInterface::Instance;
    UIOrderDetailPanel& detail = WindowPart<UIOrderDetailPanel>(town, "detail");
    window.SelectOrder(1);
    detail.Send();
    EXPECT_FALSE(window.IsOpened());

    town.Play(1);
    // Opening the window during a trip selects the order that is under way.
    OpenForBoard<UIOrdersInterface>();
    EXPECT_EQ(window.Selected(), 1);
    window.SelectOrder(0);
    detail.Send();
    EXPECT_EQ(town.Slots(), "APA");
    // The trip takes 60 seconds and the van a little more. Once the reward is waiting, the window
    // has closed by itself and can't be opened again.
    town.Play(62);
    EXPECT_FALSE(window.IsOpened());
    EXPECT_FALSE(OpenForBoard<UIOrdersInterface>());
}

TEST(OrdersWindow, OffersToSendOnlyWhatCanBeSent) {
    TestOrders town({.windows = OrdersLayout});
    // Returns the panel of the selected order, and for its details which buttons they have and whether "send" is ready.
    const auto shown = [&](int slot) -> std::string {
        UIOrdersInterface::Instance->SelectOrder(slot);
        const auto mode = [&](const char* part) { return WindowPart<ModeSwitcher>(town, part).Mode(); };
        // The wait panel has to be checked first, as the other two switchers only describe an
        // order's details. A result of plain "trip" also proves that "readiness" was not in mode
        // 0.
        if (mode("panels") == 1) return "wait";
        return std::string(mode("buttons") == 0 ? "trip" : "send") + (mode("readiness") == 0 ? " ready" : "");
    };
    // One bread is short of the 2 that an order needs, while the 4 given below cover two orders.
    town.Own("bread", 1);
    OpenForBoard<UIOrdersInterface>();
    EXPECT_EQ(shown(0), "send");
    UIOrdersInterface::Instance->Close();
    town.Own("bread", 4);
    OpenForBoard<UIOrdersInterface>();
    EXPECT_EQ(shown(0), "send ready");

    DeliveryController::DropRequest(town.Board(), town.Slot(2));
    EXPECT_EQ(shown(2), "wait");
    // Four bread cover the orders in slots 0 and 1, so slot 1 is held back by the van alone. The
    // 31 seconds outlast both timeouts but not the 60-second trip, which is why slot 2 must still
    // be waiting.
    town.HandOver({0});
    town.Play(31);
    OpenForBoard<UIOrdersInterface>();
    EXPECT_EQ(shown(0), "trip");
    EXPECT_EQ(shown(1), "send") << "the van is away";
    EXPECT_EQ(shown(2), "wait") << "a dropped order is replaced only when the van is back";

    const SceneObject& hurry = WindowPart<Button>(town, "hurry").GetObject();
    EXPECT_TRUE(hurry.IsActive());
    // Ends the trip's timer without playing any frames, so the van has had no time to drive home.
    // The order still counts as a trip, but there is nothing left to hurry.
    town.Board().arriveTime.Finish();
    EXPECT_EQ(shown(0), "trip");
    EXPECT_FALSE(hurry.IsActive()) << "the van is driving in";
}

TEST(OrdersWindow, OpensFromABubbleAtHomeWithTheOrderThatIsReady) {
    TestOrders town(
        {.viewParts = R"({"type": "ModeSwitcher", "key": "look", "ModeObjects": [{}, {}]}, {"type": "DeliveryBubble",
                         "_owner": 1, "keys": ["bob"], "_modeSwitcher": "#look", "openInterface": "UIOrdersInterface"})",
         .windows = OrdersLayout});
    // Asking for a cake makes slot 0 impossible to send, while the 10 bread still cover the
    // others. Slot 1 is then the first order that is ready, and the window must open on it.
    town.Slot(0)->Tasks = {MakeShared<QuestTask>(TestItems::Record("cake"), 1)};
    town.ViewPart<DeliveryBubble>().OnTap();
    UIOrdersInterface& window = *UIOrdersInterface::Instance;
    EXPECT_TRUE(window.IsOpened());
    EXPECT_EQ(window.Selected(), 1);
    window.Close();

    town.AllowErrors("Storage with tag");  // In this test, a friend has no storages.
    // The friend's town is loaded from the player's own save, so it has the same board and bubble
    // and differs only in whose it is.
    town.Finish(Player::Create().LoadProfile(ProfileDictionary(town.Save())));
    town.Step(20);
    const Ref<DeliveryBubble> friends = Scenes::FindFirst<DeliveryBubble>();
    ASSERT_TRUE(friends);
    friends->OnTap();
    EXPECT_FALSE(window.IsOpened()) << "the bubble belongs to a friend's board";
}

TEST(OrdersWindow, ShowsAndPaysWhatAnEffectAdds) {
    TestOrders town({.windows = OrdersLayout});
    // The database must exist before the board is filled, because the board's field refers to its
    // record "luck".
    town.AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"luck": {"id": 0, "value": "P"}}})");
    town.Fill(town.Board(), R"({"rewardModificator": "effects#luck"})");
    PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName("luck"), 3, 1000);
    OpenForBoard<UIOrdersInterface>();
    // An order pays 10 coins, and the effect of 3 makes that 10 x 3 = 30. The same 30 must arrive
    // in the purse after the trip.
    EXPECT_EQ(WindowPart<GUIList>(town, "rewards").Items().front()->Find<Label>()->Text(), "30");
    WindowPart<UIOrderDetailPanel>(town, "detail").Send();
    town.Play(62);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 30);
}

TEST(OrdersWindow, DoublesARewardOnceAndOnlyWhenItsItemsArePaid) {
    TestOrders town({.windows = OrdersLayout, .targets = R"({"TaskId": 2})"});
    TestAds& ads = TestAds::Install();
    // Turns down each offer to buy missing goods, so sending without bread ends with nothing paid.
    Payment::OnConfirmationRequested.Add(&ads, [](const Payment::Shortage& offer) { offer.decline(); });
    town.Own("bread", 0);
    OpenForBoard<UIOrdersInterface>();
    UIOrderDetailPanel& detail = WindowPart<UIOrderDetailPanel>(town, "detail");
    UIVideoButton& video = WindowPart<UIVideoButton>(town, "video");
    ASSERT_TRUE(video.GetObject().IsActive());
    video.RunVideo();
    // The selection changes while the ad is still running. The doubling must reach the order for
    // which the video was started, so tile 0 shows 7 x 2 = 14, and slot 1 must stay selected.
    UIOrdersInterface::Instance->SelectOrder(1);
    ads.Finish();
    town.Step(2);
    EXPECT_EQ(UIOrdersInterface::Instance->Selected(), 1);
    EXPECT_EQ(
        WindowPart<GUIList>(town, "tiles").Items().front()->Find<GUIList>()->Items().front()->Find<Label>()->Text(),
        "14");
    UIOrdersInterface::Instance->SelectOrder(0);
    EXPECT_FALSE(video.GetObject().IsActive());
    // There is no bread and the offer is declined, so this attempt fails. The order's own reward
    // items still read 7 although 14 are shown, so the doubling is kept apart from them.
    detail.SendWithAds(town.Slot(0));
    EXPECT_EQ(Names(town.Slot(0)->RewardItems()), "coin x7, Normal");

    UIOrdersInterface::Instance->Close();
    // The doubling must survive saving, both before the order is sent and during its trip. Loading
    // twice also shows that it is neither lost nor applied again by the second load.
    town.ReloadTwice();
    OpenForBoard<UIOrdersInterface>();
    UIOrdersInterface::Instance->SelectOrder(0);
    EXPECT_FALSE(video.GetObject().IsActive());
    EXPECT_EQ(DeliveryRequests::VisibleRewards(*town.Slot(0)).front()->Count(), 14);
    town.Own("bread", 2);
    detail.Send();
    town.ReloadTwice();
    town.Play(62);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 14);
}

TEST(RowOrdersWindow, ListsOpenRequestsAndWaitsForTheVehicleBeforeOpening) {
    TestOrders town({.board = TestOrders::Row, .windows = RowOrdersLayout});
    UIRowOrders& window = *GUIManager::GetWindow<UIRowOrders>();
    const auto row = CustomComponentsController::GetCustomComponent<CCDeliveryTaskRow>(town.Board());
    // The hidden gem is added before the window opens. The step's hint must then show one card,
    // not two.
    row->GeneratedRewards().front()->Rewards.push_back(
        MakeShared<QuestReward>(Item::GemID(), 1, QuestRewardVisibility::Hidden));
    // The list is read anew on each call, because its entries change as orders are given.
    const auto orders = [&] { return WindowPart<GUIList>(town, "orders").Items<UIRowOrderItem>(); };
    std::string offered;
    window.OnPriceUpdate.Add(&window, [&](IPriceProvider&, const ItemList& items) { offered = Names(items); });
    town.Own("bread", 0);
    ASSERT_TRUE(OpenForBoard<UIRowOrders>());
    ASSERT_EQ(orders().size(), 2u);
    PointerEvent press;
    WindowPart<GUIList>(town, "steps").Items<UIRowOrderView>().front()->OnPointerDown(press);
    EXPECT_EQ(WindowPart<GUIList>(town, "hint").Count(), 1) << "the hidden reward stays a surprise";
    EXPECT_EQ(offered, "bread x1");
    EXPECT_EQ(orders()[0]->State.Value(), UIRowOrderItem::ElementState::NotEnough);
    // Enough for three orders of 2 bread each. The state must follow the stock at once, without a
    // frame in between.
    town.Own("bread", 6);
    EXPECT_EQ(orders()[0]->State.Value(), UIRowOrderItem::ElementState::HasResources);

    // Orders already given leave the list, so entry 0 is the next open one in each round. Before
    // the rounds 0, 1 and 2 steps are pending, and the third order ends the row and closes the
    // window.
    for (int given = 0; given < 3; ++given) {
        const auto steps = WindowPart<GUIList>(town, "steps").Items<UIRowOrderView>();
        EXPECT_EQ(std::ranges::count(steps, UIRowOrderView::ElementState::Pending,
                                     [](const auto& step) { return step->State.Value(); }),
                  given);
        orders().at(0)->GiveAction.Value()();
        town.Step(2);
    }
    EXPECT_FALSE(window.IsOpened());
    town.Play(10);
    EXPECT_FALSE(OpenForBoard<UIRowOrders>());
    // Moves the clock past the end of the 60-second trip with a single frame, so the time is up
    // but the vehicle has not driven in. Opening is still refused, yet the window appears by
    // itself once the vehicle arrives in the next 4 seconds.
    town.PassTime(60);
    town.Step();
    EXPECT_FALSE(OpenForBoard<UIRowOrders>());
    town.Play(4);
    EXPECT_TRUE(window.IsOpened());
}

TEST(RowOrdersWindow, TheMapFollowsAnOrderThatAVideoHasReplaced) {
    TestOrders town(
        {.board = TestOrders::Row,
         .viewParts = R"({"type": "ModeSwitcher", "key": "look", "ModeObjects": [{}, {}]}, {"type": "DeliveryBubble",
                         "_owner": 1, "keys": ["ann", "bob", "eve"], "_modeSwitcher": "#look"})",
         .windows = RowOrdersLayout});
    TestAds& ads = TestAds::Install();
    // All three orders ask for a cake, so the 9 bread are of no use and the bubble is not ready.
    // The video replaces the first order with one from the usual task, which asks for bread, and
    // the bubble must notice.
    for (int slot : {0, 1, 2}) town.Slot(slot)->Tasks = {MakeShared<QuestTask>(TestItems::Record("cake"), 1)};
    town.Own("bread", 9);
    ASSERT_TRUE(OpenForBoard<UIRowOrders>());
    const DeliveryBubble& bubble = town.ViewPart<DeliveryBubble>();
    EXPECT_EQ(bubble.mode(), DeliveryBubble::Mode::NotReady);
    WindowPart<GUIList>(town, "orders").Items().front()->Find<UIVideoButton>()->RunVideo();
    ads.Finish();
    town.Step(2);
    EXPECT_EQ(bubble.mode(), DeliveryBubble::Mode::IsReady);
}

TEST(DeskWindow, SendsOrdersThenPaysAndRenewsThemInsteadOfOpening) {
    // Makes the fields of one box. Both boxes share the "wish" card and the "modes" switcher, and
    // only the shine is their own.
    const auto box = [](int index) {
        return fmt::format(
            R"("EntityDeskOrderItem", "_taskItem": "#wish", "_shineRotate": "#shine{}", "_modeSwitcher": "#modes")",
            index);
    };
    TestOrders town(
        {.board = TestOrders::Timed + std::string(R"(, "boxCount": 2)"),
         .windows = OrderWindow(
             R"({"type": "UIEntityDeskOrder", "_timerText": "#time", "_detailPanel": "#detail", "_sliderText": "#sent",
                             "_updateTasksVideoButton": "#renew", "_addNotExistItemVideoButton": "#help", "_items": ["#box0", "#box1"]})",
             {{"time", PartLabel},
              {"sent", PartLabel},
              {"renew", PartVideo},
              {"help", PartVideo},
              {"send", PartButton},
              {"needs", PartCards},
              {"rewards", PartCards},
              {"modes", PartModes},
              {"shine0", PartLabel},
              {"shine1", PartLabel},
              {"box0", box(0)},
              {"box1", box(1)},
              {"detail",
               R"("EntityDeskDetailPanel", "_completeButton": "#send", "_taskItems": "#needs", "_rewardsList": "#rewards",
                                        "_orderDetailsModeSwitcher": "#modes", "_sendButtonModeSwitcher": "#modes")"}},
             R"({"template": "card", "key": "wish"})")});
    TestAds& ads = TestAds::Install();
    const auto isShown = [&](const char* video) {
        return WindowPart<UIVideoButton>(town, video).GetObject().IsActive();
    };
    const auto send = [&](const char* name) {
        WindowPart<EntityDeskOrderItem>(town, name).OnClick();
        WindowPart<Button>(town, "send").OnClick.Raise();
    };
    town.Own("bread", 1);
    ASSERT_TRUE(OpenForBoard<UIEntityDeskOrder>());
    EXPECT_TRUE(isShown("renew") && isShown("help"));
    // The player has 1 of the 2 bread that an order needs. The ad makes up for the missing one, so
    // box 1 can be sent right after it.
    WindowPart<UIVideoButton>(town, "help").RunVideo();
    ads.Finish();
    EXPECT_FALSE(isShown("help"));
    send("box1");
    EXPECT_EQ(WindowPart<Label>(town, "sent").Text(), "1/2");
    WindowPart<EntityDeskOrderItem>(town, "box1").OnClick();
    EXPECT_EQ(WindowPart<GUIList>(town, "needs").Items().front()->Find<Label>()->Text(), "2/2") << "it is loaded";
    EXPECT_FALSE(isShown("renew"));

    // Sending the second of two boxes completes the load. The window closes and refuses to open
    // while the van is away.
    town.Own("bread", 2);
    send("box0");
    EXPECT_FALSE(GUIManager::AnyWindowsOpened());
    EXPECT_FALSE(OpenForBoard<UIEntityDeskOrder>());
    town.Play(62);
    // This call opens nothing but collects the reward, 2 orders x 10 coins = 20. New orders then
    // fill the boxes, which the check after the reload confirms.
    EXPECT_FALSE(OpenForBoard<UIEntityDeskOrder>());
    EXPECT_EQ(town.Count("coin"), 20);
    town.Reload();
    EXPECT_TRUE(OpenForBoard<UIEntityDeskOrder>());
    EXPECT_EQ(WindowPart<EntityDeskOrderItem>(town, "box0").Quest(), town.Slot(0));
}

TEST(DeliveryOffers, SellTheRestOfATrip) {
    TestOrders town(
        {.windows = OrderWindow(
             R"({"type": "UISpeedUpMultiDelivery", "couseNowButton": "#pay", "titleText": "#text", "descriptionText": "#text",
                             "timeText": "#text", "speedUpPriceText": "#price", "rewardItems": "#rewards"})",
             {{"pay", PartButton}, {"text", PartLabel}, {"price", PartLabel}, {"rewards", PartCards}})});
    // The town's prices ask 2 gems for 60 seconds. The trip has only just begun, so the offer
    // costs 2 and leaves 1 of the 3 gems.
    town.Own("gem", 3);
    town.HandOver({0});
    ASSERT_TRUE(OpenForBoard<UISpeedUpMultiDelivery>());
    EXPECT_EQ(WindowPart<Label>(town, "price").Text(), "2");
    WindowPart<Button>(town, "pay").OnClick.Raise();
    EXPECT_EQ(town.Count("gem"), 1);
    EXPECT_TRUE(town.Board().IsTimerFinished());
    EXPECT_FALSE(GUIManager::AnyWindowsOpened());
}

// The window names the board's record in "entityData". The tests never open it themselves but
// expect it to appear when a tap on the board has paid a reward.
std::string DoublingWindow() {
    return OrderWindow(R"({"type": "UIDoubleDelivery", "entityData": "entities#board", "adTag": "orders",
                           "takeReward": "#take", "increaseReward": "#double", "rewards": "#rewards"})",
                       {{"take", PartButton}, {"double", PartButton}, {"rewards", PartCards}});
}

TEST(DeliveryOffers, DoubleOnlyARewardThatWasPaid) {
    TestOrders town({.board = R"("needAllTaskComplete": false)", .windows = DoublingWindow()});
    TestAds& ads = TestAds::Install();
    DeliveryController::DropRequest(town.Board(), town.Slot(2));
    town.HandOver({0});
    town.Play(8);
    // Thirty bread fill the barn, so the wood in the reward has no room. The tap can't pay, and no
    // offer to double may appear.
    town.Own("bread", 30);
    town.TapBoard();
    EXPECT_FALSE(GUIManager::AnyWindowsOpened());

    town.Own("bread", 0);
    town.TapBoard();
    WindowPart<Button>(town, "double").OnClick.Raise();
    ads.Finish();
    // 10 coins paid once and doubled once. A payment by the first tap would have changed this sum.
    EXPECT_EQ(town.Count("coin"), 20);
}

TEST(DeliveryOffers, DoubleAllOrdersThatWerePaidAtOnce) {
    TestOrders town({.board = TestOrders::Timed, .windows = DoublingWindow()});
    TestAds& ads = TestAds::Install();
    town.HandOver({0, 1, 2});
    town.Play(62);
    town.TapBoard();
    const double paid = town.Count("coin");
    // More than the 10 coins of a single order shows that one tap paid for several. The ad must
    // then add the whole sum again, not just one order's share.
    EXPECT_GT(paid, 10);
    WindowPart<Button>(town, "double").OnClick.Raise();
    ads.Finish();
    EXPECT_EQ(town.Count("coin"), paid * 2);
}

}  // namespace Tolvar::SDK
