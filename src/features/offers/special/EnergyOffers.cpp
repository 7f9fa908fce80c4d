#include "offers/special/EnergyOffers.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/scene/Scene.h"
#include "items/goods/GoodsController.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* EnergyOffersKey = "en_offers";

}  // namespace

constinit StaticEvent<> EnergyOffers::OnOfferBegin, EnergyOffers::OnOfferEnd;

void EnergyOffers::Describe(TypeBuilder<EnergyOffers>& type) {
    type.Name("EnergyOffers")
        .Base<Component>()
        .Field("OfferCooldown", &EnergyOffers::OfferCooldown)
        .Field("scene", &EnergyOffers::scene)
        .Field("Offers", &EnergyOffers::Offers)
        .Field("energyData", &EnergyOffers::energyData)
        .Field("minValue", &EnergyOffers::minValue);
}

void EnergyOffers::Reset() {
    offer = nullptr;
    timeout = {};
}

Ref<Engine::Scene> EnergyOffers::Scene() {
    const Ref<Engine::Scene> found = instance ? Scenes::Find(instance->scene) : nullptr;
    return found && found->IsLoaded() ? found : nullptr;
}

void EnergyOffers::OnCreate() {
    instance = this;
    subscriptions.Add<&EnergyOffers::Resume>(Player::OnAfterLoaded, this);
    subscriptions.Add<&EnergyOffers::Suspend>(Player::OnUnload, this);
    subscriptions.Add<&EnergyOffers::OnPurchased>(GoodsController::OnPurchase, this);
    PlayerData::SerializationSubscribe(EnergyOffersKey, Bind<&EnergyOffers::Save>(this),
                                       Bind<&EnergyOffers::Load>(this));
}

void EnergyOffers::OnDestroy() {
    subscriptions.Clear();
    Delay::RemoveQueue(this);
    PlayerData::SerializationUnsubscribe(EnergyOffersKey);
}

void EnergyOffers::Suspend(Player& player) {
    if (!player.IsCurrent()) return;
    Delay::RemoveQueue(this);
    subscriptions.Remove<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
}

// Runs after every load, because the loaded profile may be another one than before.
void EnergyOffers::Resume(Player& player) {
    if (!player.IsCurrent()) return;
    const bool isStartOfRun = std::exchange(isFirstLoad, false);
    if (!isUnlocked) return subscriptions.Add<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
    if (!offer && isStartOfRun) return TakeOffer();
    ScheduleNextPhase();
    if (offer && std::exchange(announcedTimeout, timeout) != timeout) OnOfferBegin.Raise();
}

bool EnergyOffers::IsEnergyLow() {
    return instance && instance->energyData &&
           PlayerItems::Current()->ItemCount(instance->energyData->ID()) < instance->minValue;
}

void EnergyOffers::CheckEnergy() {
    if (!IsEnergyLow()) return;
    subscriptions.Remove<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
    isUnlocked = true;
    TakeOffer();
}

void EnergyOffers::TakeOffer() {
    const auto first = std::ranges::find_if(Offers, [](const auto& candidate) { return candidate->IsMatching(); });
    if (first == Offers.end()) return;
    OfferType::Replace(offer, first->Get());
    announcedTimeout = timeout = Deadline::In(offer->OfferTime);
    ScheduleNextPhase();
    OnOfferBegin.Raise();
}

void EnergyOffers::StopOffer() {
    if (!offer) return;
    timeout += OfferCooldown;
    OfferType::Replace(offer, nullptr);
    ScheduleNextPhase();
    OnOfferEnd.Raise();
}

void EnergyOffers::ScheduleNextPhase() {
    Delay::CallInQueueAt(timeout, Action<>(this, [this] { offer ? StopOffer() : TakeOffer(); }), this);
}

void EnergyOffers::OnPurchased(IGoodsBundle& bundle) {
    if (offer && offer->MainGood().Get() == &bundle) StopOffer();
}

Value EnergyOffers::Save(Player& player) const {
    if (!player.IsCurrent()) return {};
    const auto saved = MakeShared<JsonObject>();
    saved->Set("ib", isBought);
    saved->Set("iu", isUnlocked);
    if (offer && offer->MainGood()) saved->Set("o", offer->MainGood()->GetID());
    if (timeout.IsSet()) saved->Set("t", timeout.End());
    return saved;
}

void EnergyOffers::Load(Player& player, const Value& section) {
    if (!player.IsCurrent()) return;
    const Shared<JsonObject> saved(section.Map());
    const auto running = JSONHelper::Get<std::string>(saved, "o");
    isBought = !player.IsDateChanged() && JSONHelper::Get(saved, "ib", false);
    isUnlocked = JSONHelper::Get(saved, "iu", false);
    timeout = Deadline(JSONHelper::Get<int64_t>(saved, "t", 0));
    OfferType::Replace(offer, FindOfferByTag(Offers, running), running);
    if (!offer && isUnlocked && Scene()) TakeOffer();
}

}  // namespace Tolvar::SDK
