/*
 * Unlocks rooms as their conditions come true. Once the current player has loaded, each condition
 * is initialised and watched, and a change in any of them makes Refresh go through all pairs
 * again.
 */
#include "interior/rooms/RoomUnlocker.h"

#include "interior/rooms/InteriorController.h"

namespace Tolvar::SDK {

void RoomUnlocker::Pair::Describe(TypeBuilder<Pair>& type) {
    type.Field("targetRoom", &Pair::Room).Field("conditions", &Pair::Condition);
}

void RoomUnlocker::Describe(TypeBuilder<RoomUnlocker>& type) {
    type.Base<Component>().Field("pairs", &RoomUnlocker::pairs);
}

void RoomUnlocker::OnCreate() { subscriptions.Add<&RoomUnlocker::WatchConditions>(Player::OnLoadFinished, this); }

void RoomUnlocker::OnDestroy() {
    subscriptions.Clear();
    for (const Pair& pair : pairs) {
        // Conditions are initialised by WatchConditions, so they are released here along with the
        // event subscriptions.
        if (pair.Condition) pair.Condition->Unsubscribe();
    }
}

void RoomUnlocker::WatchConditions(Player& player) {
    if (!player.IsCurrent()) return;
    for (const Pair& pair : pairs) {
        if (!pair.Condition) continue;
        pair.Condition->Init(&player);
        subscriptions.Add<&RoomUnlocker::Refresh>(pair.Condition->OnUnlocked(), this);
    }
    // Catches conditions that are met already and may raise no further event.
    Refresh();
}

void RoomUnlocker::Refresh() {
    for (const Pair& pair : pairs) {
        const Shared<IRoom> room = InteriorController::Current()->GetRoomByRoomData(pair.Room);
        // Rooms that are already unlocked get the same call again on each refresh.
        if (room && pair.Condition && pair.Condition->IsUnlocked()) room->SetUnlock(true);
    }
}

}  // namespace Tolvar::SDK
