#include "entities/repair/CCRepairable.h"

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "engine/assets/AssetNames.h"
#include "engine/types/Fields.h"
#include "entities/base/EntityBase.h"
#include "player/conditions/QuestProgress.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void CCRepairable::Describe(TypeBuilder<CCRepairable>& type) {
    type.Name("CCRepairable").Base<CustomComponent>().Field("repairingDataPacks", &CCRepairable::repairingDataPacks);
}

void CCRepairable::BuildPrice::Describe(TypeBuilder<BuildPrice>& type) {
    type.Field("maxCount", &BuildPrice::maxCount)
        .Field("conditions", &BuildPrice::conditions)
        .Field("buildTime", &BuildPrice::buildTime)
        .Field("startPrice", &BuildPrice::startPrice)
        .Field("finalizePrice", &BuildPrice::finalizePrice)
        .Field("rewards", &BuildPrice::rewards)
        .Field("paymentTag", &BuildPrice::paymentTag);
}

CCRepairable::State CCRepairable::GetState() const {
    if (isRepaired) return State::Complete;
    if (!repairingFinishTime.IsSet()) return State::Broken;
    return repairingFinishTime.IsOver() ? State::Ready : State::InProgress;
}

const CCRepairable::BuildPrice* CCRepairable::RepairingData() const {
    if (repairingDataPacks.empty()) return nullptr;
    if (repairingDataPacks.size() == 1 || !Owner()) return &repairingDataPacks.front();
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

bool CCRepairable::IsUnlockable() const {
    const BuildPrice* const pack = RepairingData();
    return pack != nullptr && pack->startPrice.empty() && pack->finalizePrice.empty();
}

void CCRepairable::UseThisPack(const BuildPrice& pack) {
    usedRepairingDataPack = static_cast<int>(&pack - repairingDataPacks.data());
}

void CCRepairable::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    for (const BuildPrice& pack : repairingDataPacks) {
        if (pack.conditions) pack.conditions->Init("CCRepairable");
    }
    Check();
    entity.StateChange(isRepaired ? EntityState::IDLE : EntityState::BROKEN);
    if (GetState() != State::Broken) CCRepairableController::MarkAsRepaired(entity);
    subscriptions.Add<&CCRepairable::Check>(Player::OnLevelUp, this);
    subscriptions.Add<&CCRepairable::Check>(QuestProgress::OnQuestBegin, this);
    subscriptions.Add<&CCRepairable::Check>(QuestProgress::OnQuestComplete, this);
}

void CCRepairable::DeInit() {
    CustomComponent::DeInit();
    CCRepairableController::UnMarkAsRepaired(*Owner());
    for (const BuildPrice& pack : repairingDataPacks) {
        if (pack.conditions) pack.conditions->Unsubscribe();
    }
    subscriptions.Clear();
    Delay::RemoveQueue(this);
}

void CCRepairable::Check() { CCRepairableController::CheckState(*Owner()); }

Shared<JsonObject> CCRepairable::Serialize() const {
    const Shared<JsonObject> saved = CustomComponent::Serialize();
    saved->Set("rt", repairingFinishTime.End());
    saved->Set("ir", isRepaired ? 1 : 0);
    saved->Set("rp", usedRepairingDataPack);
    return saved;
}

void CCRepairable::Deserialize(const Shared<JsonObject>& saved) {
    AssetNames context;
    if (const Value& packs = saved->Get("repairingDataPacks"); !packs.IsNone()) {
        ReadFields(*this, {{"repairingDataPacks", packs}}, context);
    }
    // An item that has been removed from the game since the save can't be paid.
    for (BuildPrice& pack : repairingDataPacks) {
        for (auto* items : {&pack.startPrice, &pack.finalizePrice}) {
            std::erase_if(*items, [](const ItemLight& item) { return !item.data; });
        }
    }
    repairingFinishTime = Deadline(JSONHelper::Get<int64_t>(saved, "rt", 0));
    isRepaired = JSONHelper::Get(saved, "ir", 0) == 1;
    usedRepairingDataPack = JSONHelper::Get(saved, "rp", -1);
}

}  // namespace Tolvar::SDK
