#pragma once

#include "engine/graphs/GraphTask.h"
#include "progression/stages/TutorialStage.h"

// The stages and graph tasks through which tutorials, quests and map events reach achievements. Each `id` is a record
// id; one that the player has no achievement for changes nothing and holds nothing up.

namespace Tolvar::SDK {

class TutorialActionAchievement final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionAchievement>& type);

    enum class ActionType : uint8_t { Unlock, Increment, Set, Discard };

private:
    void Begin() override;

    int id = -1;
    ActionType action = ActionType::Unlock;
    int steps = 0;
};

/// Waits until an achievement is completed, has reached or passes a level, or has a reward ready.
class TutorialConditionAchievementState final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionAchievementState>& type);

    enum class State : uint8_t { Completed, Unlocked, Ready };

private:
    void Begin() override;

    int id = -1;
    State state = State::Completed;
};

/// Lets the player use the list of the achievements window while input is restricted, until the window closes or the
/// owner stops. It never completes by itself.
class TutorialActionAchievementSelect final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionAchievementSelect>& type);

    void OnDestroy() override;

private:
    void Begin() override;
    void Release();

    Subscriptions untilReleased;  // These outlast the end of the stage.
    Ref<Component> pointerOwner;
};

class UnlockAchievement final : public ActionTask {
public:
    static void Describe(TypeBuilder<UnlockAchievement>& type);

private:
    void OnExecute() override;

    int id = -1;
};

class IncrementAchievement final : public ActionTask {
public:
    static void Describe(TypeBuilder<IncrementAchievement>& type);

private:
    void OnExecute() override;

    int id = -1, steps = 0;
};

class SetAchievement final : public ActionTask {
public:
    static void Describe(TypeBuilder<SetAchievement>& type);

private:
    void OnExecute() override;

    int id = -1, steps = 0;
};

class DiscardAchievement final : public ActionTask {
public:
    static void Describe(TypeBuilder<DiscardAchievement>& type);

private:
    void OnExecute() override;

    int id = -1;
};

}  // namespace Tolvar::SDK
