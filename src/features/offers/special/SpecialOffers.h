#pragma once

#include <optional>

#include "core/runtime/UnlockCondition.h"
#include "offers/special/OfferCycle.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

/// Runs the special offers in rotation.
class SpecialOffers final : public OfferCycle {
public:
    static void Describe(TypeBuilder<SpecialOffers>& type);

    /// Raised with the running offer and its end. A refresh follows every load, pause and resume.
    static StaticEvent<OfferType&, const Deadline&> OnOfferBegin, OnOfferRefresh;
    /// Raised with the end of the cooldown, also by a refresh that finds no offer running.
    static StaticEvent<const Deadline&> OnOfferEnd;

    /// Returns the running offer, or none.
    static Ref<OfferType> Offer() { return instance ? instance->offer : nullptr; }
    static bool IsActive() { return static_cast<bool>(Offer()); }
    /// Returns when the running offer or the cooldown ends. It isn't set before the first offer.
    static Deadline Timeout() { return instance ? instance->timeout : Deadline(); }

    SpecialOffers();

    /// Starts the next offer after the start delay, if the feature is unlocked and an offer is due.
    void TryTakeOffer();
    /// Starts the next matching offer at once, unless one is running.
    void TakeOffer() override;
    /// Restarts the timer and announces the present state.
    void RefreshEvents();

    void OnCreate() override;
    void OnDestroy() override;

private:
    bool IsDue() const;
    Routine<> TakeOfferLater();
    void Resume();
    void HandleLevelUp(Player& player);

    void OnOfferStarted() override { OnOfferBegin.Raise(*offer, timeout); }
    void OnOfferStopped() override { OnOfferEnd.Raise(timeout); }
    void OnCooldownOver() override { TryTakeOffer(); }
    void Suspend() override;
    void Write(JsonObject& saved) const override;
    void Read(const Shared<JsonObject>& saved) override;

    static inline constinit Ref<SpecialOffers> instance;

    Shared<UnlockCondition> Conditions;              // optional
    int offerStartDelay = 5;                         // seconds
    std::optional<QueueConditions> queueConditions;  // by default those of the scheduler

    Ref<OfferType> nextOffer;
    RoutineRef<> starting;
};

}  // namespace Tolvar::SDK
