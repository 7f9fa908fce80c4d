/*
 * Runs the cycle of an order board on state that the `EntityDelivery` holds: its request slots,
 * `availableTime` for the loading window and `arriveTime` for the trip. `CheckState` is the hub.
 * Handing over, dropping, collecting and the queued checks lead to it, and it decides whether to
 * refill slots, send the vehicle or look again later. A set `arriveTime` stops it until the
 * deadline is cleared, as `GetReward` does after paying. Delayed calls are queued under the
 * address of the board or request, by which they are cancelled.
 */
#include "orders/boards/DeliveryController.h"

#include <algorithm>
#include <ranges>

#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "entities/repair/ComponentRepairable.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "orders/boards/DeliveryRequests.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

Tasks& TaskStoreOf(const EntityDelivery& board) { return *Tasks::Get(board.Player()); }

// The boards of a visited town only show their saved state. Running them would pay their rewards to the visitor.
bool IsBoardRunning(const EntityDelivery& board) { return !board.IsDestroyed() && board.Player() == Player::Current(); }

Action<> StateCheckOf(EntityDelivery& board) {
    return {&board, [&board] { DeliveryController::CheckState(board); }};
}

// The extra second puts the check after the deadline: with 30 seconds left it runs after 31. An
// earlier check could still see a second remaining and would only queue itself again.
void QueueStateCheck(EntityDelivery& board, int secondsLeft) {
    Delay::CallInQueueLate(StateCheckOf(board), &board, secondsLeft + 1);
}

void CountSend(EntityDelivery& board) {
    ++board.SendCount;
    ++board.SendCountToday;
}

template<class F>
void PaySpeedUpFor(EntityDelivery& board, const Deadline& wait, F finish) {
    Payment::PaySpeedUp(wait, Action(&board, std::move(finish)), board.EntityData().Settings().PaymentTag,
                        board.ViewGameObject().Get());
}

}  // namespace

DeliveryController::BoardEvent DeliveryController::OnReset, DeliveryController::OnGenerate,
    DeliveryController::OnAllRequestComplete, DeliveryController::OnGetAdsBonus, DeliveryController::OnInstantComplete,
    DeliveryController::OnTimerFinished, DeliveryController::OnTransportInPark, DeliveryController::OnArriveTimeChanged;
DeliveryController::RequestEvent DeliveryController::OnRequestComplete, DeliveryController::OnDropRequest,
    DeliveryController::OnSpeedUpDroppedRequest, DeliveryController::OnGetReward;
StaticEvent<EntityDelivery&, const ItemList&> DeliveryController::OnRewardPaid;

// Maintenance ---------------------------------------------------------------------------------------------------------

void DeliveryController::AfterLoadInit(EntityDelivery& board) {
    if (!IsBoardRunning(board)) return;
    // A broken board gets neither requests nor timers. `OnRepaired` calls this method again after
    // the repair, and then it goes past this point.
    if (const auto repair = board.GetData<ComponentRepairableData>(); repair && repair->IsBroken()) {
        return board.subscriptions.Add<&EntityDelivery::HandleRepaired>(ComponentRepairable::OnRepaired, &board);
    }
    board.subscriptions.Add<&EntityDelivery::HandleLevelUp>(Player::OnLevelUp, &board);
    if (std::ranges::none_of(board.Requests, DeliveryRequests::HasItems)) {
        SetNewRequestSize(board);
        GenerateRequests(board);
    }
    CheckState(board);
}

// The queued actions hold a reference to the board, so they must go before it does. Waits of
// dropped requests are queued under the request's address and need their own removal.
void DeliveryController::OnBeforeDestroy(EntityDelivery& board) {
    board.subscriptions.Remove<&EntityDelivery::HandleRepaired>(ComponentRepairable::OnRepaired, &board);
    board.subscriptions.Remove<&EntityDelivery::HandleLevelUp>(Player::OnLevelUp, &board);
    Delay::RemoveQueue(&board);
    for (const Shared<QuestInfo>& request : board.Requests) {
        if (request) Delay::RemoveQueue(request.Get());
    }
}

void DeliveryController::OnRepaired(EntityDelivery& board, EntityBase& repaired) {
    if (&repaired == &board && !board.IsWaitRequests()) AfterLoadInit(board);
}

