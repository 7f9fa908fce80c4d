#pragma once

#include "interior/rooms/IRoom.h"
#include "progression/achievements/AchievementCondition.h"
#include "progression/quests/QuestLogic.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

class EntityData;

/// Waits until any view has loaded the room.
class TutorialConditionWaitRoomLoad final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionWaitRoomLoad>& type);

    std::string Autoname() const override { return " " + (room ? room->Name() : "NULL"); }

private:
    void Begin() override;

    std::string roomName;  // only a label for designers
    Ref<RoomData> room;
};

/// Shows or hides the step bubbles of the background room.
class TutorialStageSetModeRoomBubble final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialStageSetModeRoomBubble>& type);

private:
    void Begin() override;

    bool show = false;
};

/// Asks the player to finish a number of stages of a room. "Show me" points at `house`.
class QuestLogicRoomProgress final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicRoomProgress>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

private:
    void OnObjectiveStart() override;
    int FinishedCount() const;

    Ref<RoomData> room;
    int count = 1;
    Ref<EntityData> house;
};

/// Counts the rewards that rooms have given.
class AchievementConditionRoomReward final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionRoomReward>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
