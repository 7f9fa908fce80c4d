/*
 * Rotates through the special offers on top of OfferCycle. Loading, a pause event, unlocked
 * conditions and a level-up all lead to TryTakeOffer, which starts a delayed routine if an offer
 * is due. The routine calls TakeOffer once the queue check passes. nextOffer holds whose turn
 * comes next and is saved with the state.
 */
#include "offers/special/SpecialOffers.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/frame/Application.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<OfferType&, const Deadline&> SpecialOffers::OnOfferBegin, SpecialOffers::OnOfferRefresh;
constinit StaticEvent<const Deadline&> SpecialOffers::OnOfferEnd;

void SpecialOffers::Describe(TypeBuilder<SpecialOffers>& type) {
    type.Base<OfferCycle>()
        .Field("Conditions", &SpecialOffers::Conditions)
        .Field("offerStartDelay", &SpecialOffers::offerStartDelay)
        .Field("queueConditions", &SpecialOffers::queueConditions);
}

SpecialOffers::SpecialOffers() : OfferCycle("offers", 86'400) {}

void SpecialOffers::OnCreate() {
    instance = this;
    OfferCycle::OnCreate();
    subscriptions.Add(Player::OnLoadFinished, this, [this](Player& player) {
        if (player.IsCurrent()) Resume();
    });
    subscriptions.Add<&SpecialOffers::Resume>(Application::OnPause, this);
    subscriptions.Add<&SpecialOffers::HandleLevelUp>(Player::OnLevelUp, this);
}

void SpecialOffers::OnDestroy() {
    OfferCycle::OnDestroy();
    if (Conditions) Conditions->Unsubscribe();
}

void SpecialOffers::Resume() {
    // Application::OnPause isn't tied to a profile, so there may be none yet.
    if (!Player::Current() || !Player::Current()->Loaded()) return;
    if (Conditions) {
        Conditions->Init("SpecialOffers");
        subscriptions.Add<&SpecialOffers::TryTakeOffer>(Conditions->OnUnlocked(), this);
    }
    RefreshEvents();
}

void SpecialOffers::RefreshEvents() {
    ScheduleTimer();
    if (offer) return OnOfferRefresh.Raise(*offer, timeout);
    // Raised even if no offer has just ended, so that listeners learn of the cooldown after a load
    // too.
    OnOfferEnd.Raise(timeout);
    TryTakeOffer();
}

void SpecialOffers::Suspend() {
    // The delayed start isn't in the queue that the base empties, so it is stopped separately.
    starting.Stop();
    OfferCycle::Suspend();
}

// The rotation --------------------------------------------------------------------------------------------------------

bool SpecialOffers::IsDue() const { return (!Conditions || Conditions->IsUnlocked()) && !offer && timeout.IsOver(); }

void SpecialOffers::TryTakeOffer() {
    // Several events can arrive during the delay. The routine already running serves them all.
    if (IsDue() && !starting.IsRunning()) starting = Start(TakeOfferLater());
}

Routine<> SpecialOffers::TakeOfferLater() {
    co_await Seconds(offerStartDelay);
    // An offer may have begun during the wait, or the conditions may have changed.
    if (!IsDue()) co_return;
    if (queueConditions ? ExQueueConditions::CheckQueueValid(*queueConditions) : Delay::CheckQueueValid()) {
        TakeOffer();
    } else {
        // The retry goes through TryTakeOffer, so the test and the full delay apply again.
        Delay::CallInQueueLate(Bind<&SpecialOffers::TryTakeOffer>(this), this);
    }
}

void SpecialOffers::TakeOffer() {
    if (offer) return;

    // The offers in the order of their turns, from the next one on.
    OfferList matching = Offers;
    // With the offers A, B, C, D and C next, this gives C, D, A, B. If D doesn't match, C begins
    // and A is next. Without a nextOffer, find returns the end and the order stays as it is.
    std::ranges::rotate(matching, std::ranges::find(matching, nextOffer.Get(), &Shared<OfferType>::Get));
    std::erase_if(matching, [](const Shared<OfferType>& candidate) { return !candidate->IsMatching(); });
    if (matching.empty()) return;

    // With a single match, 1 % 1 is 0 and the offer is its own successor.
    nextOffer = matching[1 % matching.size()].Get();
    Begin(*matching.front());
}

void SpecialOffers::HandleLevelUp(Player& player) {
    if (!player.IsCurrent()) return;
    const auto fresh = std::ranges::find_if(Offers, [&](const Shared<OfferType>& candidate) {
        // Only an offer whose Level equals the new level jumps the rotation.
        return candidate->Level == player.Level() && candidate->IsMatching();
    });
    if (fresh != Offers.end()) nextOffer = fresh->Get();
    TryTakeOffer();
}

// Saving --------------------------------------------------------------------------------------------------------------

void SpecialOffers::Write(JsonObject& saved) const {
    OfferCycle::Write(saved);
    if (nextOffer && nextOffer->MainGood()) saved.Set("n", nextOffer->MainGood()->GetID());
}

void SpecialOffers::Read(const Shared<JsonObject>& saved) {
    // Drops the timers and the pending start that belong to the state being replaced.
    Suspend();
    OfferCycle::Read(saved);
    nextOffer = FindOffer(JSONHelper::Get<std::string>(saved, "n"));
    // Raises no event and sets no timer, as RefreshEvents does both later. With a cooldown of 24
    // hours, an offer that ended 2 hours ago leaves 22.
    if (offer && timeout.IsOver()) BeginCooldown();  // The offer ended while the game was closed.
}

}  // namespace Tolvar::SDK
