/*
 * Tracks repairs for two quest objectives and one unlock condition. The shared base turns the
 * configured target kind into an entity in InitObjectives, and the abandon test, the repair test
 * and the displayed info all work from that reference. Each objective first checks whether the
 * repair is already done, and only otherwise listens for the repair event and reports the
 * objective as met. The unlock condition keeps no tally: it goes through its whole list again
 * whenever a repair is announced.
 */
#include "progression/objectives/RepairObjectives.h"

#include <algorithm>

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/CCRepairable.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/IUnlockable.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {

/// Returns null for an entity that can't be broken. Such entities have the component too.
Ref<ComponentRepairableData> RepairDataOf(const EntityBase& entity) {
    const Ref<ComponentRepairableData> data = entity.GetData<ComponentRepairableData>();
    return data && data->IsRepairable() ? data : nullptr;
}

}  // namespace

// QuestLogicRepairBase ------------------------------------------------------------------------------------------------

void QuestLogicRepairBase::Describe(TypeBuilder<QuestLogicRepairBase>& type) {
    type.Base<QuestLogic>()
        .Constant("Description", "Восстановить сущность, имеющую интерфейс EntityDatabase.IUnlockable")
        .Field("Target", &QuestLogicRepairBase::Target);
}

std::string QuestLogicRepairBase::Autoname() const { return Target ? ": " + Target->Name() : ""; }

// The "null" fallback lets the log messages and the objective's text be built without a target.
std::string QuestLogicRepairBase::TargetName() const { return Target ? Target->Name() : "null"; }

// An empty string means that the setup is correct.
std::string QuestLogicRepairBase::GetObjectivesCorrect() { return Target ? "" : "Target is not specified"; }

void QuestLogicRepairBase::InitObjectives(bool) {
    // Without a target the reference becomes null, which ShouldAbandon of both derived objectives
    // takes as a reason to abandon the quest.
    entity = Target ? PlayerEntities::Current()->GetEntity(*Target) : nullptr;
}

std::optional<QuestLogic::Info> QuestLogicRepairBase::GetObjectivesInfo() {
    // Progress is all or nothing: 1.0 once IsRepaired holds, 0.0 before.
    return Info{.Owner = this,
                .Text = Language::Get("QuestRepairEntity", {ExLocalization::CapitalLocalize(TargetName())}),
                .progress = IsRepaired() ? 1.0 : 0.0,
                .icon = Target ? Target->Icon() : nullptr};
}

void QuestLogicRepairBase::Show() {
    if (entity) ExShow::ShowObject(&Root()->AsComponent(), *entity);
}

// QuestLogicRepairEntity ----------------------------------------------------------------------------------------------

void QuestLogicRepairEntity::Describe(TypeBuilder<QuestLogicRepairEntity>& type) {
    type.Base<QuestLogicRepairBase>().Constant("Name", "Quests/RepairEntity");
}

std::string QuestLogicRepairEntity::GetObjectivesCorrect() {
    if (!Target) return QuestLogicRepairBase::GetObjectivesCorrect();
    // The check concerns the configured kind and needs no entity in the scene, so it creates a
    // temporary instance of the behaviour and asks that for the interface. `sample` keeps the
    // instance alive during the cast.
    const Shared<Counted> sample = Target->GetBehaviour().MakeCounted();
    const bool isUnlockable = dynamic_cast<IUnlockable*>(sample.Get()) != nullptr;
    return isUnlockable ? "" : "Target does not implement interface EntityDatabase.IUnlockable";
}

// A dynamic_cast of a null pointer gives null, so a null result covers both a missing entity and
// one without the interface.
IUnlockable* QuestLogicRepairEntity::ExistingTarget() const { return dynamic_cast<IUnlockable*>(entity.Get()); }

bool QuestLogicRepairEntity::IsRepaired() const {
    return ExistingTarget() != nullptr && ExistingTarget()->IsRepaired();
}

void QuestLogicRepairEntity::InitObjectives(bool forced) {
    // The base has to run first, because both tests below read the entity that it looks up. They
    // only log; the decision to give up is made in ShouldAbandon.
    QuestLogicRepairBase::InitObjectives(forced);
    if (!entity) {
        Log::Warning("Entity {} not found in scene!", TargetName());
    } else if (ExistingTarget() == nullptr) {
        Log::Warning("Entity {} does not implement interface EntityDatabase.IUnlockable", TargetName());
    }
}

