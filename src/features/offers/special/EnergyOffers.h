#pragma once

#include "offers/special/OfferCycle.h"

namespace Tolvar::SDK {

/// Runs the offers of energy. The cycle begins when the player's energy first runs low.
class EnergyOffers final : public OfferCycle {
public:
    static void Describe(TypeBuilder<EnergyOffers>& type);

    static StaticEvent<> OnOfferBegin, OnOfferEnd;

    /// Returns the running offer, or none.
    static Ref<OfferType> Offer() { return instance ? instance->offer : nullptr; }
    /// Returns when the running offer or the cooldown ends. It isn't set before the first offer.
    static Deadline Timeout() { return instance ? instance->timeout : Deadline(); }
    /// Returns the scene in which the offers are shown, or none while it isn't loaded.
    static Ref<Engine::Scene> Scene();

    EnergyOffers();

    /// Starts the first offer that the player qualifies for, if any.
    void TakeOffer() override;

    void OnCreate() override;

private:
    void Resume(Player& player);
    void CheckEnergy();

    void OnOfferStarted() override;
    void OnOfferStopped() override { OnOfferEnd.Raise(); }
    void Suspend() override;
    void Write(JsonObject& saved) const override;
    void Read(const Shared<JsonObject>& saved) override;

    static inline constinit Ref<EnergyOffers> instance;

    std::string scene;
    Ref<ItemData> energyData;
    int minValue = 10;  // the cycle unlocks below this much energy

    bool isUnlocked = false;
    bool isBought = false;  // only carried from save to save
    bool isFirstLoad = true;
    Deadline announcedTimeout;  // the end of the offer that OnOfferBegin was last raised for
};

}  // namespace Tolvar::SDK
