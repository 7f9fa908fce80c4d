/*
 * Decides which price pack a broken entity's repair uses, reports the steps of the repair and
 * keeps its progress in the save. While the entity is broken, the pack depends on how many
 * entities of the same record are registered as repaired. Starting the repair fixes the pack by
 * its index, which is saved with the finish time. `Init` settles the state and registers the
 * entity with the controller, and `DeInit` undoes the registration and subscriptions.
 */
#include "entities/repair/CCRepairable.h"

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "engine/assets/AssetNames.h"
#include "engine/types/Fields.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/repair/RepairPrompts.h"
#include "player/conditions/QuestProgress.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void CCRepairable::Describe(TypeBuilder<CCRepairable>& type) {
    type.Name("CCRepairable").Base<CustomComponent>().Field("repairingDataPacks", &CCRepairable::repairingDataPacks);
}

// The strings are the names used in the data and partly differ from the members, such as
// "conditions" for `repairedRequired`. Members can be renamed freely, the strings can't.
void CCRepairable::BuildPrice::Describe(TypeBuilder<BuildPrice>& type) {
    type.Field("maxCount", &BuildPrice::maxCount)
        .Field("conditions", &BuildPrice::repairedRequired)
        .Field("buildTime", &BuildPrice::time)
        .Field("startPrice", &BuildPrice::StartPrice)
        .Field("finalizePrice", &BuildPrice::FinalizePrice)
        .Field("rewards", &BuildPrice::Rewards)
        .Field("paymentTag", &BuildPrice::paymentTag);
}

Ref<CCRepairable> CCRepairable::Of(const EntityBase& entity) {
    return CustomComponentsController::GetCustomComponent<CCRepairable>(entity);
}

// The steps -----------------------------------------------------------------------------------------------------------

const CCRepairable::BuildPrice* CCRepairable::RepairingData() {
    if (repairingDataPacks.empty()) return nullptr;
    // A single pack applies whatever the count is. Without an owner there is no record id to count
    // by, so the first pack has to do.
    if (repairingDataPacks.size() == 1 || !Owner()) return &repairingDataPacks.front();
    // A started repair keeps its pack even if the count changes meanwhile. A saved index that no
    // longer fits, such as 2 with two packs left, falls back to the first pack.
    if (GetState() != State::Broken && usedRepairingDataPack >= 0) {
        const bool exists = ExList::IsInRange(repairingDataPacks, usedRepairingDataPack);
        return &repairingDataPacks[exists ? static_cast<size_t>(usedRepairingDataPack) : 0];
    }
    int count = CCRepairableController::GetRepairedCount(Owner()->EntityData().ID());
    for (const BuildPrice& pack : repairingDataPacks) {
        if (count <= pack.maxCount) return &pack;
        count -= pack.maxCount;
    }
    return nullptr;
}

void CCRepairable::SetRepairingFinishTime(const Deadline& end) {
    // The pack is chosen before the finish time is set, because the new time can end the `Broken`
    // state in which the count decides. For a repair already under way this finds the same pack
    // again.
    if (const BuildPrice* const pack = RepairingData()) UseThisPack(*pack);
    Repair::SetRepairingFinishTime(end);
}

void CCRepairable::UseThisPack(const BuildPrice& pack) {
    // Subtracting the addresses gives the index, so a copy of a pack won't do. Unlike a pointer,
    // the index can be saved.
    usedRepairingDataPack = static_cast<int>(&pack - repairingDataPacks.data());
}

void CCRepairable::Ask(const ItemList& price, Action<> confirm) {
    GUIController::ShowDialog(Language::Get(Owner()->EntityData().Title()),
                              RepairPrompts::Price(price, RepairingData()->paymentTag, std::move(confirm)));
}

void CCRepairable::Announce(State reached) {
    EntityBase& owner = *Owner();
    if (reached == State::InProgress) return CCRepairableController::OnRepairStart.Raise(owner);
    if (reached == State::Ready) return CCRepairableController::OnRepairFinished.Raise(owner);
    // Listeners run before the state change, so they still find the entity in its previous state.
    CCRepairableController::OnRepairComplete.Raise(owner);
    owner.StateChange(EntityState::IDLE);
}

// Life and saving -----------------------------------------------------------------------------------------------------

void CCRepairable::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    for (const BuildPrice& pack : repairingDataPacks) {
        if (pack.repairedRequired) pack.repairedRequired->Init("CCRepairable");
    }
    // Runs after the conditions are initialised and before the state is read, because the check
    // can itself complete a repair that has become free.
    Check();
    entity.StateChange(isRepaired ? EntityState::IDLE : EntityState::BROKEN);
    if (GetState() != State::Broken) CCRepairableController::MarkAsRepaired(entity);
    // The repair may have become free while the player was in another scene. It is complete as soon as the entity is
    // loaded, but the load then restores the saved state.
    subscriptions.Add(Player::OnAfterLoaded, this, [this] {
        if (isRepaired && Owner()->CurrentEntityState() == EntityState::BROKEN) Owner()->StateChange(EntityState::IDLE);
    });
    // While a repair is ready but not complete, each of these checks raises `OnRepairFinished`
    // again, so its listeners must cope with repeats.
    subscriptions.Add<&CCRepairable::Check>(Player::OnLevelUp, this);
    subscriptions.Add<&CCRepairable::Check>(QuestProgress::OnQuestBegin, this);
    subscriptions.Add<&CCRepairable::Check>(QuestProgress::OnQuestComplete, this);
}

void CCRepairable::DeInit() {
    CustomComponent::DeInit();
    // Takes the entity out of the count that `RepairingData` uses for the others of its record.
    CCRepairableController::UnMarkAsRepaired(*Owner());
    for (const BuildPrice& pack : repairingDataPacks) {
        if (pack.repairedRequired) pack.repairedRequired->Unsubscribe();
    }
    subscriptions.Clear();
    Delay::RemoveQueue(this);
}

Shared<JsonObject> CCRepairable::Serialize() const {
    const Shared<JsonObject> saved = CustomComponent::Serialize();
    saved->Set("rt", repairingFinishTime.End());
    saved->Set("ir", isRepaired ? 1 : 0);
    saved->Set("rp", usedRepairingDataPack);
    return saved;
}

void CCRepairable::Deserialize(const Shared<JsonObject>& saved) {
    AssetNames context;
    // Without saved packs the component keeps those it already has.
    if (const Value& packs = saved->Get("repairingDataPacks"); !packs.IsNone()) {
        ReadFields(*this, {{"repairingDataPacks", packs}}, context);
    }
    // An item that has been removed from the game since the save can't be paid.
    for (BuildPrice& pack : repairingDataPacks) {
        for (auto* items : {&pack.StartPrice, &pack.FinalizePrice}) {
            std::erase_if(*items, [](const ItemLight& item) { return !item.data; });
        }
    }
    repairingFinishTime = Deadline(JSONHelper::Get<int64_t>(saved, "rt", 0));
    isRepaired = JSONHelper::Get(saved, "ir", 0) == 1;
    // With -1, `RepairingData` chooses by the count, even for a repair that has already started.
    usedRepairingDataPack = JSONHelper::Get(saved, "rp", -1);
}

}  // namespace Tolvar::SDK
