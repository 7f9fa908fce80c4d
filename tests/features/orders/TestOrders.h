/*
 * Builds a small game around one order board, so that tests can send, collect and reload orders in
 * simulated time. Prepare writes the content files as JSON before the TestPlayer base is
 * constructed, and the constructor body then sets up storages, prices, windows and the board.
 * Tests vary the town through the strings in Setup, which are pasted into that JSON and must fit
 * its syntax. Board, Slot and ViewPart look their objects up on each call, so they don't hold on
 * to objects from before a reload.
 */
#pragma once

#include <gtest/gtest.h>

#include "core/config/SceneData.h"
#include "engine/canvas/Label.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/TestItems.h"
#include "orders/boards/CargoTransport.h"
#include "orders/boards/DeliveryController.h"
#include "orders/Types.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {

/// A town for order boards, with a barn for 30 goods. Every order asks for 2 bread and pays 10 coins and 1 wood. The
/// boards' van takes about two seconds each way.
class TestOrders : public TestItems, public TestPlayer {
public:
    // With a trip of 60 seconds, tests play 62 to have the van back as well. Dropped orders wait
    // for one of the two timeouts, so 31 seconds or more outlast both.
    static constexpr const char* PerRequest =
        R"("needAllTaskComplete": false, "deliveryTime": [60], "timeout": [5, 30])";
    static constexpr const char* Timed =
        R"("useAvailableTime": true, "availableTimeout": [600], "deliveryTime": [60], "firstInstantSend": false)";
    /// Steps 1, 2 and 3 pay 100, 200 and 400 candies.
    static inline const std::string Row = Timed + std::string(R"(, "customComponents": [{"type": "CCDeliveryTaskRow",
        "taskData": "tasks#step", "rewardLootbox": 0, "rewardsSetting": [
            {"StepNumber": 1, "AdditionalArgs": {"N": 100}}, {"StepNumber": 2, "AdditionalArgs": {"N": 200}},
            {"StepNumber": 3, "AdditionalArgs": {"N": 400}}]}])");

    // The strings are fragments without a leading comma, as Prepare adds one where it is needed.
    // "TaskId" in the targets refers to the ids in tasks.json: 0 is the usual order and 2 the
    // premade one.
    struct Setup {
        std::string board = PerRequest;                 // the fields of the board's behaviour
        std::string viewParts = {}, viewChildren = {};  // additions to its view
        std::string windows = {};
        std::string targets =
            R"({"Name": "ann", "TaskId": 0}, {"Name": "bob", "TaskId": 0}, {"Name": "eve", "TaskId": 0})";
        void (*registerTypes)() = RegisterOrdersTypes;
    };

    // Prepare runs as an argument of the second base class. TestItems is complete by then, so its
    // Write can be used, and the files are in place before the player is created.
    explicit TestOrders(const Setup& setup) : TestPlayer({}, Prepare(*this, setup)) {
        Fill(SceneObject::Create("scene").Add<SceneData>(), R"({"key": "town"})");
        Fill(Items(), R"({"storages": [{"storageName": "purse"},
            {"storageName": "barn", "filters": [{"categoryFilter": ["goods"], "includeUntagged": true}],
             "defaultSize": {"valueBase": 30}}]})");
        // The storages were written into a component that already existed, so its cache is set up
        // again before items are added.
        Items().InitCacheForced();
        Load({});
        // 60 seconds cost 2 gems, which the tests use as the price of a whole trip.
        Fill(SceneObject::Create("pricing").Add<GamePricing>(),
             R"({"timeToGems": {"60": 2}, "coinToGems": {"1000": 1}})");
        if (!setup.windows.empty()) interface = &Assets::Get<Template>("interface")->Spawn();
        // The windows are spawned before the board, and the bread comes after the barn that holds
        // it. The 20 frames give the views time to appear.
        EntityBase::Create(EntityDatabase::Instance()->Get("board"), {});
        Own("bread", 10);
        Step(20);
    }

    static PlayerItems& Items() { return *PlayerItems::Current(); }
    static double Count(std::string_view item) { return Items().ItemCount(item); }
    // Sets the stock to a count by adding the difference, which may be negative: with 10 bread in
    // stock, asking for 2 adds -8.
    static void Own(std::string_view item, double count) {
        Items().AddItem(Record(item)->ID(), count - Count(item), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    }

    static EntityDelivery& Board() { return *PlayerEntities::Current()->FindFirst<EntityDelivery>(); }
    // Throws if the index is out of range, and may return null for a slot whose order was dropped.
    static Shared<QuestInfo> Slot(int index) { return Board().Requests.at(index); }
    template<class T>
    static T& ViewPart() {
        return *Board().GetViewComponentInChildren<T>();
    }
    static CargoTransportViewController& Van() { return ViewPart<CargoTransportViewController>(); }

    /// Returns a letter for each slot: the initial of its request's state, or "-" if it is empty.
    static std::string Slots() {
        std::string letters;
        // The state's number picks the letter, so 1 gives P and 2 gives A. The text must keep the
        // order of the enum's values.
        for (const Shared<QuestInfo>& request : Board().Requests) {
            letters += request ? "NPAC"[static_cast<int>(request->State())] : '-';
        }
        return letters;
    }

    // Completes the requests directly in the controller, without a window. The slots must not be
    // empty.
    void HandOver(std::initializer_list<int> slots) {
        for (const int slot : slots) DeliveryController::CompleteRequest(Board(), Slot(slot));
        Step(2);
    }
    void TapBoard() {
        Board().GetData<ComponentMapObjectData>()->OnObjectSelect();
        Step(2);
    }
    /// Lets the clock and the frames run together.
    void Play(int seconds) {
        // Each second moves the clock first and then plays 8 frames of 1/8 second, so timers and
        // animations advance equally. Play(62) therefore runs 496 frames.
        for (int second = 0; second < seconds; ++second) {
            PassTime(1);
            Step(8, 1.0 / 8);
        }
    }
    /// Saves and loads twice, and waits for the views.
    void ReloadTwice() {
        for (int load = 0; load < 2; ++load) {
            Reload();
            Step(5);
        }
    }

    // Stays null when the setup has no windows.
    Ref<SceneObject> interface;

private:
    static auto Prepare(const TestItems& content, const Setup& setup) -> void (*)() {
        // Puts a comma before an addition but leaves an empty one empty, so the JSON around it
        // stays valid in both cases.
        const auto more = [](const std::string& text) { return text.empty() ? text : ", " + text; };
        content.Write("DataManager.json",
                      R"({"type": "DataManager", "allAssets": ["items", "entities", "tasks", "lootboxes"]})");
        content.Write("lootboxes.json", R"({"type": "LootboxData", "lootboxes": [{"id": 0}]})");
        // The reward count "N" of a step is filled in from the "AdditionalArgs" of the board's
        // row, so step 2 pays 200 candies.
        content.Write("tasks.json", R"({"type": "TaskDatabase", "records": {
            "orders/": {"settings": {"TaskItemCount": 2, "ItemDropProbability": 1,
                                     "CurrencyRewards": [{"Type": "items#coin", "PriceFormula": 10}]},
                "order": {"id": 0, "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]},
                          "RewardList": {"SourceList": [{"Items": ["items#wood"]}]}},
                "premade": {"id": 2, "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]},
                            "PremadeQuests": [{"ID": 0, "Tasks": ["items#bread 2"], "Rewards": ["items#coin 7"]}]}},
            "steps/": {"settings": {"TaskPositionsMax": 0, "ItemDropProbability": 1, "RewardItemCount": "N"},
                "step": {"id": 1, "RewardList": {"SourceList": [{"Items": ["items#candy"]}]}}}}})");
        content.Write("entities.json",
                      R"({"type": "EntityDatabase", "records": {"boards/": {"settings": {"category": "boards"},
            "driver": {"id": 2, "view": "driver"},
            "board": {"id": 1, "view": "board", "behaviour": {"type": "EntityDelivery", "deliveryTargets": [)" +
                          setup.targets + "]" + more(setup.board) + "}}}}}");
        content.Write("driver.json", R"({"object": {}})");
        // The track keeps the scale at 1 and merely gives the clip its length of 1.5 seconds. The
        // event that reports the end of loading comes at 1.4, just before the clip ends.
        content.Write("van-motion.json", R"({"type": "StateMachine",
            "layers": [{"states": [{"name": "idle"}, {"name": "load", "clip": "#load"}]}],
            "parts": {"load": {"type": "AnimationClip", "tracks": [{"field": "scale.y", "curve": [[0, 1], [1.5, 1]]}],
                               "events": [{"time": 1.4, "operation": "MakeEvent", "argument": "finishLoading"}]}}})");
        // Cargo mode 1 forces the "load" state and mode 2 the "idle" state. The loading event
        // reaches the van's controller through the receiver "events", so a van without it would
        // not learn that loading is done.
        content.Write("board.json", R"({"object": {"components": [
            {"type": "DeliveryTransportViewController", "_vehicle": "#van"}, {"type": "DeliveryViewController"},
            {"type": "PresentBoxController", "presentBox": "#present"})" +
                                        more(setup.viewParts) + R"(],
            "children": [{"name": "present", "key": "present"}, {"key": "home"}, {"key": "far", "position": [0, 0, 4]},
                {"components": [
                    {"type": "VehiclePath", "key": "out", "timeForRoute": 1,
                     "points": [{"target": "#home"}, {"target": "#far", "speed": 20, "limit": 9}]},
                    {"type": "VehiclePath", "key": "in", "timeForRoute": 5,
                     "points": [{"target": "#far"}, {"target": "#home", "speed": 20, "limit": 9}]}]},
                {"name": "van", "components": [
                    {"type": "VehicleViewController", "key": "vehicle"}, {"type": "AnimatorEventReciever", "key": "events"},
                    {"type": "StateAnimator", "key": "motion", "machine": "van-motion"},
                    {"type": "ModeSwitcher", "key": "cargo", "ModeObjects": [{}, {"Data": [
                        {"type": "ModeSwitcherAnimator", "animator": "#motion", "forceState": "load"}]}, {"Data": [
                        {"type": "ModeSwitcherAnimator", "animator": "#motion", "forceState": "idle"}]}]},
                    {"type": "CargoTransportViewController", "key": "van", "_vehicle": "#vehicle", "UnloadOnReturn": false,
                     "WarpOnSend": true, "_cargoSwitcher": "#cargo", "eventReciever": "#events",
                     "_pathOut": "#out", "_pathIn": "#in"}]})" +
                                        more(setup.viewChildren) + "]}}");
        content.Write("card.json", R"({"object": {"components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "MarkedItemPrefab", "Text": "#text"}]}})");
        content.Write("interface.json",
                      R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [)" +
                          setup.windows + "]}}");
        // Handed on to TestPlayer, which takes it as the hook for registering types.
        return setup.registerTypes;
    }
};

}  // namespace Tolvar::SDK
