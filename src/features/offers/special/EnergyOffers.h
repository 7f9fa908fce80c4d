#pragma once

#include <string>

#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "offers/special/OfferType.h"

namespace Tolvar::SDK {

/// Runs timed offers of energy, one after another with a cooldown. The cycle begins when the player's energy first runs
/// low.
class EnergyOffers final : public Component {
public:
    static void Describe(TypeBuilder<EnergyOffers>& type);
    static void Reset();

    static StaticEvent<> OnOfferBegin, OnOfferEnd;

    /// Returns the running offer, or none.
    static const Ref<OfferType>& Offer() { return offer; }
    /// Returns when the running offer or the cooldown ends. It isn't set before the first offer.
    static const Deadline& Timeout() { return timeout; }
    /// Returns whether the player has less energy than the cycle needs to unlock.
    static bool IsEnergyLow();
    /// Returns the scene in which the offers are shown, or none while it isn't loaded.
    static Ref<Engine::Scene> Scene();

    /// Starts the first offer that the player qualifies for, if any.
    void TakeOffer();
    /// Ends the running offer. The cooldown counts from its planned end.
    void StopOffer();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void ScheduleNextPhase();
    void Resume(Player& player);
    void Suspend(Player& player);
    void CheckEnergy();
    void OnPurchased(IGoodsBundle& bundle);
    Value Save(Player& player) const;
    void Load(Player& player, const Value& section);

    static inline constinit Ref<EnergyOffers> instance;
    static inline constinit Ref<OfferType> offer;
    static inline constinit Deadline timeout;

    int OfferCooldown = 900;  // seconds
    std::string scene;
    OfferList Offers;  // in order of priority
    Ref<ItemData> energyData;
    int minValue = 10;  // the cycle unlocks below this much energy

    bool isUnlocked = false;
    bool isBought = false;  // only carried from save to save
    bool isFirstLoad = true;
    Deadline announcedTimeout;  // the end of the offer that OnOfferBegin was last raised for
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
