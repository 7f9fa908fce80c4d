#pragma once

#include <optional>

#include "core/runtime/Deadline.h"
#include "core/runtime/UnlockCondition.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "offers/special/OfferType.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

/// Runs the special offers in rotation: one at a time, with a cooldown after each.
class SpecialOffers final : public Component {
public:
    static void Describe(TypeBuilder<SpecialOffers>& type);
    static void Reset();

    /// Raised with the running offer and its end. A refresh follows every load, pause and resume.
    static StaticEvent<OfferType&, const Deadline&> OnOfferBegin, OnOfferRefresh;
    /// Raised with the end of the cooldown, also by a refresh that finds no offer running.
    static StaticEvent<const Deadline&> OnOfferEnd;

    /// Returns the running offer, or none.
    static const Ref<OfferType>& Offer() { return offer; }
    static bool IsActive() { return static_cast<bool>(offer); }
    /// Returns when the running offer or the cooldown ends. It isn't set before the first offer.
    static const Deadline& Timeout() { return timeout; }

    /// Starts the next offer after the start delay, if the feature is unlocked and an offer is due.
    void TryTakeOffer();
    /// Starts the next matching offer at once, unless one is running.
    void TakeOffer();
    /// Ends the running offer. The cooldown counts from its planned end.
    void StopOffer();
    /// Restarts the timer and announces the present state.
    void RefreshEvents();

    void OnCreate() override;
    void OnDestroy() override;

private:
    bool IsDue() const;
    Routine<> TakeOfferLater();
    void ScheduleTimer();
    void TimerReached();
    void CancelCalls();

    void Resume();
    void HandleLevelUp(Player& player);
    void HandlePurchase(IGoodsBundle& bundle);
    Value Save(Player& player) const;
    void Load(Player& player, const Value& section);

    static inline constinit Ref<OfferType> offer, nextOffer;
    static inline constinit Deadline timeout;

    Shared<UnlockCondition> Conditions;              // optional
    int OfferCooldown = 86400, offerStartDelay = 5;  // seconds
    OfferList Offers;
    std::optional<QueueConditions> queueConditions;  // by default those of the scheduler

    RoutineRef<> starting;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
