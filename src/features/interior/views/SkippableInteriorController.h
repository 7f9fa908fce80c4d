#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class InteriorView;
class UIInteriorControlPanel;

/// Completes a skippable stage for free when the control panel closes after a look of its prerequisite was tried.
class SkippableInteriorController final : public Component {
public:
    static void Describe(TypeBuilder<SkippableInteriorController>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void FollowRoom();
    void NoteSelection(const RoomStage* selected);
    void CompleteStage();

    Ref<InteriorView> View;
    Ref<UIInteriorControlPanel> ViewUIController;

    Shared<IRoom> room;
    const RoomStage* completeStageOnPick = nullptr;
    Subscriptions subscriptions, roomSubscriptions;
};

}  // namespace Tolvar::SDK
