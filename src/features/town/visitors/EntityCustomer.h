#pragma once

#include "characters/people/EntityNPC.h"
#include "characters/people/TutorialActionMoveReactor.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "progression/quests/QuestConditions.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

class ComponentAnimatorData;

/// A character who walks in with a request, waits until it is filled or refused, and leaves again. `CustomerSpawner`
/// gives it its paths and decides when it may come. The usual cycle of states is AWAY, MOVE_IN, QUEST, MOVE_OUT.
class EntityCustomer : public EntityNPC, public TutorialActionMoveReactor {
public:
    static void Describe(TypeBuilder<EntityCustomer>& type);

    /// Calls in random customers while there are places and requests for them.
    static void GiveQuests();
    /// Returns the seconds that a customer stays away after a visit.
    static int QuestWaitTime();

    // The request -----------------------------------------------------------------------------------------------------

    Ref<TaskData> GetTaskGenerator() const override;
    bool IsWaitingForQuest() const override;
    bool CanTakeQuest() const;
    void GenerateQuest();
    /// Replaces the request with a new one at once, ignoring the argument, the timer and an empty pool.
    void GiveQuest(const Shared<QuestInfo>& quest) override;
    using EntityNPC::CompleteQuest;
    void CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) override;

    /// Returns when the customer may come again.
    const Deadline& NextTime() const { return nextTimer; }
    void ResetTimer();
    void StartTimer();
    void StopTimer();

    // Walking ---------------------------------------------------------------------------------------------------------

    void SetPath(Shared<UnitPath> whileWaiting, Shared<UnitPath> whileAway);
    bool CanMove() const override;
    void StartMoving() override;
    void EnabledLocalAvoidance(bool isOn) const;
    void PlayHappy() { PlayAnimation("Happy"); }
    void PlayHello() override { PlayAnimation("Hello"); }

    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}

    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    EntityState OnStateChanged(EntityState requested) override;
    void OnAfterStateChanged(EntityState from, EntityState to) override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void OnViewDisable() override;
    void OnStop(Unit& stopped) override;

private:
    void OnTimer();
    void DropQuest();

    // What the customer does on entering each state.
    void StandStill();
    void WaitWithQuest(EntityState from);
    void StandWithQuest();
    void StayAway();
    void WalkIn();
    void WalkOut(bool isHappy);

    void SetBusyWalking(bool isBusy);
    void Wander(const Shared<UnitPath>& path, const Ref<UnitPathPosition>& first = {}) const;
    void PlayPuff() const;
    void PlayAnimation(const char* name);
    Routine<> Animate(const char* name);

    // Read from the data file.
    int generator = -1;
    bool AwayInvisible = true;
    Shared<UnlockConditionQuests> ShowRequired, QuestRequired;  // Both are optional.

    Shared<UnitPath> walkPath, questPath;
    Deadline nextTimer;
    Ref<ComponentAnimatorData> anim;
    RoutineRef<> animation;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