void QuestLogicRepairEntity::OnObjectiveStart() {
    // From here on the target is used without a null check, so this method must not run when
    // ShouldAbandon returns true.
    if (IsRepaired()) return Complete();
    Listen(ExistingTarget()->OnRepaired(), [this] { ReportProgress(true); });

    const ItemList price = ExistingTarget()->GetPrice();
    if (price.empty()) return;
    // The price is read once and captured by value, because the listeners outlive this call.
    const auto refreshReady = [this, price] { SetProgressReady(PlayerItems::Current()->CanRemoveItems(price)); };
    Listen(PlayerItems::OnGlobalItemsUpdate, [price, refreshReady](const ItemChange& change) {
        // Only a change to an item of the price can alter readiness. With a price in items 5 and
        // 9, a change of item 7 is ignored.
        const auto isChanged = [&](const Shared<Item>& item) { return item->ID() == change.id; };
        if (std::ranges::any_of(price, isChanged)) refreshReady();
    });
    // The listener reports later changes only, so the current inventory has to be evaluated once
    // here.
    refreshReady();
}

// QuestLogicRepairEntitySecond ----------------------------------------------------------------------------------------

void QuestLogicRepairEntitySecond::Describe(TypeBuilder<QuestLogicRepairEntitySecond>& type) {
    type.Base<QuestLogicRepairBase>().Constant("Name", "Quests/RepairEntityComponent");
}

void QuestLogicRepairEntitySecond::InitObjectives(bool forced) {
    QuestLogicRepairBase::InitObjectives(forced);
    if (ShouldAbandon()) Log::Warning("Entity {} does not contain ComponentRepairableData!", TargetName());
}

bool QuestLogicRepairEntitySecond::ShouldAbandon() {
    // The entity is tested first because both lookups dereference it. Either kind of repair
    // support is enough to keep the quest.
    return !entity || !(RepairDataOf(*entity) || CCRepairableController::IsRepairable(*entity));
}

bool QuestLogicRepairEntitySecond::IsRepaired() const {
    if (!entity) return false;
    const Ref<ComponentRepairableData> data = RepairDataOf(*entity);
    const Ref<CCRepairable> custom = CCRepairableController::GetRepairData(*entity);
    // An entity that supports both kinds of repair counts as repaired as soon as one of them is
    // done.
    return (data && data->IsRepaired()) || (custom && custom->GetState() == CCRepairable::State::Complete);
}

void QuestLogicRepairEntitySecond::OnObjectiveStart() {
    if (IsRepaired()) return Complete();
    const auto noteRepaired = [this](EntityBase& repaired) {
        if (repaired.Name() != Target->Name()) return;
        entity = &repaired;  // The objective must show as met, or its reward can't be claimed.
        ReportProgress(true);
    };
    // The entity found at the start decides which events matter. One that supports both kinds of
    // repair gets both listeners, and whichever event comes first reports the objective.
    if (RepairDataOf(*entity)) Listen(ComponentRepairable::OnRepaired, noteRepaired);
    if (CCRepairableController::IsRepairable(*entity)) Listen(CCRepairableController::OnRepairComplete, noteRepaired);
}

// UnlockConditionRepairingEntity --------------------------------------------------------------------------------------

void UnlockConditionRepairingEntity::Describe(TypeBuilder<UnlockConditionRepairingEntity>& type) {
    type.Base<UnlockConditionPlayer>().Field("RepairableEntities", &UnlockConditionRepairingEntity::RepairableEntities);
}

bool UnlockConditionRepairingEntity::Init(Ref<Tracked> newOwner) {
    UnlockConditionPlayer::Init(newOwner);
    // Init can run more than once, and removing the handler first prevents a double subscription.
    // A result of true means that nothing is left to wait for, so the handler stays removed.
    ComponentRepairable::OnRepaired.Remove<&UnlockConditionRepairingEntity::OnRepaired>(this);
    if (IsAllRepaired()) return true;
    Lock();
    ComponentRepairable::OnRepaired.Add<&UnlockConditionRepairingEntity::OnRepaired>(this);
    return false;
}

void UnlockConditionRepairingEntity::Unsubscribe() {
    ComponentRepairable::OnRepaired.Remove<&UnlockConditionRepairingEntity::OnRepaired>(this);
    UnlockConditionPlayer::Unsubscribe();
}

bool UnlockConditionRepairingEntity::IsAllRepaired() const {
    // An empty list gives true. If entity 12 doesn't exist and entity 30 is still broken, 12
    // passes and 30 makes the result false.
    return std::ranges::all_of(RepairableEntities, [](uint16_t id) {
        const Ref<EntityBase> entity = PlayerEntities::Current()->GetEntityByID(EntityID(id));
        const Ref<ComponentRepairableData> data = entity ? RepairDataOf(*entity) : nullptr;
        // The data is null in three cases that all count as repaired: no entity, no component, or
        // a component that can't be broken.
        return !data || data->IsRepaired();
    });
}

void UnlockConditionRepairingEntity::OnRepaired() {
    // The handler isn't told which entity was repaired, so it checks the full list. With three
    // broken entities listed, the first two repairs return here and the third one unlocks.
    if (!IsAllRepaired()) return;
    ComponentRepairable::OnRepaired.Remove<&UnlockConditionRepairingEntity::OnRepaired>(this);
    TryUnlock();
}

}  // namespace Tolvar::SDK
