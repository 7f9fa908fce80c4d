/*
 * Passes room events from the InteriorController on to analytics. SubscribeEvents connects one
 * free function to each event, and each function builds a label that starts with the room's name.
 * The subscriptions hold no object and aren't removed here.
 */
#include "interior/rooms/RoomStatistics.h"

#include "core/facades/StatEvent.h"
#include "core/facades/Statistics.h"
#include "interior/rooms/InteriorController.h"

namespace Tolvar::SDK {

namespace {

void ReportFirstOpen(IRoom& room) { Statistics::SetEvent(StatEvent::ROOM_OPEN_FIRST, {room.Data()->Name()}); }

// Every lock type other than video is reported as "price", giving labels such as
// "kitchen_sofa_red_video".
void ReportUnlock(const IRoom::Unlock& unlock) {
    const char* lock = unlock.lockType == IRoom::LockType::video ? "video" : "price";
    Statistics::SetEvent(StatEvent::ROOM_UNLOCK,
                         {fmt::format("{}_{}_{}_{}", unlock.room.Data()->Name(), unlock.item, unlock.variant, lock)});
}

void ReportPick(const IRoom::Pick& pick) {
    Statistics::SetEvent(StatEvent::ROOM_PICK,
                         {fmt::format("{}_{}_{}", pick.room.Data()->Name(), pick.item, pick.variant)});
}

void ReportReward(const InteriorController::Reward& reward) {
    const std::array gifts{StatEvent::ROOM_GIFT_1, StatEvent::ROOM_GIFT_2, StatEvent::ROOM_GIFT_3};
    // Ordinals count from 1, so 1 to 3 map to indices 0 to 2. Others, such as 0 or 4, are dropped
    // before they can index past the array.
    if (reward.ordinal < 1 || reward.ordinal > std::ssize(gifts)) return;
    Statistics::SetEvent(gifts[reward.ordinal - 1], {reward.room.Data()->Name()});
}

}  // namespace

void Interior::AdEvents::SubscribeEvents() {
    InteriorController::OnRoomFirstOpen.Add<&ReportFirstOpen>();
    InteriorController::OnVariantUnlocked.Add<&ReportUnlock>();
    InteriorController::OnVariantPicked.Add<&ReportPick>();
    InteriorController::OnRoomCollectReward.Add<&ReportReward>();
}

}  // namespace Tolvar::SDK
