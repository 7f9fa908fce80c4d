/*
 * Connects tutorial stages and graph tasks to the current AchievementManager. The actions and
 * tasks forward one call and finish in the same call. The condition looks at the present state
 * first and listens to the manager's static events only if it has to wait. The selection stage
 * instead holds an input permission and a pointer owner until Release, which several events can
 * trigger.
 */
#include "progression/achievements/AchievementStages.h"

#include "gui/lists/PooledScrollPanel.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/windows/GUIManager.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/UIAchievements.h"
#include "progression/stages/StageRun.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void TutorialActionAchievement::Describe(TypeBuilder<TutorialActionAchievement>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Player/Achievement")
        .Constant("Description", "Изменить состояние достижения.")
        .Field("id", &TutorialActionAchievement::id)
        .Field("action", &TutorialActionAchievement::action)
        .Field("steps", &TutorialActionAchievement::steps);
}

// The steps field matters only to Increment and Set. The stage completes whether or not the
// manager found the id.
void TutorialActionAchievement::Begin() {
    AchievementManager& manager = *AchievementManager::Current();
    switch (action) {
        case ActionType::Unlock:
            manager.Unlock(id);
            break;
        case ActionType::Increment:
            manager.Increment(id, steps);
            break;
        case ActionType::Set:
            manager.Set(id, steps);
            break;
        case ActionType::Discard:
            manager.Discard(id);
            break;
    }
    Complete();
}

void TutorialConditionAchievementState::Describe(TypeBuilder<TutorialConditionAchievementState>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/AchievementReady")
        .Constant("Description", "Условие нахождении достижения в необходимом состоянии.")
        .Field("id", &TutorialConditionAchievementState::id)
        .Field("state", &TutorialConditionAchievementState::state);
}

// Tests the state before listening, because the events announce only later changes: waiting for an
// achievement that is already completed could last forever.
void TutorialConditionAchievementState::Begin() {
    const Shared<Achievement> achievement = AchievementManager::Current()->GetAchievement(id);
    const auto waitFor = [this](StaticEvent<Achievement&>& event) {
        // The events are static and shared by all achievements, so the handler has to pick out its
        // own id.
        Listen(event, [this](Achievement& changed) {
            if (changed.ID() == id) Complete();
        });
    };
    if (!achievement) return Complete();
    if (state == State::Ready && !achievement->IsRewardReady()) return waitFor(AchievementManager::OnRewardReady);
    if (state == State::Unlocked && !achievement->IsUnlocked()) return waitFor(AchievementManager::OnUnlocked);
    if (state == State::Completed && !achievement->IsCompleted()) return waitFor(AchievementManager::OnCompleted);
    Complete();
}

void TutorialActionAchievementSelect::Describe(TypeBuilder<TutorialActionAchievementSelect>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/SelectAchievement");
}

// Uses the window and its pool right away, so the window has to exist when this stage begins.
void TutorialActionAchievementSelect::Begin() {
    const Ref<UIAchievements> window = GUIManager::GetWindow<UIAchievements>();
    const std::vector<Ref<SceneObject>> allowed{&window->AchievementsPool()->GetObject()};
    GameCamera::Allow(this, Restrictions::None, allowed);
    // Release may run after the stage has ended, so the owner of the pointer is remembered here
    // instead of being looked up again.
    pointerOwner = &Root()->AsComponent();
    untilReleased.Add<&TutorialActionAchievementSelect::Release>(window->OnThisClosed, this);
    untilReleased.Add<&TutorialActionAchievementSelect::Release>(RequireOwner().OnStopEvent, this);
    // A Tutorial doesn't raise its stop event.
    RootRun().AtEnd(this, [stage = Ref(this)] {
        // The run can outlast the stage, so the reference is tested before use.
        if (stage) stage->Release();
    });
}

// Can be reached by the window closing, the owner stopping, the run ending and the stage being
// destroyed, in various orders. Dropping the subscriptions first keeps the other events from
// calling it again, and the exchange hides the pointer only once.
void TutorialActionAchievementSelect::Release() {
    untilReleased.Clear();
    if (pointerOwner) FloatingGUI::Hide(std::exchange(pointerOwner, nullptr));
    GameCamera::Disallow(this);
}

void TutorialActionAchievementSelect::OnDestroy() {
    TutorialAction::OnDestroy();
    // A stage destroyed while the window is still open would otherwise leave its camera permission
    // and pointer behind.
    Release();
}

// Graph tasks ---------------------------------------------------------------------------------------------------------

void UnlockAchievement::Describe(TypeBuilder<UnlockAchievement>& type) {
    type.Base<ActionTask>().Field("id", &UnlockAchievement::id);
}

void UnlockAchievement::OnExecute() {
    AchievementManager::Current()->Unlock(id);
    // The task reports success even if the id is unknown, so the graph carries on.
    EndAction(true);
}

void IncrementAchievement::Describe(TypeBuilder<IncrementAchievement>& type) {
    type.Base<ActionTask>().Field("id", &IncrementAchievement::id).Field("steps", &IncrementAchievement::steps);
}

void IncrementAchievement::OnExecute() {
    AchievementManager::Current()->Increment(id, steps);
    EndAction(true);
}

void SetAchievement::Describe(TypeBuilder<SetAchievement>& type) {
    type.Base<ActionTask>().Field("id", &SetAchievement::id).Field("steps", &SetAchievement::steps);
}

void SetAchievement::OnExecute() {
    AchievementManager::Current()->Set(id, steps);
    EndAction(true);
}

void DiscardAchievement::Describe(TypeBuilder<DiscardAchievement>& type) {
    type.Base<ActionTask>().Field("id", &DiscardAchievement::id);
}

void DiscardAchievement::OnExecute() {
    AchievementManager::Current()->Discard(id);
    EndAction(true);
}

}  // namespace Tolvar::SDK
