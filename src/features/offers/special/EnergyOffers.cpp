/*
 * Decides when the timed energy offers start and announces them. A profile stays locked until
 * CheckEnergy sees its energy below minValue; then TakeOffer begins the first matching offer, and
 * the timer of OfferCycle alternates offers and cooldowns. Resume picks the state up after a load,
 * and Suspend ends the wait for low energy.
 */
#include "offers/special/EnergyOffers.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/scene/Scene.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<> EnergyOffers::OnOfferBegin, EnergyOffers::OnOfferEnd;

void EnergyOffers::Describe(TypeBuilder<EnergyOffers>& type) {
    type.Name("EnergyOffers")
        .Base<OfferCycle>()
        .Field("scene", &EnergyOffers::scene)
        .Field("energyData", &EnergyOffers::energyData)
        .Field("minValue", &EnergyOffers::minValue);
}

EnergyOffers::EnergyOffers() : OfferCycle("en_offers", 900) {}

Ref<Engine::Scene> EnergyOffers::Scene() {
    const Ref<Engine::Scene> found = instance ? Scenes::Find(instance->scene) : nullptr;
    return found && found->IsLoaded() ? found : nullptr;
}

void EnergyOffers::OnCreate() {
    instance = this;
    OfferCycle::OnCreate();
    subscriptions.Add<&EnergyOffers::Resume>(Player::OnAfterLoaded, this);
}

void EnergyOffers::Suspend() {
    OfferCycle::Suspend();
    // Resume subscribes again if the next profile is locked, so the old subscription mustn't stay.
    subscriptions.Remove<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
}

// Runs after every load, because the loaded profile may be another one than before.
void EnergyOffers::Resume(Player& player) {
    if (!player.IsCurrent()) return;
    // Cleared at the first load even for a locked profile. On that load, an unlocked profile
    // without an offer gets one at once, without waiting for the cooldown.
    const bool isStartOfRun = std::exchange(isFirstLoad, false);
    if (!isUnlocked) return subscriptions.Add<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
    if (!offer && isStartOfRun) return TakeOffer();
    ScheduleTimer();
    // If Read has just begun the offer, Begin has announced it and the two ends are equal, so it
    // isn't announced twice.
    if (offer && announcedTimeout != timeout) OnOfferStarted();
}

void EnergyOffers::CheckEnergy() {
    // With the default of 10, an energy of 9 unlocks the cycle and 10 doesn't.
    if (!energyData || PlayerItems::Current()->ItemCount(energyData->ID()) >= minValue) return;
    subscriptions.Remove<&EnergyOffers::CheckEnergy>(PlayerItems::OnGlobalItemsUpdate, this);
    isUnlocked = true;
    TakeOffer();
}

void EnergyOffers::TakeOffer() {
    // The order of the list is the order of preference.
    const auto first = std::ranges::find_if(Offers, [](const auto& candidate) { return candidate->IsMatching(); });
    if (first != Offers.end()) Begin(**first);
}

void EnergyOffers::OnOfferStarted() {
    announcedTimeout = timeout;
    OnOfferBegin.Raise();
}

void EnergyOffers::Write(JsonObject& saved) const {
    OfferCycle::Write(saved);
    saved.Set("ib", isBought);
    saved.Set("iu", isUnlocked);
}

void EnergyOffers::Read(const Shared<JsonObject>& saved) {
    OfferCycle::Read(saved);
    isBought = !Player::Current()->IsDateChanged() && JSONHelper::Get(saved, "ib", false);
    isUnlocked = JSONHelper::Get(saved, "iu", false);
    if (!offer && isUnlocked && Scene()) TakeOffer();
}

}  // namespace Tolvar::SDK
