/*
 * Passes room changes on to the drawing code through static events. CallOnStageComplete waits a
 * frame and then goes through CallDrawRoom, which queues one request that raises
 * OnDrawRoomProgress, OnRoomDrawn and, for a stage, OnStageComplete, in this order.
 */
#include "interior/rooms/InteriorViewController.h"

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

constinit StaticEvent<IRoom&, Component&> InteriorViewController::OnRoomWasView;
constinit StaticEvent<IRoom&, const RoomStage&> InteriorViewController::OnStageComplete;
constinit StaticEvent<IRoom&> InteriorViewController::OnDrawRoomProgress, InteriorViewController::OnRoomDrawn;
constinit StaticEvent<bool> InteriorViewController::OnBubbleShowModeChange;
constinit StaticEvent<IRoom&, bool> InteriorViewController::OnStageDelay;
constinit Ref<IRoomScreen> InteriorViewController::Screen;

void InteriorViewController::Reset() {
    bubbleShow = true;
    Screen = nullptr;
}

void InteriorViewController::CallDrawRoom(IRoom& room, const RoomStage* stage) {
    const auto draw = [&room, stage] {
        OnDrawRoomProgress.Raise(room);
        OnRoomDrawn.Raise(room);
        if (stage != nullptr) OnStageComplete.Raise(room, *stage);
    };
    Delay::CallInQueueLate(Action<>(&room, draw), "[InteriorViewController]", 0, Delay::Conditions());
}

void InteriorViewController::CallOnStageComplete(IRoom& room, const RoomStage* stage) {
    Delay::Call(Action<>(&room, [&room, stage] { CallDrawRoom(room, stage); }));
}

void InteriorViewController::SetBubbleShow(bool show) {
    // The new mode is stored before the event, so listeners already read it from BubbleShow.
    // Setting the current mode again raises nothing.
    if (std::exchange(bubbleShow, show) != show) OnBubbleShowModeChange.Raise(show);
}

}  // namespace Tolvar::SDK
