/*
 * Checks what a delivery board shows while its orders are handed over, carried away, paid and
 * replaced: van, driver, bubble, chests, helicopter, lesson stages and slot counter. A test builds
 * a TestOrders town, changes stock or orders with calls such as Own and HandOver, lets time run
 * with Play or Step, and then reads the views. Slots are compared as text with one letter for each
 * slot, so "CAA" means that only the first of three has changed. Seconds add up within a test, so
 * moving or resizing one Play shifts the expectations after it.
 */
#include "engine/animation/StateAnimator.h"
#include "engine/drawing/SpriteView.h"
#include "orders/boards/DeliveryBubble.h"
#include "orders/boards/DeliveryStages.h"
#include "orders/boards/DeliveryViews.h"
#include "orders/boards/DriverViewController.h"
#include "orders/boards/TaskChest.h"
#include "orders/TestOrders.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "presentation/tweeners/Rotator.h"
#include "progression/stages/Tutorial.h"
#include "units/vehicles/VehicleController.h"
#include "units/vehicles/VehiclePath.h"
#include "units/vehicles/VehicleViewController.h"
#include "world/bubbles/ItemProgressBubble.h"

namespace Tolvar::SDK {

namespace {

// Looks the object up anew on each call. The board's view must have a descendant called "present",
// because the result is dereferenced directly.
bool IsPresentShown() { return TestOrders::Board().ViewGameObject()->Descendant("present")->IsActive(); }

// Returns an object with a chest of the class `type`, whose state machine has only parameters.
std::string ChestObject(const std::string& type, const std::string& children) {
    // The text in `children` is pasted between the brackets of a JSON array, so it must be empty
    // or a comma-separated list of objects. The references "#lid", "#box" and "#signals" point to
    // the keys of the neighbouring components, so a key and its references must be renamed
    // together.
    return R"({"children": [)" + children +
           R"(], "components": [{"type": "StateAnimator", "key": "lid", "machine": "chest-motion"},
        {"type": "AnimatorEventReciever", "key": "signals"}, {"type": "ChestViewController", "key": "box", "_animator": "#lid"},
        {"type": ")" +
           type + R"(", "chest": "#box", "_animatorEventReciever": "#signals"}]})";
}

// Both files are written before the template is requested, since the chest names its state machine
// "chest-motion". The only state has no transitions, so the parameters tell directly what the view
// has set.
SceneObject& SpawnChest(const TestOrders& town, const std::string& type, const std::string& children = "") {
    town.Write("chest-motion.json", R"({"type": "StateMachine", "layers": [{"states": [{"name": "idle"}]}],
        "parameters": [{"name": "IsVisible"}, {"name": "IsOpen"}, {"name": "IsReady"}]})");
    town.Write("chest.json", R"({"object": )" + ChestObject(type, children) + "}");
    return Assets::Get<Template>("chest")->Spawn();
}

// The order of the checks decides when several parameters are set: a chest that is not visible is
// "hidden" whatever else holds, and one that is both ready and open counts as "ready".
std::string LookOf(SceneObject& chest) {
    const StateAnimator& lid = *chest.Find<StateAnimator>();
    if (!lid.GetBool("IsVisible")) return "hidden";
    return lid.GetBool("IsReady") ? "ready" : lid.GetBool("IsOpen") ? "open" : "closed";
}

}  // namespace

// The checks fall 50, 59 and 61 seconds after the order is handed over. At 59 the van is already
// parked and available, yet the present must stay hidden; by 61 the slot has turned to "C" and the
// present appears. Parking alone must therefore not reveal it.
TEST(DeliveryTransport, ComesBackForTheArrivalTimeAndShowsThePresentThoughItParksEarly) {
    TestOrders town({});
    town.HandOver({0});
    town.Play(50);
    EXPECT_FALSE(town.Van().isAvailable());
    EXPECT_EQ(town.Van().Cargo(), CargoTransportViewController::CargoState::Reward);
    town.Play(9);
    EXPECT_TRUE(town.Van().isAvailable());
    EXPECT_FALSE(IsPresentShown());
    town.Play(2);
    EXPECT_EQ(town.Slots(), "CAA");
    EXPECT_TRUE(IsPresentShown());

    // The tap goes to the van and not to the board, and it must still pay the 10 coins, remove the
    // present and empty the cargo.
    town.Van().OnTap();
    town.Step(3);
    EXPECT_EQ(town.Count("coin"), 10);
    EXPECT_FALSE(IsPresentShown());
    EXPECT_EQ(town.Van().Cargo(), CargoTransportViewController::CargoState::Empty);
}

