/*
 * Drives one timed offer after another: Begin activates an offer and sets its end, the timer leads
 * to StopOffer, and after the cooldown OnCooldownOver moves on to the next. The single timeout
 * serves both phases, and whether offer is set tells which one is running. Write and Read carry
 * both through the profile's save, but Read schedules nothing, so a subclass must call
 * ScheduleTimer after loading.
 */
#include "offers/special/OfferCycle.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "items/goods/GoodsController.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

void OfferCycle::Describe(TypeBuilder<OfferCycle>& type) {
    type.Base<Component>()
        .Field("OfferCooldown", &OfferCycle::OfferCooldown)
        .Field("Offers", &OfferCycle::Offers)
        .Operation("TakeOffer", &OfferCycle::TakeOffer);
}

void OfferCycle::OnCreate() {
    subscriptions.Add(Player::OnUnload, this, [this](Player& player) {
        if (player.IsCurrent()) Suspend();
    });
    subscriptions.Add(GoodsController::OnPurchase, this, [this](IGoodsBundle& bundle) {
        // MainGood returns the bundle fixed at activation, so the purchase is matched even if the
        // player's spending has changed since.
        if (offer && offer->MainGood().Get() == &bundle) StopOffer();
    });
    const auto save = [this](Player& player) -> Value {
        if (!player.IsCurrent()) return {};
        const auto saved = MakeShared<JsonObject>();
        Write(*saved);
        return saved;
    };
    const auto load = [this](Player& player, const Value& section) {
        if (player.IsCurrent()) Read(JSONHelper::GetRecord(section));
    };
    PlayerData::SerializationSubscribe(saveKey, {this, save}, {this, load});
}

void OfferCycle::OnDestroy() {
    subscriptions.Clear();
    Suspend();
    PlayerData::SerializationUnsubscribe(saveKey);
}

void OfferCycle::Suspend() { Delay::RemoveQueue(this); }

// The cycle -----------------------------------------------------------------------------------------------------------

void OfferCycle::Begin(OfferType& next) {
    SetOffer(&next);
    timeout = Deadline::In(next.OfferTime);
    ScheduleTimer();
    // Comes last because overrides may read the new offer and its timeout.
    OnOfferStarted();
}

void OfferCycle::StopOffer() {
    if (!offer) return;
    BeginCooldown();
    ScheduleTimer();
    OnOfferStopped();
}

void OfferCycle::BeginCooldown() {
    // Adds to the planned end. If a 3600-second offer is bought after 600 seconds and the cooldown
    // is 900, the next one is due 3000 + 900 = 3900 seconds after the purchase.
    timeout += OfferCooldown;
    SetOffer(nullptr);
}

void OfferCycle::ScheduleTimer() {
    const auto goOn = [this] {
        // A call queued for the planned end stays queued when a purchase moves timeout on. Testing
        // the deadline again makes that stale call do nothing.
        if (timeout.IsOver()) offer ? StopOffer() : OnCooldownOver();
    };
    Delay::CallInQueueAt(timeout, Action<>(this, goOn), this);
}

void OfferCycle::SetOffer(const Ref<OfferType>& next, std::string_view bundle) {
    if (offer) offer->Deactivate();
    offer = next;
    if (offer) offer->Activate(bundle);
}

Ref<OfferType> OfferCycle::FindOffer(std::string_view bundle) const {
    const auto found =
        std::find_if(Offers.rbegin(), Offers.rend(), [&](const auto& candidate) { return candidate->HasTag(bundle); });
    return found != Offers.rend() ? found->Get() : nullptr;
}

// Saving --------------------------------------------------------------------------------------------------------------

void OfferCycle::Write(JsonObject& saved) const {
    if (offer && offer->MainGood()) saved.Set("o", offer->MainGood()->GetID());
    if (timeout.IsSet()) saved.Set("t", timeout.End());
}

void OfferCycle::Read(const Shared<JsonObject>& saved) {
    timeout = Deadline(JSONHelper::Get<int64_t>(saved, "t", 0));
    const auto running = JSONHelper::Get<std::string>(saved, "o");
    // The saved id restores the same bundle, even if another would fit the player's spending now.
    // An empty id finds no offer.
    SetOffer(FindOffer(running), running);
}

}  // namespace Tolvar::SDK