// A fourth box adds a null slot, which the pass fills while the three old requests stay. During a
// trip the pass does nothing, and the slot stays empty until a later one.
void DeliveryController::OnLevelUp(EntityDelivery& board, Player&) {
    if (board.BoxCount() == std::ssize(board.Requests)) return;
    SetNewRequestSize(board);
    GenerateRequests(board);
}

void DeliveryController::SetNewRequestSize(EntityDelivery& board, int size) {
    board.Requests.resize(size < 0 ? board.BoxCount() : size);
}

void DeliveryController::Reset(EntityDelivery& board) {
    // Must be cleared first, because `GenerateRequests` does nothing during a trip. Setting
    // `wasFirstTasks` below keeps the new batch from being completed for free.
    board.arriveTime = {};
    board.availableTime = Deadline::In(board.AvailableTimeout());
    board.wasFirstTasks = true;
    GenerateRequests(board, true);
    OnReset.RaiseAndLog(LogTag, board);
}

// The state check -----------------------------------------------------------------------------------------------------

void DeliveryController::CheckState(EntityDelivery& board) {
    using enum QuestState;
    // As long as `arriveTime` is set, the round that was sent isn't closed, so neither a refill
    // nor a second send is due.
    if (!IsBoardRunning(board) || board.arriveTime.IsSet()) return;
    for (Shared<QuestInfo>& request : board.Requests) {
        if (request && request->questGiver == -1) request = nullptr;
    }
    const bool isRoundOver = board.IsWaitAnyRequests() && board.CountRequests(Active) == 0;
    if (!board.NeedAllTaskComplete() || isRoundOver) GenerateRequests(board);
    if (board.arriveTime.IsSet()) return;  // The free first batch counts as arrived.

    // A dropped request must not hold back the requests that have been handed over.
    const bool isFull = !board.IsWaitRequests() || (board.NeedAllTaskComplete() && board.IsAllRequestsComplete());
    if (isFull && board.CountRequests(Pending) > 0) return AllRequestComplete(board);

    if (!board.UseAvailableTime() || board.IsWaitTakeReward()) return;
    // While the window is open and requests remain, only another check is queued. Once it is over,
    // the vehicle leaves even with nothing handed over, and `leftLoaded` is then false.
    if (board.SecondsAvailable() >= 1 && !board.IsAllRequestsComplete()) {
        return QueueStateCheck(board, board.SecondsAvailable());
    }
    for (Shared<QuestInfo>& request : board.Requests) {
        if (board.ClearActiveRequests() && DeliveryRequests::Is(request, Active)) request = nullptr;
    }
    AllRequestComplete(board);
}

// Generation ----------------------------------------------------------------------------------------------------------

void DeliveryController::GenerateRequests(EntityDelivery& board, bool force) {
    if (!IsBoardRunning(board) || board.IsWaitTakeReward() || board.IsTimerInProgress()) return;
    // The vehicle of an empty board brings nothing to collect, so nothing else would end its trip once the slots are
    // full again.
    if (board.IsTimerFinished() && board.AreSlotsEmpty()) board.arriveTime = {};
    if (force) std::ranges::fill(board.Requests, nullptr);
    if (board.UseAvailableTime() && board.SecondsAvailable() < 1) {
        board.availableTime = Deadline::In(board.AvailableTimeout());
        QueueStateCheck(board, board.SecondsAvailable());
    }

    FillSlots(board);
    if (board.UseUniqueRequests()) ReplaceDuplicates(board);
    OnGenerate.RaiseAndLog(LogTag, board);
    board.OnGenerateTasks.RaiseAndLog(LogTag, board);
    // Comes after the events, so listeners see the new batch while its requests are still active.
    if (board.FirstFreeReward() && !board.wasFirstTasks) CompleteFirstBatch(board);
}

