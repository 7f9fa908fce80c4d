#pragma once

#include "entities/base/EntityState.h"
#include "progression/stages/TutorialStage.h"

// Stages that wait for something to happen to entities.

namespace Tolvar::SDK {

class EntityData;

/// Waits until a target is destroyed, other than by unloading the town.
class TutorialConditionEntityDestroyed final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionEntityDestroyed>& type);

private:
    void Begin() override;
};

/// Completes at once if the player owns `Count` entities of a record. Otherwise it waits for one more, whatever
/// `Count` is.
class TutorialConditionEntityGot final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionEntityGot>& type);

    Ref<EntityData> Entity;
    int Count = 1;
    /// Also counts entities that are still being built.
    bool IncludeNotComplete = false;
    bool IncludeQuest = false;  // has no effect

private:
    void Begin() override;
};

/// Waits until any target, or every target, is in `TargetState`.
class TutorialConditionEntityState final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionEntityState>& type);

    EntityState TargetState = EntityState::NONE;
    bool AnyIsFine = true;

private:
    void Begin() override;
    bool CheckCondition();
};

}  // namespace Tolvar::SDK