TEST(DeliveryTransport, MakesItsTripEvenIfTheOrdersAreReadyBeforeItHasComeIn) {
    TestOrders town({.board = R"("needAllTaskComplete": true)"});
    int returns = 0;
    DeliveryController::OnTransportInPark.Add(&town.Items(), [&] { ++returns; });
    // Raising the reset by hand sets the van moving before the orders are handed over. The ASSERT
    // below stops the test if it is not under way, because the later checks would then prove
    // nothing.
    DeliveryController::OnReset.Raise(town.Board());
    town.HandOver({0, 1, 2});
    ASSERT_TRUE(town.Van().IsMoving());
    town.Play(7);
    EXPECT_EQ(town.Van().Cargo(), CargoTransportViewController::CargoState::Reward) << "it has been to the far end";
    EXPECT_EQ(returns, 0);
    town.Play(5);
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(town.Slots(), "CCC");
}

// Moving arriveTime one second into the past finishes the timer without any frame being played, so
// the van has had no time to unload. A tap at that moment must leave SendCount at 1.
TEST(DeliveryTransport, IsNotSentAgainByATapBeforeItIsUnloaded) {
    TestOrders town({.board = TestOrders::Timed});
    town.HandOver({0, 1, 2});
    ASSERT_EQ(town.Slots(), "PPP");
    town.Board().arriveTime = Deadline::In(-1);
    town.TapBoard();
    EXPECT_EQ(town.Board().SendCount, 1);
    EXPECT_TRUE(town.Board().IsTimerFinished());
}

// The second round proves that the board can be used again after a short trip: the total is 10
// coins after the first tap and 20 after the second.
TEST(DeliveryTransport, ReturnsFromATripThatIsShorterThanItsLoading) {
    TestOrders town({.board = R"("needAllTaskComplete": false)"});
    for (int trip = 1; trip <= 2; ++trip) {
        town.HandOver({0});
        town.Play(8);
        town.TapBoard();
        EXPECT_EQ(town.Count("coin"), 10 * trip);
    }
}

// Each case starts with 2 gems and must end with none, 10 coins and a single arrival, whenever the
// speed-up comes.
TEST(DeliveryTransport, CanBeSpedUpAtAnyMomentOfTheTrip) {
    struct Case {
        int seconds;
        // Set for the case that reloads the game twice before the speed-up, so that the trip is
        // continued from saved data.
        bool isReloaded = false;
    };
    // The moments cover the departure (0 to 2), the middle (30) and the last seconds before the
    // arrival (56 and 59).
    for (const auto& [seconds, isReloaded] :
         {Case{0}, Case{1}, Case{2}, Case{30}, Case{56}, Case{59}, Case{20, true}}) {
        SCOPED_TRACE(seconds);
        TestOrders town({});
        int arrivals = 0;
        DeliveryController::OnTimerFinished.Add(&town.Items(), [&] { ++arrivals; });
        town.Own("gem", 2);
        town.HandOver({0});
        town.Play(seconds);
        if (isReloaded) town.ReloadTwice();
        DeliveryController::SpeedUp(town.Board());
        town.Play(isReloaded ? 8 : 5);
        town.TapBoard();
        EXPECT_EQ(town.Count("gem"), 0);
        EXPECT_EQ(town.Count("coin"), 10);
        EXPECT_EQ(arrivals, 1);
        // Watches another minute so that the original arrival time passes too. For the case of 0
        // seconds it would come after about 60, and an outdated timer that moved the van again
        // would be caught here.
        for (int second = 0; second < 60; ++second) {
            ASSERT_FALSE(town.Van().IsMoving()) << second << " s later";
            town.Play(1);
        }
    }
}

