/*
 * Keeps the set of item IDs that the next steps of a room cost. Room views and picks rebuild the
 * set, and the virtual TargetRoom decides which room it is built from.
 */
#include "interior/rooms/RoomTargetSetter.h"

#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"

namespace Tolvar::SDK {

void RoomTargetSetter::Init() {
    subscriptions.Add<&RoomTargetSetter::Refresh>(InteriorViewController::OnRoomWasView, this);
    subscriptions.Add<&RoomTargetSetter::NotePick>(InteriorController::OnVariantPicked, this);
}

void RoomTargetSetter::NotePick() {
    // The set is rebuilt before the event, so listeners that call Contains see the new targets.
    Refresh();
    OnTargetsChanged.Raise();
}

void RoomTargetSetter::Refresh() {
    // Cleared before the room is looked up, so without a room nothing stays marked.
    items.clear();
    const Shared<IRoom> room = TargetRoom();
    if (!room) return;
    for (const RoomStage* stage : room->GetNextSteps()) {
        for (const Shared<Item>& item : stage->price) items.insert(item->ID());
    }
}

Shared<IRoom> RoomTargetSetter::TargetRoom() const {
    return InteriorViewController::Screen ? InteriorViewController::Screen->CurrentRoom() : nullptr;
}

Shared<IRoom> RoomTargetUncompletedSetter::TargetRoom() const {
    return InteriorController::Current()->GetUncompletedRoom();
}

}  // namespace Tolvar::SDK
