#pragma once

#include <vector>

#include "characters/people/EntityNPC.h"
#include "core/data/StringHashed.h"

namespace Tolvar::SDK {

/// Implemented by sights that choose where their visitors stand, such as an aviary.
class ITouristSight {
public:
    virtual ~ITouristSight() = default;
    /// Returns the point in the world to which the next visitor walks.
    virtual Vec3 GetPositionNear() = 0;
};

/// A visitor from the plane who strolls from sight to sight with one request. Once that is filled or refused, the
/// tourist walks back to the airport and disappears. Only tourists who still have their request are saved.
class EntityTourist : public EntityNPC {
public:
    static void Describe(TypeBuilder<EntityTourist>& type);

    /// Returns whether the tourist is on the way back to the airport.
    bool IsCompleted() const { return CurrentEntityState() == EntityState::MOVE_OUT; }

    Ref<TaskData> GetTaskGenerator() const override;
    void TakeQuest();
    using EntityNPC::CompleteQuest;
    void CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) override;

    const Ref<EntityBase>& Target() const { return target; }
    /// Marks `sight` as busy and frees the sight before it. With null, the last sight stays busy for now.
    void SetTarget(const Ref<EntityBase>& sight);
    /// Returns a random free sight other than `current`, or null.
    Ref<EntityBase> GetTarget(const Ref<EntityBase>& current);

    void StartMoving() override;
    /// Walks to `destination`, or to a free sight if it is null. Without any, the tourist wanders on the spot.
    virtual void StartMoving(Ref<EntityBase> destination);
    void StopMoving() override;

    using EntityNPC::PlayHello;
    /// Plays the state `animation` once and then walks on.
    virtual void PlayHello(const StringHashed& animation);
    void PlayJoy();

    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;

protected:
    virtual Routine<> Hello(StringHashed animation);

    void OnAfterStateChanged(EntityState from, EntityState to) override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    void OnStop(Unit& stopped) override;

private:
    void RefreshState(EntityState current);
    void FreeSight();
    void Leave();
    Routine<> Joy();

    // Read from the data file.
    std::vector<StringHashed> possibleCategories;
    int generatorId = 0;
    StringHashed joyAnim = "Happy";

    std::vector<Ref<EntityBase>> targets;
    Ref<EntityBase> target;
    Ref<EntityBase> claimed;  // the sight that this tourist has marked as busy
    bool isServed = false;
    RoutineRef<> pauseRoutine;
};

}  // namespace Tolvar::SDK