// The numbers add up to the usual minute: 10 seconds played, 40 skipped and 9 played make 59, so
// the slot is still "P". Two more make 61, and it is "C".
TEST(DeliveryTransport, FollowsAPartialSpeedUp) {
    TestOrders town({});
    town.HandOver({0});
    town.Play(10);
    DeliveryController::SpeedUpPartial(town.Board(), 40);
    town.Play(9);
    EXPECT_EQ(town.Slots(), "PAA");
    town.Play(2);
    EXPECT_EQ(town.Slots(), "CAA");
}

TEST(DeliveryDriver, LeavesWithTheVehicleAndIsCreatedOnlyOnce) {
    TestOrders town(
        {.viewParts = R"({"type": "DriverViewController", "driver": 2, "_vehicle": "#van", "createEvent": "All"})"});
    // Converts the reference to the driver's view into a bool, which is false while the driver is
    // away with the vehicle.
    const auto isShown = [&] { return static_cast<bool>(town.ViewPart<DriverViewController>().Driver->ViewObject()); };
    EXPECT_TRUE(isShown());
    town.HandOver({0});
    town.Play(3);
    EXPECT_FALSE(isShown());
    town.Play(60);
    EXPECT_TRUE(isShown());
    // Loading must find the existing driver again. Creating one on each load would raise the
    // number of entities above two.
    town.ReloadTwice();
    EXPECT_EQ(PlayerEntities::Current()->GetEntities().size(), 2u);
}

// One bread is too little for the order and nine are enough, so the mode has to follow the stock
// in both directions. After the order is handed over, the remaining bread must not make the bubble
// ready again.
TEST(DeliveryBubble, IsReadyOnlyWhileAnOrderOfItsTargetsCanBeSent) {
    TestOrders town({.viewParts = R"({"type": "ModeSwitcher", "key": "look", "ModeObjects": [{}, {}]},
        {"type": "DeliveryBubble", "_owner": 1, "keys": ["bob"], "_modeSwitcher": "#look"})"});
    const auto isReady = [&] { return town.ViewPart<DeliveryBubble>().mode() == DeliveryBubble::Mode::IsReady; };
    EXPECT_TRUE(isReady());
    EXPECT_EQ(town.ViewPart<DeliveryBubble>().CurrentQuest()->questGiver, 1);
    town.Own("bread", 1);
    EXPECT_FALSE(isReady());
    town.Own("bread", 9);
    EXPECT_TRUE(isReady());
    town.HandOver({0});
    EXPECT_FALSE(isReady());
}

TEST(TaskChest, FollowsItsRequestUnlessLocked) {
    TestOrders town({});
    SceneObject& object = SpawnChest(town, "TaskChestViewController");
    TaskChestViewController& chest = *object.Find<TaskChestViewController>();
    // Collects item changes as text, such as "bread -2;", so that one comparison checks the item,
    // the amount and how often it was reported.
    std::string played;
    PlayerItems::ItemUpdatedEventEndGlobal.Add(&chest, [&](const ItemChange& change) {
        played += fmt::format("{} {};", Item::Get(change.id)->Name(), change.count);
    });
    // Works on a copy, so the state changes below are made on the chest's own request and not on
    // the one in the board's slot.
    const Shared<QuestInfo> request = town.Slot(0)->Clone();
    EXPECT_EQ(LookOf(object), "hidden");
    chest.Init(request, {});
    object.Find<AnimatorEventReciever>()->MakeEvent("onshow");
    EXPECT_EQ(LookOf(object), "open");

    request->SetState(QuestState::Pending);
    town.Play(3);
    EXPECT_EQ(LookOf(object), "closed");
    // Locking and unlocking at once must not repeat the delivery of the goods: exactly one "bread
    // -2;" is expected. The exchange also empties the text for the reward that follows.
    chest.SetLock(true);
    chest.SetLock(false);
    town.Play(1);
    EXPECT_EQ(std::exchange(played, {}), "bread -2;");

    // While locked, the chest keeps its old look although the request is complete. Unlocking has
    // to catch up with the missed state, without a further change of the request.
    chest.SetLock(true);
    request->SetState(QuestState::Complete);
    EXPECT_EQ(LookOf(object), "closed");
    chest.SetLock(false);
    EXPECT_EQ(LookOf(object), "ready");
    request->SetState(QuestState::None);
    town.Play(1);
    EXPECT_NE(played.find("coin 10;"), std::string::npos);
    EXPECT_EQ(LookOf(object), "closed");
}

TEST(TaskChest, ShowsItsWishOnlyAtHome) {
    TestOrders town({});
    town.Write("wish.json",
               R"({"object": {"components": [{"type": "ItemProgressBubble", "CountText": "#text", "ItemImage": "#icon"},
        {"type": "WorldLabel", "key": "text"}, {"type": "SpriteView", "key": "icon"}]}})");
    town.Write("bubbles.json", R"({"object": {"components": [{"type": "Tolvar.SDK.Bubbles", "prefabs": ["wish"]}]}})");
    Assets::Get<Template>("bubbles")->Spawn();
    // Spawns a chest with a place for a bubble and looks for a bubble in the scenes. The result is
    // read before the crate is destroyed, and destroying it keeps the first crate out of the
    // second call.
    const auto showsWish = [&] {
        SceneObject& crate = SpawnChest(town, "TaskChestViewController", R"({"components": [{"type": "BubbleNode"}]})");
        crate.Find<TaskChestViewController>()->Init(town.Slot(0)->Clone(), {});
        town.Step(2);
        const bool isShown = static_cast<bool>(Scenes::FindFirst<ItemProgressBubble>());
        crate.DestroyNow();
        return isShown;
    };
    EXPECT_TRUE(showsWish());
    town.AllowErrors("Storage with tag");  // In this test, a friend has no storages.
    town.Finish(Player::Create().LoadProfile({}));
    EXPECT_FALSE(showsWish()) << "it would count the visitor's goods";
}

