#pragma once

#include "player/conditions/UnlockConditionPlayer.h"
#include "progression/quests/QuestLogic.h"

// The objectives and the unlock condition about repairs.

namespace Tolvar::SDK {

class EntityBase;
class EntityData;
class IUnlockable;

/// The base of the objectives that ask the player to repair the first entity of a kind. The quest is abandoned if the
/// current scene has no such entity, so it belongs in the quest groups of the entity's scene.
class QuestLogicRepairBase : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicRepairBase>& type);

    std::string Autoname() const override;
    std::string GetObjectivesCorrect() override;
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    /// Looks up the entity. Overrides must call the base.
    void InitObjectives(bool forced) override;

protected:
    virtual bool IsRepaired() const = 0;
    std::string TargetName() const;

    Ref<EntityData> Target;
    Ref<EntityBase> entity;
};

/// Asks for the repair of an entity that implements IUnlockable. It is ready while the player can pay for the repair.
class QuestLogicRepairEntity final : public QuestLogicRepairBase {
public:
    static void Describe(TypeBuilder<QuestLogicRepairEntity>& type);

    std::string GetObjectivesCorrect() override;
    void InitObjectives(bool forced) override;
    bool ShouldAbandon() override { return ExistingTarget() == nullptr; }

private:
    IUnlockable* ExistingTarget() const;
    bool IsRepaired() const override;
    void OnObjectiveStart() override;
};

/// Asks for the repair of an entity with a "Repairable" component or a CCRepairable. While the objective is open, the
/// repair of any entity of the kind meets it.
class QuestLogicRepairEntitySecond final : public QuestLogicRepairBase {
public:
    static void Describe(TypeBuilder<QuestLogicRepairEntitySecond>& type);

    void InitObjectives(bool forced) override;
    bool ShouldAbandon() override;

private:
    bool IsRepaired() const override;
    void OnObjectiveStart() override;
};

/// Unlocked once none of the listed entities waits for the repair of its "Repairable" component.
class UnlockConditionRepairingEntity final : public UnlockConditionPlayer {
public:
    static void Describe(TypeBuilder<UnlockConditionRepairingEntity>& type);

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;
    /// Entities that don't exist or don't have the component count as repaired.
    bool IsAllRepaired() const;

private:
    bool CheckUnlocked(bool) override { return IsAllRepaired(); }
    void OnRepaired();

    std::vector<uint16_t> RepairableEntities{0};  // packed entity ids
};

}  // namespace Tolvar::SDK
