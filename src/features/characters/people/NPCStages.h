#pragma once

// Stages about characters and their quests. All but TutorialActionGiveQuest act on the entity targets.

#include "core/data/StringHashed.h"
#include "items/tasks/Tasks.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Gives citizens simple quests that the player can already fulfil: each asks for one item from the inventory.
class TutorialActionGiveQuest final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionGiveQuest>& type);

private:
    void Begin() override;
    Tasks::QuestList MakeQuests(const Tasks& store) const;

    const Type* QuestType = &Type::Of<Tasks>();
    int RequiredQuests = 1;  // Active premade quests count towards this number.
    StringHashed RandomQuestCategory;
};

/// Makes characters drop their quests and take new ones if they can.
class TutorialActionNPCResetQuest final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionNPCResetQuest>& type);

private:
    void Begin() override;
};

class TutorialActionNPCStopMove final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionNPCStopMove>& type);

private:
    void Begin() override;
};

/// Waits until one of the characters is waiting with a quest that the player can fulfil now.
class TutorialConditionQuestDone final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionQuestDone>& type);

private:
    void Begin() override;
};

/// Waits until the quest of one of the characters is completed. A rejection doesn't count.
class TutorialConditionCitizenQuestDone final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionCitizenQuestDone>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