TEST(DeliveryBoxes, AreHiddenDuringATripAndBackWithTheNextRequests) {
    TestOrders town({.board = TestOrders::Row});
    SceneObject& box = SpawnChest(town, "TaskChestViewController");
    // Resolves every reference to the same chest, ignoring the name and the type asked for. That
    // is enough here because "_boxes" holds a single entry.
    struct OneBox final : FieldContext {
        explicit OneBox(SceneObject& object) : box(object) {}
        Object* Find(std::string_view, const Type&) override { return box.Find<TaskChestViewController>().Get(); }
        SceneObject& box;
    } context(box);
    auto& boxes = SceneObject::Create("boxes").Add<DeliveryBoxesViewController>();
    ReadFields(boxes, *Json::Read(R"({"_boxes": ["#box"]})").Map(), context);
    boxes.Init(town.Board(), town.Board().EntityData());

    // The van parks early, so the board regenerates without ever reporting a finished timer.
    for (int round = 0; round < 2; ++round) {
        EXPECT_NE(LookOf(box), "hidden");
        // A tap on the box hands over the first order, which is why only orders 1 and 2 are left
        // for HandOver. The bread is refilled in between so that both can be paid in each round.
        box.Find<TaskChestViewController>()->OnTap();
        EXPECT_EQ(town.Slots(), "PAA");
        town.Own("bread", 10);
        town.HandOver({1, 2});
        town.Play(5);
        EXPECT_EQ(LookOf(box), "hidden");
        // Lets the trip end and new requests come. The check at the top of the next round is the
        // one that proves the box is back.
        town.Play(60);
    }
}

// A tap has no effect until OnTapDelegate has a handler that returns true. After that, the
// animation events lead the chest through its remaining steps, and `steps` records the order of
// the notifications.
TEST(RewardChest, RunsThroughItsStepsAfterAPermittedTap) {
    TestOrders town({});
    SceneObject& object = SpawnChest(town, "ChestRewardViewController");
    ChestRewardViewController& chest = *object.Find<ChestRewardViewController>();
    AnimatorEventReciever& clips = *object.Find<AnimatorEventReciever>();
    std::string steps;
    ChestRewardController::OnReady.Add(&chest, [&] { steps += "ready "; });
    ChestRewardController::OnTakeReward.Add(
        &chest, [&](ChestRewardViewController&, const ItemList& items) { steps += Names(items); });
    ChestRewardController::OnFinish.Add(&chest, [&] { steps += " finished"; });

    chest.Init({town.Some("coin", 5)});
    // The name "unknown" stands between two real events to show that an unrecognised one does not
    // disturb the sequence.
    for (const char* event : {"OnShow", "unknown", "OnOpen"}) clips.MakeEvent(event);
    chest.OnTap();
    town.Play(3);
    EXPECT_EQ(LookOf(object), "open");

    chest.OnTapDelegate.Add(&chest, [] { return true; });
    chest.OnTap();
    town.Play(3);
    EXPECT_EQ(LookOf(object), "closed");
    for (const char* event : {"OnDrop", "OnClose"}) clips.MakeEvent(event);
    EXPECT_EQ(LookOf(object), "hidden");
    clips.MakeEvent("OnHide");
    EXPECT_EQ(steps, "ready coin x5 finished");
    // The chest only announces its reward through OnTakeReward. Adding the items to the stock is
    // left to the listener, and this one does not do it.
    EXPECT_EQ(town.Count("coin"), 0);
}

TEST(DeliveryHelicopter, SpinsUpSlowlyAtHomeAndStopsAtOnceFarAway) {
    TestOrders town({});
    town.Write("helicopter.json", R"({"object": {"components": [
        {"type": "HelicopterViewController", "propellers": [{"Rotator": "#rotor", "Particles": "#dust"}]},
        {"type": "VehiclePath", "points": [{"target": "#far", "limit": 5}]}],
        "children": [{"key": "far", "position": [0, 0, 9]}, {"key": "dust", "components": [{"type": "Particles"}]},
                     {"key": "rotor", "components": [{"type": "Rotator3D", "RotationSpeed": [0, 100, 0]}]}]}})");
    SceneObject& helicopter = Assets::Get<Template>("helicopter")->Spawn();
    const Rotator3D& rotor = *helicopter.FindBelow<Rotator3D>();
    VehicleController::StartPath(*helicopter.Find<VehicleViewController>(), *helicopter.Find<VehiclePath>());
    // Twelve frames of an eighth of a second make 1.5 seconds, which catches the rotor midway,
    // between 61 and 69 of its full 100. Two seconds later it must have reached exactly 100.
    town.Step(12, 1.0 / 8);
    EXPECT_NEAR(rotor.RotationSpeed.y, 65, 4);
    town.Play(2);
    EXPECT_EQ(rotor.RotationSpeed.y, 100);
    town.Play(2);
    EXPECT_FALSE(rotor.IsEnabled());
}

