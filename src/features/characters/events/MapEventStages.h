#pragma once

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Adds the object of a map event to the interface targets, if the event is enabled.
class TutorialActionSelectEvent final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSelectEvent>& type);

private:
    void Begin() override;

    std::string eventGuid;
};

/// Waits for a successful run of a map event. Obsolete: use QuestLogicEvent.
class TutorialConditionEvent final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionEvent>& type);

private:
    void Begin() override;

    std::string eventGuid;
};

}  // namespace Tolvar::SDK
