/*
 * Plays the stage lists of one achievement in a loop and turns each finished round into calls on
 * its owner. Begin starts the preparatory list, and TryContinue closes a current stage that is
 * complete and moves on to the parallel of successes and failures. Calls on the owner can lead
 * back into End, so isStarted is tested again after them.
 */
#include "progression/achievements/AchievementObserver.h"

#include "engine/log/Log.h"
#include "engine/objects/ReusedList.h"
#include "progression/achievements/Achievement.h"
#include "progression/achievements/AchievementCondition.h"

namespace Tolvar::SDK {

void AchievementLinear::Describe(TypeBuilder<AchievementLinear>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementLinear").Base<TutorialPrefab>().Constant("Name", "");
}

void AchievementObserver::Describe(TypeBuilder<AchievementObserver>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementObserver")
        .Base<Component>()
        .Field("preparatoryActions", &AchievementObserver::preparatoryActions)
        .Field("successConditions", &AchievementObserver::successConditions)
        .Field("failureConditions", &AchievementObserver::failureConditions)
        .Field("conditionsParallel", &AchievementObserver::conditionsParallel)
        .Field("stages", &AchievementObserver::stages);
}

void AchievementObserver::RefreshLinks() {
    // An empty list never completes by default, so without this an observer with nothing to
    // prepare would never reach its conditions.
    if (preparatoryActions) preparatoryActions->IsContinueOnEmpty = true;
    std::erase_if(stages, [](const Ref<TutorialStage>& stage) { return !stage; });
    Link(stages);
}

void AchievementObserver::Begin(const Ref<Achievement>& achievement) {
    // A running observer keeps its owner, even if another achievement is passed.
    if (isStarted) return;
    if (achievement) owner = achievement;
    if (!owner) return Log::Error("AchievementObserver: Owner not set.");
    if (stages.empty()) return OnStopEvent.Raise(*this);
    isStarted = true;
    isWeak = false;
    targets = {};
    BeginStage(preparatoryActions);
    OnStartEvent.Raise(*this);
}

void AchievementObserver::End() {
    // Clearing the flag first makes a nested or repeated call return here, so one run raises
    // OnStopEvent once.
    if (!std::exchange(isStarted, false)) return;
    if (current && current->IsPlaying()) current->StageEnd();
    current = nullptr;
    isWeak = false;
    run.End();
    OnStopEvent.Raise(*this);
}

void AchievementObserver::OnDestroy() {
    End();
    conditions.clear();
}

void AchievementObserver::TryContinue() {
    if (!isStarted || !current || !current->IsPlaying() || !current->IsComplete()) return;
    if (current == preparatoryActions) {
        current->StageEnd();
    } else {
        FinishCycle();
    }
    // Completing the achievement ends the observer.
    if (isStarted && !conditionsParallel->IsPlaying()) BeginStage(conditionsParallel);
}

void AchievementObserver::BeginStage(const Ref<TutorialStage>& stage) {
    current = stage;
    stage->StageBegin();
}

void AchievementObserver::FinishCycle() {
    // Ending the parallel marks both lists as complete.
    const bool isSuccess = successConditions->IsComplete();
    // The failure list is optional, and if both lists are complete, success wins.
    const bool isFailure = failureConditions && failureConditions->IsComplete();
    conditionsParallel->StageEnd();
    // A listener of the achievement that throws must not stop the counting.
    Guard(this, [&] {
        if (isSuccess) {
            UpdateSteps();
        } else if (isFailure) {
            owner->Discard();
        }
    });
}

// Applies the conditions in list order: two incremental ones with Steps 2 and 3 add 5 in total. An
// owner that ends the observer midway makes the loop skip the rest.
void AchievementObserver::UpdateSteps() {
    bool hasCountingStage = false;
    for (const Ref<TutorialStage>& stage : ReusedList(successConditions->Stages)) {
        const auto* condition = dynamic_cast<const AchievementCondition*>(stage.Get());
        if (condition == nullptr || !isStarted) continue;
        hasCountingStage = true;
        if (condition->IsIncremental()) {
            owner->Increment(condition->Steps);
        } else {
            owner->Set(condition->Steps);
        }
    }
    // A success list without an AchievementCondition counts as one step per round.
    if (!hasCountingStage && isStarted) owner->Increment(1);
}

}  // namespace Tolvar::SDK