// The conditions are passed in the order of the components, and one that already holds is skipped
// at once. Handing over the order thus jumps from "handed over" past "run" and the instant
// delivery to "arrived".
TEST(DeliveryStages, FollowAnOrderFromItsItemsToItsReward) {
    TestOrders town({});
    town.Own("bread", 0);
    town.Write("lesson.json",
               R"({"object": {"components": [{"type": "Tutorial", "SavegameKey": "orders", "AutoStart": "Once"}],
        "children": [{"components": [{"type": "TutorialActionSetTarget", "data": ["board"]},
            {"type": "TutorialConditionBoardCollected", "State": "OrderReady", "customName": "ready"},
            {"type": "TutorialConditionBoardCollected", "State": "QuestDone", "customName": "handed over"},
            {"type": "TutorialConditionBoardCollected", "State": "IsRun", "customName": "run"},
            {"type": "TutorialActionInstantCompleteDelivery", "_multiDelivery": "entities#board"},
            {"type": "TutorialConditionCargoArrived", "customName": "arrived"},
            {"type": "TutorialConditionBoardCollected", "State": "RewardCollected", "customName": "collected"},
            {"type": "TutorialActionDeliveryCall", "callType": "Send"},
            {"type": "TutorialConditionVehicleStop"},
            {"type": "EntityTrain_ForceTask"}]}]}})");
    SceneObject& lesson = Assets::Get<Template>("lesson")->Spawn();
    // Returns the name of the first condition that is playing, or "nothing" if none is.
    const auto waiting = [&] {
        for (const Ref<TutorialCondition>& stage : lesson.FindAllBelow<TutorialCondition>()) {
            if (stage->IsPlaying()) return stage->name();
        }
        return std::string("nothing");
    };
    lesson.Find<Tutorial>()->Begin();
    town.Step(3);
    EXPECT_EQ(waiting(), "ready");
    town.Own("bread", 2);
    EXPECT_EQ(waiting(), "handed over");
    town.HandOver({0});
    EXPECT_EQ(waiting(), "arrived");
    town.Play(6);
    EXPECT_EQ(waiting(), "collected");
    town.TapBoard();
    EXPECT_EQ(town.Van().Cargo(), CargoTransportViewController::CargoState::Cargo);
    // The message comes from the last component of the list, so finding it in the log shows that
    // the lesson has passed all the stages before it.
    EXPECT_NE(town.TakeLog().find("[EntityTrain_ForceTask] Удалите"), std::string::npos);
}

