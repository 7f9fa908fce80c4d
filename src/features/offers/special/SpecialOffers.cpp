#include "offers/special/SpecialOffers.h"

#include <algorithm>

#include "engine/frame/Application.h"
#include "items/goods/GoodsController.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* SpecialOffersKey = "offers";

}  // namespace

constinit StaticEvent<OfferType&, const Deadline&> SpecialOffers::OnOfferBegin, SpecialOffers::OnOfferRefresh;
constinit StaticEvent<const Deadline&> SpecialOffers::OnOfferEnd;

void SpecialOffers::Describe(TypeBuilder<SpecialOffers>& type) {
    type.Base<Component>()
        .Field("Conditions", &SpecialOffers::Conditions)
        .Field("OfferCooldown", &SpecialOffers::OfferCooldown)
        .Field("offerStartDelay", &SpecialOffers::offerStartDelay)
        .Field("Offers", &SpecialOffers::Offers)
        .Field("queueConditions", &SpecialOffers::queueConditions)
        .Operation("TakeOffer", &SpecialOffers::TakeOffer);
}

void SpecialOffers::Reset() {
    offer = nextOffer = nullptr;
    timeout = {};
}

void SpecialOffers::OnCreate() {
    subscriptions.Add(Player::OnLoadFinished, this, [this](Player& player) {
        if (player.IsCurrent()) Resume();
    });
    subscriptions.Add(Player::OnUnload, this, [this](Player& player) {
        if (player.IsCurrent()) CancelCalls();
    });
    subscriptions.Add<&SpecialOffers::Resume>(Application::OnPause, this);
    subscriptions.Add<&SpecialOffers::HandleLevelUp>(Player::OnLevelUp, this);
    subscriptions.Add<&SpecialOffers::HandlePurchase>(GoodsController::OnPurchase, this);
    PlayerData::SerializationSubscribe(SpecialOffersKey, Bind<&SpecialOffers::Save>(this),
                                       Bind<&SpecialOffers::Load>(this));
}

void SpecialOffers::OnDestroy() {
    CancelCalls();
    subscriptions.Clear();
    if (Conditions) Conditions->Unsubscribe();
    PlayerData::SerializationUnsubscribe(SpecialOffersKey);
}

void SpecialOffers::Resume() {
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
    OnOfferEnd.Raise(timeout);
    TryTakeOffer();
}

// The rotation --------------------------------------------------------------------------------------------------------

bool SpecialOffers::IsDue() const { return (!Conditions || Conditions->IsUnlocked()) && !offer && timeout.IsOver(); }

void SpecialOffers::TryTakeOffer() {
    if (IsDue() && !starting.IsRunning()) starting = Start(TakeOfferLater());
}

Routine<> SpecialOffers::TakeOfferLater() {
    co_await Seconds(offerStartDelay);
    if (!IsDue()) co_return;
    if (queueConditions ? ExQueueConditions::CheckQueueValid(*queueConditions) : Delay::CheckQueueValid()) {
        TakeOffer();
    } else {
        Delay::CallInQueueLate(Bind<&SpecialOffers::TryTakeOffer>(this), this);
    }
}

void SpecialOffers::TakeOffer() {
    if (offer) return;

    // The offers in the order of their turns, from the next one on.
    OfferList matching = Offers;
    std::ranges::rotate(matching, std::ranges::find(matching, nextOffer.Get(), &Shared<OfferType>::Get));
    std::erase_if(matching, [](const Shared<OfferType>& candidate) { return !candidate->IsMatching(); });
    if (matching.empty()) return;

    OfferType::Replace(offer, matching.front().Get());
    nextOffer = matching[1 % matching.size()].Get();
    timeout = Deadline::In(offer->OfferTime);
    ScheduleTimer();
    OnOfferBegin.Raise(*offer, timeout);
}

void SpecialOffers::StopOffer() {
    if (!offer) return;
    timeout += OfferCooldown;
    OfferType::Replace(offer, nullptr);
    ScheduleTimer();
    OnOfferEnd.Raise(timeout);
}

void SpecialOffers::ScheduleTimer() { Delay::CallInQueueAt(timeout, Bind<&SpecialOffers::TimerReached>(this), this); }

void SpecialOffers::TimerReached() {
    if (timeout.IsRunning()) return;
    offer ? StopOffer() : TryTakeOffer();
}

void SpecialOffers::CancelCalls() {
    starting.Stop();
    Delay::RemoveQueue(this);
}

void SpecialOffers::HandleLevelUp(Player& player) {
    if (!player.IsCurrent()) return;
    const auto fresh = std::ranges::find_if(Offers, [&](const Shared<OfferType>& candidate) {
        return candidate->Level == player.Level() && candidate->IsMatching();
    });
    if (fresh != Offers.end()) nextOffer = fresh->Get();
    TryTakeOffer();
}

void SpecialOffers::HandlePurchase(IGoodsBundle& bundle) {
    if (offer && offer->MainGood().Get() == &bundle) StopOffer();
}

// Saving --------------------------------------------------------------------------------------------------------------

Value SpecialOffers::Save(Player& player) const {
    if (!player.IsCurrent()) return {};
    const auto saved = MakeShared<JsonObject>();
    if (offer && offer->MainGood()) saved->Set("o", offer->MainGood()->GetID());
    if (nextOffer && nextOffer->MainGood()) saved->Set("n", nextOffer->MainGood()->GetID());
    if (timeout.IsSet()) saved->Set("t", timeout.End());
    return saved;
}

void SpecialOffers::Load(Player& player, const Value& section) {
    if (!player.IsCurrent()) return;
    CancelCalls();
    const Shared<JsonObject> saved(section.Map());
    const auto running = JSONHelper::Get<std::string>(saved, "o");
    timeout = Deadline(JSONHelper::Get<int64_t>(saved, "t", 0));
    OfferType::Replace(offer, FindOfferByTag(Offers, running), running);
    nextOffer = FindOfferByTag(Offers, JSONHelper::Get<std::string>(saved, "n"));
    if (offer && timeout.IsOver()) {
        timeout += OfferCooldown;
        OfferType::Replace(offer, nullptr);
    }
}

}  // namespace Tolvar::SDK
