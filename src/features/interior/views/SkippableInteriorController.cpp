/*
 * Remembers a skippable stage while the player tries looks, and picks it when the panel asks to
 * close. FollowRoom moves the selection handler to each newly loaded room, NoteSelection records
 * the stage and CompleteStage uses the record up.
 */
#include "interior/views/SkippableInteriorController.h"

#include "interior/views/InteriorView.h"
#include "interior/windows/UIInteriorControlPanel.h"

namespace Tolvar::SDK {

void SkippableInteriorController::Describe(TypeBuilder<SkippableInteriorController>& type) {
    type.Base<Component>()
        .Field("View", &SkippableInteriorController::View)
        .Field("ViewUIController", &SkippableInteriorController::ViewUIController);
}

void SkippableInteriorController::OnEnable() {
    if (!View || !ViewUIController) return;
    subscriptions.Add<&SkippableInteriorController::FollowRoom>(View->OnRoomLoad, this);
    subscriptions.Add<&SkippableInteriorController::CompleteStage>(ViewUIController->OnNeedClose, this);
}

void SkippableInteriorController::OnDisable() {
    subscriptions.Clear();
    roomSubscriptions.Clear();
}

void SkippableInteriorController::FollowRoom() {
    roomSubscriptions.Clear();
    // The pointer refers to a stage in the old room's data, so it must not outlive the change of
    // room.
    completeStageOnPick = nullptr;
    room = View->CurrentLoadRoom();
    if (room) roomSubscriptions.Add<&SkippableInteriorController::NoteSelection>(room->OnSelectVariant, this);
}

void SkippableInteriorController::NoteSelection(const RoomStage* selected) {
    // Ending a selection keeps the stage noted earlier, as does selecting a stage that no
    // skippable one depends on. If several depend on it, the last in the list wins.
    if (selected == nullptr) return;
    for (const RoomStage& stage : room->Data()->stages) {
        if (stage.skippableStage && stage.completedStagePrerequisite == selected->name) completeStageOnPick = &stage;
    }
}

void SkippableInteriorController::CompleteStage() {
    // The exchange empties the note before the pick, so closing the panel again doesn't pick the
    // stage twice.
    if (const RoomStage* stage = std::exchange(completeStageOnPick, nullptr)) room->PickVariantInStage(*stage, "");
}

}  // namespace Tolvar::SDK
