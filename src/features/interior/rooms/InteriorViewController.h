#pragma once

#include "engine/scene/Component.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

/// A screen that shows one room as the background of a scene.
class IRoomScreen {
public:
    virtual ~IRoomScreen() = default;
    /// Returns null if no room is shown.
    virtual Shared<IRoom> CurrentRoom() const = 0;
    virtual void SetRoom(const Shared<IRoom>& room) = 0;
    /// Raised when the screen's view has loaded a room.
    virtual Event<>& OnRoomLoad() = 0;
};

/// Connects the rooms to whatever draws them, so that the model doesn't depend on any view.
class InteriorViewController {
public:
    static void Reset();

    /// Raised by a view, which passes itself, when it has loaded a room.
    static StaticEvent<IRoom&, Component&> OnRoomWasView;
    static StaticEvent<IRoom&, const RoomStage&> OnStageComplete;
    static StaticEvent<IRoom&> OnDrawRoomProgress, OnRoomDrawn;
    static StaticEvent<bool> OnBubbleShowModeChange;
    /// Raised with true when the step bubbles must hide during a stage's delay, and with false when the delay is over
    /// and they must offer the next steps.
    static StaticEvent<IRoom&, bool> OnStageDelay;

    /// The scene's background room, which registers itself here. Most scenes have none.
    static Ref<IRoomScreen> Screen;

    /// Queues the drawing events, replacing a request that is still waiting. `stage` may be null.
    static void CallDrawRoom(IRoom& room, const RoomStage* stage = nullptr);
    /// Calls CallDrawRoom in the next frame, so that plain redraw requests of this frame don't replace it.
    static void CallOnStageComplete(IRoom& room, const RoomStage* stage);

    static bool BubbleShow() { return bubbleShow; }
    static void SetBubbleShow(bool show);

private:
    static inline bool bubbleShow = true;
};

}  // namespace Tolvar::SDK
