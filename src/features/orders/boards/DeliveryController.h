#pragma once

#include "engine/events/Action.h"
#include "orders/boards/EntityDelivery.h"

namespace Tolvar::SDK {

/// The rules of all order boards. A board goes through this cycle:
///
/// 1. `GenerateRequests` fills the slots.
/// 2. `CompleteRequest` takes the items of a request. The vehicle leaves at once, or when no other request waits.
/// 3. The board's transport view calls `TransportInPark` when the vehicle is back, and the rewards become ready.
/// 4. `GetReward` pays each of them, and the spent slots are refilled.
///
/// Listeners hear the events of all boards, so they must compare the board first.
class DeliveryController {
public:
    /// Precedes the error of a failing listener in the log. Such a listener never stops the board or other listeners.
    static constexpr std::string_view LogTag = "[DeliveryController] ";

    using BoardEvent = StaticEvent<EntityDelivery&>;
    using RequestEvent = StaticEvent<EntityDelivery&, QuestInfo&>;

    static BoardEvent OnReset;
    /// Raised by every generation pass, even one that changes nothing.
    static BoardEvent OnGenerate;
    /// Raised when the items have been paid, just before the request becomes `Pending`.
    static RequestEvent OnRequestComplete;
    static RequestEvent OnDropRequest;
    /// Raised when the board sends its vehicle because no request waits any longer, or its time is over.
    static BoardEvent OnAllRequestComplete;
    static RequestEvent OnSpeedUpDroppedRequest;
    static BoardEvent OnGetAdsBonus, OnInstantComplete;
    /// Raised when the requests that were on their way have become `Complete`.
    static BoardEvent OnTimerFinished;
    /// Raised with the request being collected when it is paid, and also for each blocked slot that is released.
    static RequestEvent OnGetReward;
    /// Raised exactly once for each paid reward, with the items that the player got.
    static StaticEvent<EntityDelivery&, const ItemList&> OnRewardPaid;
    /// Raised when the vehicle parks, which may be before `OnTimerFinished`.
    static BoardEvent OnTransportInPark;
    static BoardEvent OnArriveTimeChanged;

    // The player's actions --------------------------------------------------------------------------------------------

    /// Charges the items of an active request, offering to buy the missing ones, and hands it over.
    static void CompleteRequest(EntityDelivery& board, Shared<QuestInfo> request);
    /// Pays the reward of a delivered request. If it doesn't fit, it keeps waiting and a storage upgrade is offered.
    static void GetReward(EntityDelivery& board, Shared<QuestInfo> request);
    /// Returns false if the request isn't on the board, can't be skipped or has already been handed over.
    static bool DropRequest(EntityDelivery& board, Shared<QuestInfo> request);
    /// Charges gems for the rest of the trip. `onSuccess` runs before `InstantComplete`.
    static void SpeedUp(EntityDelivery& board, Action<> onSuccess = {});
    static void SpeedUpPartial(EntityDelivery& board, int seconds);
    /// Ends the vehicle's trip free of charge. Does nothing if no vehicle is out.
    static void InstantComplete(EntityDelivery& board);
    /// Charges gems for the rest of a dropped request's wait.
    static void SpeedUpDroppedTask(EntityDelivery& board, Shared<QuestInfo> request, Action<> onSuccess = {});
    /// Only announces the bonus; the caller grants it.
    static void GetAdsBonus(EntityDelivery& board) { OnGetAdsBonus.RaiseAndLog(LogTag, board); }

    // The steps of the cycle ------------------------------------------------------------------------------------------

    /// Refills slots and sends the vehicle when either is due. All timers of a board end here.
    static void CheckState(EntityDelivery& board);
    /// Fills the empty and spent slots, or all slots with `force`. Does nothing while the vehicle is on its way or a
    /// reward waits.
    static void GenerateRequests(EntityDelivery& board, bool force = false);
    /// Returns a new active request, from the target `requestIndex` if that may give one. Returns null if the target
    /// has no generator.
    static Shared<QuestInfo> GenerateRequest(EntityDelivery& board, int requestIndex);
    /// Sends the vehicle.
    static void AllRequestComplete(EntityDelivery& board);
    static void TransportInPark(EntityDelivery& board);
    /// Counts one collected reward, and opens the bonus lootbox if enough have been counted.
    static void TryGetBonus(EntityDelivery& board);

    // Maintenance -----------------------------------------------------------------------------------------------------

    static void AfterLoadInit(EntityDelivery& board);
    static void OnBeforeDestroy(EntityDelivery& board);
    static void OnLevelUp(EntityDelivery& board, Player& player);
    static void OnRepaired(EntityDelivery& board, EntityBase& repaired);
    /// Recalls the vehicle and replaces all requests.
    static void Reset(EntityDelivery& board);
    /// A negative `size` means the board's `BoxCount`.
    static void SetNewRequestSize(EntityDelivery& board, int size = -1);

private:
    static void HandOver(EntityDelivery& board, const Shared<QuestInfo>& request);
    static bool PayReward(EntityDelivery& board, const Shared<QuestInfo>& request);
    static void FillSlots(EntityDelivery& board);
    static void ReplaceDuplicates(EntityDelivery& board);
    static void CompleteFirstBatch(EntityDelivery& board);
};

}  // namespace Tolvar::SDK
