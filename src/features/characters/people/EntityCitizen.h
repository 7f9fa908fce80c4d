#pragma once

#include <unordered_map>

#include "characters/people/EntityNPC.h"
#include "characters/people/TutorialActionMoveReactor.h"
#include "core/data/StringHashed.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"

namespace Tolvar::SDK {

/// A townsperson who walks to buildings, goes inside and comes out again. While it holds a quest, it walks from
/// building to building and greets at each one instead. One timer hands out quests to all citizens. Citizens are not
/// saved.
class EntityCitizen : public EntityNPC, public TutorialActionMoveReactor {
public:
    static void Describe(TypeBuilder<EntityCitizen>& type);
    /// Start-up hook that restarts the handing out of quests with every profile load.
    static void SubscribeEvents();
    static void Reset();

    // Quests ----------------------------------------------------------------------------------------------------------

    /// The most citizens that take a quest by themselves at the same time.
    static constexpr size_t MaxCustomers = 6;
    /// Returns the citizens that hold a quest, in the order in which they got it.
    static const std::vector<Ref<EntityCitizen>>& CurrentCustomers() { return customers; }
    /// Returns the seconds between two quests at the player's level.
    static int QuestWaitTime();
    /// Starts the shared timer if it isn't running. It stops once no further citizen can take a quest.
    static void StartTimer();

    const std::vector<Ref<TaskData>>& Generators() const { return generators; }
    virtual Ref<TaskData> MainGenerator() const { return generators.empty() ? nullptr : generators.front(); }
    Ref<TaskData> GetTaskGenerator() const override { return MainGenerator(); }

    virtual bool CanTakeQuest() const;
    void TakeQuest();
    /// A quest that is passed in is accepted even if MaxCustomers has been reached.
    void GiveQuest(const Shared<QuestInfo>& quest) override;
    using EntityNPC::CompleteQuest;
    void CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) override;

    // Walking ---------------------------------------------------------------------------------------------------------

    const Ref<EntityBase>& Target() const { return target; }
    /// Marks `building` as busy and releases the previous target. With null, the old target stays busy for now.
    void SetTarget(const Ref<EntityBase>& building);

    void StartMoving() override;
    /// Walks to `destination`, or to a free building if it is null. Without any, the citizen wanders where it is.
    virtual void StartMoving(Ref<EntityBase> destination);
    void StopMoving() override;

    using EntityNPC::PlayHello;
    /// Plays the state `animation` once and then walks on.
    virtual void PlayHello(const StringHashed& animation);
    void PlayJoy();

    void TutorialMoveBegin() override { StopMoving(); }
    void TutorialMoveEnd() override;

    void Start() override { TakeQuest(); }
    void Destroy(EntityDestruction destruction = {}) override;

protected:
    virtual Shared<QuestInfo> MakeQuest();
    virtual Routine<> Hello(StringHashed animation);

    void Init() override;
    void OnAfterStateChanged(EntityState from, EntityState to) override;
    void OnViewEnable() override;
    void OnStop(Unit& stopped) override;

private:
    static void StopTimer();
    static void OfferQuests(SDK::Player& player);
    static Routine<> DoTimer();
    void AnnounceQuest();

    bool IsCandidate(const EntityBase& entity) const;
    /// Returns the candidate buildings. Citizens with the same `catSum` share one list, which `rebuild` refreshes.
    std::vector<Ref<EntityBase>>& GetTargets(bool rebuild);
    Ref<EntityBase> GetTarget(const Ref<EntityBase>& current);
    void WhenEntityCreate(const EntityBase& entity);
    std::vector<Vec3> RouteToTarget() const;
    void CancelMoving(const SceneObject& dragged);
    void EnterBuilding();
    Routine<> ExitBuildingTimer();
    Routine<> Joy();

    static inline std::vector<Ref<EntityCitizen>> customers;
    static inline std::unordered_map<uint32_t, Ref<EntityCitizen>>
        targetHolder;                  // the owner of the list for a `catSum`
    static inline Deadline nextTimer;  // until the next quest
    static inline RoutineRef<> timer;

    // Read from the data file.
    std::vector<int> generatorIds{0};
    std::vector<StringHashed> joyAnims{"Joy1", "Joy2"};
    std::vector<StringHashed> possibleCategories;

    std::vector<Ref<TaskData>> generators;
    uint32_t catSum = 0;
    std::vector<Ref<EntityBase>> targets;
    Ref<EntityBase> target, targetPrevious;
    RoutineRef<> pauseRoutine, moveOutTimer;
    bool isTakingQuest = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