// Requests in any state but `None` stay, and a spent one is replaced, preferably from the same
// target. On a board that doesn't need all requests, one dropped with a timeout of 600 seconds
// holds its slot that long, and a check is queued for the end.
void DeliveryController::FillSlots(EntityDelivery& board) {
    // With only blocked slots left, no reward could ever release them.
    const bool refillsBlocked = std::ranges::all_of(board.Requests, DeliveryRequests::IsBlocked);
    for (size_t slot = 0; slot < board.Requests.size(); ++slot) {
        const Shared<QuestInfo> old = board.Requests[slot];
        if (old && old->State() != QuestState::None) continue;
        if (old && !board.NeedAllTaskComplete() && old->time.IsRunning()) {
            Delay::CallInQueueAt(old->time, StateCheckOf(board), old.Get());
        } else if (refillsBlocked || !DeliveryRequests::IsBlocked(old)) {
            board.Requests[slot] = GenerateRequest(board, old ? old->questGiver : -1);
        }
    }
}

// Two requests are duplicates if their last items are of the same kind.
void DeliveryController::ReplaceDuplicates(EntityDelivery& board) {
    // The loop moves on only when a request stays, so a replacement is tested too. For last items
    // 7, 7, 9 the second slot is replaced; if it now holds 9, the third becomes the duplicate.
    // With `NumCycles` 5, the sixth replacement ends the search and duplicates may remain.
    std::vector<int> seen;
    int replaced = 0;
    for (size_t slot = 0; slot < board.Requests.size() && replaced <= board.NumCycles();) {
        const Shared<QuestInfo> request = board.Requests[slot];
        const bool hasKey = request && !request->Tasks.empty();
        const bool isDuplicate = hasKey && ExList::Contains(seen, request->Tasks.back()->ID()) &&
                                 dynamic_cast<const PremadeQuest*>(request.Get()) == nullptr;
        // Requests that aren't active keep their slot, but their kind still counts as seen for
        // later slots. A `PremadeQuest` is never treated as a duplicate.
        if (DeliveryRequests::Is(request, QuestState::Active) && (!hasKey || isDuplicate)) {
            board.Requests[slot] = GenerateRequest(board, request->questGiver);
            ++replaced;
        } else {
            if (hasKey) seen.push_back(request->Tasks.back()->ID());
            ++slot;
        }
    }
}

// An arrival time of now makes the batch look like a load that has come back, so `CheckState`
// stops there. `wasFirstTasks` keeps later passes from doing this again.
void DeliveryController::CompleteFirstBatch(EntityDelivery& board) {
    for (const Shared<QuestInfo>& request : board.GetTasks()) {
        TaskStoreOf(board).QuestComplete(request, Tasks::Notify::Silent);
    }
    board.availableTime = {};
    board.arriveTime = Deadline::In(0);
    board.wasFirstTasks = true;
}

Shared<QuestInfo> DeliveryController::GenerateRequest(EntityDelivery& board, int requestIndex) {
    const std::vector<DeliveryTarget>& targets = board.DeliveryTargets();
    if (targets.empty()) return nullptr;

    // `eligible` holds the targets that the player's level allows, `candidates` those with room
    // for another request. With one open request, a target with `MaxTasks` 1 is out and one with
    // `MaxTasks` 3 is in.
    std::vector<int> eligible, candidates;
    for (int index = 0; index < std::ssize(targets); ++index) {
        if (targets[index].Level > Player::Current()->Level()) continue;
        eligible.push_back(index);
        const auto open = std::ranges::count_if(board.Requests, [&](const Shared<QuestInfo>& request) {
            return request && request->State() != QuestState::None && request->questGiver == index;
        });
        if (open == 0 || open < targets[index].MaxTasks) candidates.push_back(index);
    }
    // If every eligible target is at its limit, the limit gives way so that the slot can still be
    // filled.
    if (candidates.empty()) candidates = eligible;

    const int giver = ExList::Contains(candidates, requestIndex) ? requestIndex : ExList::GetRandom(candidates, 0);
    const Shared<QuestInfo> request = TaskStoreOf(board).AddQuest(TaskDatabase::GetGenerator(targets[giver].TaskId));
    if (request) request->questGiver = static_cast<int8_t>(giver);
    return request;
}

// Handing over and sending --------------------------------------------------------------------------------------------

void DeliveryController::CompleteRequest(EntityDelivery& board, Shared<QuestInfo> request) {
    if (!DeliveryRequests::Is(request, QuestState::Active) || !board.HasRequest(*request)) return;
    const ItemList price = request->TaskItems();
    const auto accepted = [&board, request, price] {
        // The board's time may run out while the player looks at the offer to buy the missing items.
        if (request->State() == QuestState::Active && board.HasRequest(*request)) return HandOver(board, request);
        PlayerItems::Current()->AddItems(price, nullptr, ProcessMethod::NoCheck);
    };
    Payment::Pay(price, Action(&board, accepted), {}, board.EntityData().Settings().PaymentTag);
}

