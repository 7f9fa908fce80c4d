/*
 * Keeps the end time, price and rewards of a construction site on the entity being built.
 * Attaching the component starts the check of the end time and subscribes to the completion of
 * entities; detaching it ends both. The rewards are paid out when the owner is reported complete,
 * so the component must still be attached at that moment.
 */
#include "entities/building/CCBuildingData.h"

#include "core/runtime/Delay.h"
#include "entities/base/EntityBase.h"
#include "entities/building/BuildPrompts.h"
#include "entities/building/EntityBuildingController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void CCBuildingData::Describe(TypeBuilder<CCBuildingData>& type) {
    type.Name("CCBuildingData")
        .Base<CustomComponent>()
        .Field("endTime", &CCBuildingData::endTime)
        .Field("buildTime", &CCBuildingData::buildTime)
        .Field("price", &CCBuildingData::price)
        .Field("buildRewards", &CCBuildingData::buildRewards);
}

// A speed-up moves `endTime`, while `buildTime` keeps the full duration: a site of 60 seconds
// still reports 60 after it was finished early.
CCBuildingData::CCBuildingData(int seconds, ItemList openingPrice, ItemList rewards)
    : endTime(Deadline::In(seconds)),
      buildTime(seconds),
      price(std::move(openingPrice)),
      buildRewards(std::move(rewards)) {}

void CCBuildingData::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    EntityBuildingController::CheckTime(entity);
    EntityBase::OnComplete.Add<&CCBuildingData::OnBuildComplete>(this);
}

void CCBuildingData::DeInit() {
    CustomComponent::DeInit();
    // `CheckTime` queues its next check under this component, so the check has to go with it.
    Delay::RemoveQueue(this);
    EntityBase::OnComplete.Remove<&CCBuildingData::OnBuildComplete>(this);
}

void CCBuildingData::Deserialize(const Shared<JsonObject>& saved) {
    CustomComponent::Deserialize(saved);
    // An item without a record could be neither charged nor granted.
    const auto isUnknown = [](const Shared<Item>& item) { return !item || !item->Data(); };
    std::erase_if(price, isUnknown);
    std::erase_if(buildRewards, isUnknown);
}

bool CCBuildingData::IsReadyForComplete() const { return endTime.IsOver() && Owner() && !Owner()->IsComplete(); }

void CCBuildingData::SpeedUp() {
    if (!Owner()) return;
    const auto finish = [this] {
        // The payment may end after the site was opened or removed, so the component is tested
        // again before its owner is used.
        if (IsInitialized()) EntityBuildingController::FreeSpeedUp(*Owner());
    };
    Payment::PaySpeedUp(endTime, Action<>(this, finish), "speedup_build", Owner()->ViewGameObject().Get());
}

PushNotifications::Messages CCBuildingData::PushMessage() const {
    return BuildPrompts::NotifyWhenFinished(Owner()->EntityData(), endTime.SecondsLeft());
}

// The rewards are granted even if the storage is full.
void CCBuildingData::OnBuildComplete(EntityBase& entity) {
    // The event is shared by all entities. Without this test, the completion of another building
    // would pay out these rewards.
    if (Owner() != Ref(&entity)) return;
    PlayerItems::Current()->AddItems(buildRewards, entity.ViewGameObject().Get(), ProcessMethod::NoCheck);
}

}  // namespace Tolvar::SDK
