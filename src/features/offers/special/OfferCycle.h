#pragma once

#include <string>

#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "offers/special/OfferType.h"

namespace Tolvar::SDK {

/// Runs timed offers, one at a time and with a cooldown after each, and saves the present state. Subclasses choose the
/// offers.
class OfferCycle : public Component {
public:
    static void Describe(TypeBuilder<OfferCycle>& type);

    /// Starts the next offer for which the player qualifies, if any.
    virtual void TakeOffer() = 0;
    /// Ends the running offer. The cooldown counts from its planned end.
    void StopOffer();

    void OnCreate() override;
    void OnDestroy() override;

protected:
    /// The state is saved under `key`. `cooldown` is the default for the designer's field, in seconds.
    OfferCycle(std::string key, int cooldown) : saveKey(std::move(key)), OfferCooldown(cooldown) {}

    void Begin(OfferType& next);
    /// Like StopOffer, but without telling anyone.
    void BeginCooldown();
    /// Schedules what follows at `timeout`.
    void ScheduleTimer();

    virtual void OnOfferStarted() = 0;
    virtual void OnOfferStopped() = 0;
    virtual void OnCooldownOver() { TakeOffer(); }

    // Overrides of these must call the base.

    /// Cancels all that is scheduled. Called when the profile is unloaded.
    virtual void Suspend();
    virtual void Write(JsonObject& saved) const;
    virtual void Read(const Shared<JsonObject>& saved);

    /// Returns the last offer that has a bundle with this id, or none.
    Ref<OfferType> FindOffer(std::string_view bundle) const;

    Ref<OfferType> offer;  // none during a cooldown
    Deadline timeout;      // the end of the offer or of the cooldown
    OfferList Offers;
    Subscriptions subscriptions;

private:
    void SetOffer(const Ref<OfferType>& next, std::string_view bundle = {});

    std::string saveKey;
    int OfferCooldown;
};

}  // namespace Tolvar::SDK