TEST(AchievementConditionMultidelivery, CountsNoEmptyVehicle) {
    TestOrders town({.board = TestOrders::Row});
    town.Write("feat.json", R"({"object": {"components": [{"type": "Tutorial", "SavegameKey": "feat"}], "children": [
        {"components": [{"type": "AchievementConditionMultidelivery", "entities": ["entities#board"]}]}]}})");
    SceneObject& feat = Assets::Get<Template>("feat")->Spawn();
    const auto& condition = *feat.FindBelow<AchievementConditionMultidelivery>();
    feat.Find<Tutorial>()->Begin();
    // Lets the orders expire untouched. The slots then read "---", and a vehicle that leaves with
    // nothing must not fulfil the condition; only the full hand-over further down does.
    town.PassTime(601);
    town.Play(3);
    EXPECT_EQ(town.Slots(), "---") << "the time is over";
    EXPECT_TRUE(condition.IsPlaying());
    town.PassTime(60);
    town.Play(10);
    town.HandOver({0, 1, 2});
    EXPECT_FALSE(condition.IsPlaying());
}

// The expected sprite has the number of slots, limited to the last sprite available. With three
// slots, 5 sprites give "number3", 2 give "number1", and an empty list shows no sprite at all.
TEST(DeliveryRequestCountView, ShowsTheNumberOfSlotsOrItsHighestNumber) {
    for (const int sprites : {5, 2, 0}) {
        SCOPED_TRACE(sprites);
        std::vector<std::string> numbers;
        for (int i = 0; i < sprites; ++i) numbers.push_back(fmt::format(R"("number{}")", i));
        TestOrders town({.viewParts = R"({"type": "SpriteView", "key": "sign"},
            {"type": "DeliveryRequestCountView", "orderCount": "#sign"})"});
        for (int i = 0; i < sprites; ++i) town.Write(fmt::format("number{}.json", i), R"({"type": "Sprite"})");
        town.Fill(town.ViewPart<DeliveryRequestCountView>(),
                  fmt::format(R"({{"numbers": [{}]}})", fmt::join(numbers, ", ")));
        // One order is handed over first, and the sign still has to show 3: it counts the slots
        // and not the orders that are left.
        town.HandOver({0});
        const Ref<Sprite> shown = town.ViewPart<SpriteView>().GetSprite();
        EXPECT_EQ(shown ? shown->AssetId() : "none", sprites == 5 ? "number3" : sprites == 2 ? "number1" : "none");
    }
}

}  // namespace Tolvar::SDK
