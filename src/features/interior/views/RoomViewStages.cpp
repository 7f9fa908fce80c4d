/*
 * Connects rooms to tutorials, quests and achievements. The classes that wait do so by listening
 * to events of the interior controllers and then completing or reporting progress; the bubble
 * action changes a setting and ends at once. None of them changes a room.
 */
#include "interior/views/RoomViewStages.h"

#include "core/localisation/ExLocalization.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ExShow.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"

namespace Tolvar::SDK {

void TutorialConditionWaitRoomLoad::Describe(TypeBuilder<TutorialConditionWaitRoomLoad>& type) {
    type.Name("Tolvar.SDK.Tutorial.TutorialConditionWaitRoomLoad")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/Interior/WaitOpenRoom")
        .Constant("Description", "Ожидание открытия комнты.")
        .Field("_roomName", &TutorialConditionWaitRoomLoad::roomName)
        .Field("_room", &TutorialConditionWaitRoomLoad::room);
}

void TutorialConditionWaitRoomLoad::Begin() {
    // Rooms are matched by their data, so `roomName` has no influence and a different room leaves
    // the condition waiting.
    Listen(InteriorViewController::OnRoomWasView, [this](IRoom& shown) {
        if (shown.Data() == room) Complete();
    });
}

void TutorialStageSetModeRoomBubble::Describe(TypeBuilder<TutorialStageSetModeRoomBubble>& type) {
    type.Name("Tolvar.SDK.Tutorial.TutorialStageSetModeRoomBubble")
        .Base<TutorialAction>()
        .Constant("Name", "Interior/ShowOrHideRoomBubble")
        .Constant("Description", "Скрывает или показывает баблы постройки текущей комнаты")
        .Field("_show", &TutorialStageSetModeRoomBubble::show);
}

void TutorialStageSetModeRoomBubble::Begin() {
    InteriorViewController::SetBubbleShow(show);
    Complete();
}

void QuestLogicRoomProgress::Describe(TypeBuilder<QuestLogicRoomProgress>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/RoomProgress")
        .Constant("Description", "Завершить указанное число шагов комнаты.")
        .Field("room", &QuestLogicRoomProgress::room)
        .Field("count", &QuestLogicRoomProgress::count)
        .Field("house", &QuestLogicRoomProgress::house);
}

// Gives 0 when there is no current controller or it doesn't know the room, so a quest with a
// positive count then stays open.
int QuestLogicRoomProgress::FinishedCount() const {
    const Ref<InteriorController> interiors = InteriorController::Current();
    const Shared<IRoom> found = interiors ? interiors->GetRoomByRoomData(room) : nullptr;
    return found ? found->GetFinishedCount() : 0;
}

// Stages may have been finished before the quest began, so the goal is tested before listening.
// Later picks recount instead of adding one, so a pick in another room changes nothing: with
// `count` 3 and two stages finished, only the third one here reports true.
void QuestLogicRoomProgress::OnObjectiveStart() {
    if (FinishedCount() >= count) return Complete();
    Listen(InteriorController::OnVariantPicked, [this] { ReportProgress(FinishedCount() >= count); });
}

std::optional<QuestLogic::Info> QuestLogicRoomProgress::GetObjectivesInfo() {
    // The title needs the room's name: a room named "kitchen" uses the key "renovate_kitchen". The
    // finished number is passed on without being capped at `count`.
    if (!room) return {};
    return Info{this, ExLocalization::Localize("renovate_" + room->Name()), static_cast<double>(FinishedCount()),
                static_cast<double>(count)};
}

void QuestLogicRoomProgress::Show() {
    if (house) ExShow::ShowObject(OwnerActions(), *house);
}

void AchievementConditionRoomReward::Describe(TypeBuilder<AchievementConditionRoomReward>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/RoomReward")
        .Constant("Description", "Выдана награда за комнату.");
}

void AchievementConditionRoomReward::Begin() {
    AchievementCondition::Begin();
    // Listens to the reward event without looking at its content, so it makes no difference which
    // room gave the reward.
    Listen(InteriorController::OnRoomCollectReward, [this] { CompleteWith(1); });
}

}  // namespace Tolvar::SDK