void DeliveryController::HandOver(EntityDelivery& board, const Shared<QuestInfo>& request) {
    OnRequestComplete.RaiseAndLog(LogTag, board, *request);
    request->SetState(QuestState::Pending);
    // The check counts the `Pending` state just set. For a board that needs all its requests this
    // call decides about leaving; the others start a trip below.
    CheckState(board);
    if (board.NeedAllTaskComplete()) return;
    CountSend(board);
    board.arriveTime = Deadline::In(board.DeliveryTime());
    QueueStateCheck(board, board.SecondsTillArrival());
}

// `isInstant` reads both deadlines, so it must be worked out before they are overwritten. With a
// delivery time of 3600 seconds, a window that closed 5000 seconds ago gives an instant arrival,
// one that closed 600 seconds ago a full trip from now.
void DeliveryController::AllRequestComplete(EntityDelivery& board) {
    CountSend(board);
    // A vehicle that should have left when the window closed, long ago, is already back.
    const bool isInstant = (board.arriveTime.End() < 0 && board.FirstInstantSend()) || !board.availableTime.IsSet() ||
                           (board.availableTime + board.DeliveryTime()).IsOver();
    board.arriveTime = Deadline::In(isInstant ? 0 : board.DeliveryTime());
    board.availableTime = {};
    for (const Shared<QuestInfo>& request : board.GetTasks()) {
        if (DeliveryRequests::Is(request, QuestState::Active)) request->SetState(QuestState::None);
    }
    // Must be read before the event, because `CCDeliveryTaskRow` empties the slots while it is
    // raised.
    board.leftLoaded = board.CountRequests(QuestState::Pending) > 0;
    OnAllRequestComplete.RaiseAndLog(LogTag, board);
    QueueStateCheck(board, board.SecondsTillArrival());
}

void DeliveryController::TransportInPark(EntityDelivery& board) {
    // Only `Pending` requests are completed, so a repeated arrival leaves finished ones alone,
    // though it raises the event again.
    const auto arrive = [&board] {
        for (const Shared<QuestInfo>& request : board.GetTasks()) {
            if (!DeliveryRequests::Is(request, QuestState::Pending)) continue;
            TaskStoreOf(board).QuestComplete(request, Tasks::Notify::Silent);
        }
        OnTimerFinished.RaiseAndLog(LogTag, board);
    };
    if (board.IsTimerInProgress()) {
        Delay::CallInQueueLate(Action(&board, arrive), &board, board.SecondsTillArrival());
    } else if (board.arriveTime.IsSet() || !board.NeedAllTaskComplete()) {
        // Otherwise the vehicle has only come to be loaded, and what was handed over hasn't been sent yet.
        arrive();
    }
    OnTransportInPark.RaiseAndLog(LogTag, board);
}

// Rewards -------------------------------------------------------------------------------------------------------------

void DeliveryController::GetReward(EntityDelivery& board, Shared<QuestInfo> request) {
    if (!request || board.Requests.empty()) return;
    bool isPaid = false;
    // A request that was already paid is no longer complete, so a second call pays nothing.
    // Collecting also clears the wait of blocked slots, which lets a later pass refill them.
    for (const Shared<QuestInfo>& slot : board.GetTasks() | std::views::reverse) {
        if (DeliveryRequests::IsBlocked(slot)) {
            slot->time = {};
            OnGetReward.RaiseAndLog(LogTag, board, *request);
        } else if (slot == request && request->IsComplete()) {
            // Without room the method ends here with `arriveTime` still set, so the reward stays
            // ready for another try.
            if (!PayReward(board, request)) return;
            isPaid = true;
        }
    }
    if (isPaid) TryGetBonus(board);
    // Clearing the time lets `CheckState` go past its first test. If other rewards still wait,
    // `GenerateRequests` refuses to run, so their slots aren't touched.
    board.arriveTime = {};
    CheckState(board);
}

