#pragma once

#include <vector>

#include "entities/base/EntityBase.h"
#include "items/tasks/ITaskUser.h"
#include "units/walking/IGreeter.h"

namespace Tolvar::SDK {

class ComponentMapObjectData;
class Unit;

/// Base of the characters that walk on the map and can hold generated tasks, here called quests. It completes, rejects
/// and saves quests; subclasses decide when to take one and where to walk. Views are reused through the pool "Mobs".
class EntityNPC : public EntityBase, public ITaskUser, public IOnRequestCompleteController, public IGreeter {
public:
    static void Describe(TypeBuilder<EntityNPC>& type);

    static constexpr const char* PoolName = "Mobs";

    /// Describes the end of a character's quest.
    struct QuestEnd {
        EntityNPC& npc;
        QuestInfo& quest;
        bool isCompleted;  // false if the quest was rejected
    };

    static StaticEvent<EntityNPC&> OnNPCCreate, OnNPCDestroy, OnGlobalArrived;
    /// Raised by SetQuest and SetQuests with the new first quest, which may be null.
    static StaticEvent<EntityNPC&, const Shared<QuestInfo>&> OnGlobalQuestChanged;
    /// Raised whenever the character's quest should be shown again. The quest may be null.
    static StaticEvent<EntityNPC&, const Shared<QuestInfo>&> OnQuestRemind;
    static StaticEvent<const QuestEnd&> OnGlobalQuestComplete;

    /// Raised for a completion and for a rejection. OnGlobalQuestComplete and OnRequestComplete relay it.
    Event<const QuestEnd&> OnQuestComplete;
    /// Subclasses raise this when the character reaches the place where it waits. OnGlobalArrived relays it.
    Event<EntityNPC&> OnArrived;

    // Quests ----------------------------------------------------------------------------------------------------------

    /// Returns the first quest, or null.
    Shared<QuestInfo> Quest() const { return quests.empty() ? nullptr : quests.front(); }
    /// Sets, replaces or removes the only quest. A list of two or more quests is left unchanged.
    void SetQuest(const Shared<QuestInfo>& quest);
    const std::vector<Shared<QuestInfo>>& Quests() const { return quests; }
    void SetQuests(std::vector<Shared<QuestInfo>> list);

    Ref<TaskData> GetTaskGenerator() const override { return nullptr; }
    std::vector<Shared<QuestInfo>> GetTasks() const override { return quests; }
    virtual bool IsWaitingForQuest() const { return !quests.empty() && CurrentEntityState() == EntityState::QUEST; }

    /// Replaces the character's quest. Null asks the character to make a new one itself.
    virtual void GiveQuest(const Shared<QuestInfo>&) {}

    /// Completes the quest and pays its rewards. The caller must already have taken the requested items.
    bool TryCompleteQuest(Shared<QuestInfo> quest);
    bool TryCompleteQuest() { return TryCompleteQuest(Quest()); }
    bool TryRejectQuest(Shared<QuestInfo> quest);
    virtual bool TryRejectQuest() { return TryRejectQuest(Quest()); }

    /// Withdraws the quest from the task store only. The character keeps it until the caller replaces it.
    void CancelQuest(const Shared<QuestInfo>& quest);
    void CancelQuest() { CancelQuest(Quest()); }

    /// Removes a completed or rejected quest from the list. Overrides must call the base.
    virtual void CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled);
    void CompleteQuest(bool isCanceled) { CompleteQuest(Quest(), isCanceled); }

    // Walking ---------------------------------------------------------------------------------------------------------

    const Ref<ComponentMapObjectData>& map() const { return mapData; }
    /// Returns null while the character has no view.
    const Ref<Unit>& GetUnit() const { return unit; }

    virtual bool CanMove() const;
    /// The base implementation only reminds listeners of the quest.
    virtual void StartMoving();
    void StopMoving() override;
    void PlayHello() override {}

    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void ViewObjectDestructor() override;
    void OnViewEnable() override { ApplyOnStop(); }
    void OnViewDisable() override { DisapplyOnStop(); }

    /// These receive the unit's events of the same names, between ApplyOnStop and DisapplyOnStop.
    virtual void OnStop(Unit& stopped);
    virtual void OnMoveStop(Unit&) {}
    void ApplyOnStop();
    void DisapplyOnStop();

    /// Raises OnQuestRemind with the first quest.
    void RemindOfQuest() { OnQuestRemind.Raise(*this, Quest()); }
    void SendRequestComplete(const QuestEnd& end) { OnRequestComplete.Raise(end.npc, end.quest); }

    std::vector<Shared<QuestInfo>> quests;
    Ref<Unit> unit;

private:
    void RelayQuestEnd(const QuestEnd& end);
    static void RelayArrival(EntityNPC& npc) { OnGlobalArrived.Raise(npc); }

    Ref<ComponentMapObjectData> mapData;
    bool onStopApplied = false;
};

}  // namespace Tolvar::SDK