// The factor scales each count, so 10 items at 1.5 become 15, and the room is checked against the
// scaled counts. Returning false leaves the request complete and unpaid.
bool DeliveryController::PayReward(EntityDelivery& board, const Shared<QuestInfo>& request) {
    PlayerItems& inventory = *PlayerItems::Current();
    const double factor = board.RewardFactor();
    const ItemList rewards =
        Item::Process(request->RewardItems(), [factor](Item& item) { item.SetCount(item.Count() * factor); });
    if (!board.CanAddOversizeItems() && !inventory.CanAddItems(rewards)) {
        Delay::Call(Action(&inventory, [&inventory, rewards] {
            if (Storage* tight = inventory.GetStorageTight(rewards, ProcessMethod::Reject)) tight->RequestUpgrade();
        }));
        return false;
    }

    // The request is spent first, because the items may cause a level-up whose listeners save the game.
    request->time = {};
    request->SetState(QuestState::None);
    inventory.AddItems(rewards, board.ViewGameObject().Get(), ProcessMethod::NoCheck, board.RewardDisplayType());
    board.OnTakeReward.RaiseAndLog(LogTag, board, *request);
    OnGetReward.RaiseAndLog(LogTag, board, *request);
    OnRewardPaid.RaiseAndLog(LogTag, board, rewards);
    TaskStoreOf(board).CallQuestComplete(request);
    return true;
}

// The surplus is kept. If the box fails to open at 5 of 5, the next reward tries again at 6 and
// leaves 1 when it succeeds.
void DeliveryController::TryGetBonus(EntityDelivery& board) {
    if (board.BonusLootbox() < 0) return;
    const int needed = board.TasksToBonus();
    if (++board.TasksCurrent < needed) return;
    if (LootboxBuilder(board.BonusLootbox()).SetCharacterTag(board.CharacterTag()).TryOpen()) {
        board.TasksCurrent -= needed;
    }
}

// Dropping and speeding up --------------------------------------------------------------------------------------------

bool DeliveryController::DropRequest(EntityDelivery& board, Shared<QuestInfo> request) {
    if (!request || !board.HasRequest(*request)) {
        CheckState(board);
        return false;
    }
    if (request->State() != QuestState::Active || !TaskStoreOf(board).QuestReject(request)) return false;
    request->SetState(QuestState::None);
    ++board.DroppedRequests;
    const int timeout = board.Timeout();
    // On boards that don't need all requests, `FillSlots` holds the slot while this time runs. The
    // listeners are called before `CheckState`, which may already replace the request.
    request->time = timeout < 0 ? Deadline(-1) : Deadline::In(timeout);
    board.OnDropRequest.RaiseAndLog(LogTag, board, *request);
    OnDropRequest.RaiseAndLog(LogTag, board, *request);
    CheckState(board);
    return true;
}

void DeliveryController::SpeedUp(EntityDelivery& board, Action<> onSuccess) {
    PaySpeedUpFor(board, board.arriveTime, [&board, onSuccess] {
        if (onSuccess) onSuccess();
        InstantComplete(board);
    });
}

void DeliveryController::InstantComplete(EntityDelivery& board) {
    if (!board.arriveTime.IsSet()) return;
    board.arriveTime = Deadline::In(0);
    Delay::RemoveQueue(&board);  // A vehicle that parked early must not arrive again at the old time.
    OnInstantComplete.Raise(board);
}

// With 300 seconds left, a cut of 120 leaves 180. With 90 left it ends the trip, so the deadline
// isn't moved into the past.
void DeliveryController::SpeedUpPartial(EntityDelivery& board, int seconds) {
    if (board.SecondsTillArrival() <= seconds) return InstantComplete(board);
    board.arriveTime -= seconds;
    OnArriveTimeChanged.Raise(board);
}

// `request` must not be null. Its wait ends before `CheckState`, so that the slot can be refilled
// there, and the captured pointer keeps the old request alive for the event that follows.
void DeliveryController::SpeedUpDroppedTask(EntityDelivery& board, Shared<QuestInfo> request, Action<> onSuccess) {
    PaySpeedUpFor(board, request->time, [&board, request, onSuccess] {
        request->time = Deadline::In(0);
        if (onSuccess) onSuccess();
        CheckState(board);
        OnSpeedUpDroppedRequest.RaiseAndLog(LogTag, board, *request);
    });
}

}  // namespace Tolvar::SDK
