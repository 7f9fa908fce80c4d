/*
 * Ties the events of EnergyOffers to a countdown button and a purchase window. A beginning offer
 * queues the window, shows the button and subscribes it to the clock; each tick then redraws the
 * time, or hides the button and drops the clock once the offer is over. The window reads the
 * running offer afresh when it opens, and closes on a purchase or on the end of the offer.
 */
#include "offers/special/UIEnergyOffer.h"

#include "core/runtime/Clocks.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/scene/Scene.h"
#include "gui/windows/GUIManager.h"
#include "offers/special/EnergyOffers.h"

namespace Tolvar::SDK {

// UIEnergyOfferButton -------------------------------------------------------------------------------------------------

void UIEnergyOfferButton::Describe(TypeBuilder<UIEnergyOfferButton>& type) {
    type.Name("UIEnergyOfferButton")
        .Base<Component>()
        .Field("timerText", &UIEnergyOfferButton::timerText)
        .Field("animator", &UIEnergyOfferButton::animator)
        .Field("LastSecondsLength", &UIEnergyOfferButton::LastSecondsLength);
}

void UIEnergyOfferButton::OnCreate() {
    constexpr double SecondsAfterArrival = 2;
    EnergyOffers::OnOfferBegin.Add<&UIEnergyOfferButton::OnOfferBegin>(this);
    EnergyOffers::OnOfferEnd.Add<&UIEnergyOfferButton::OnEfferEnd>(this);
    Scenes::OnLoaded.Add(this, [this] {
        // An offer that is already running takes the same path as a new one, two seconds after the
        // scene has loaded, so its window is queued again on each arrival.
        if (EnergyOffers::Offer()) Delay::CallIn(Bind<&UIEnergyOfferButton::OnOfferBegin>(this), SecondsAfterArrival);
    });
    Scenes::OnUnloaded.Add(this, [this] {
        if (!EnergyOffers::Scene()) OnEfferEnd();
    });
    // The subscriptions above are made on creation and not while shown, so the hidden button can
    // still be woken by OnOfferBegin.
    GetObject().SetActive(false);
}

void UIEnergyOfferButton::OnOfferBegin() {
    if (!EnergyOffers::Scene()) return;
    GUIManager::OpenWindowQueued<UIEnergyOFfer>();
    GetObject().SetActive(true);
    whileShown.Add<&UIEnergyOfferButton::OnTick>(Clocks::OnTick, this);
    countdown.Invalidate();
    OnTick();
}

void UIEnergyOfferButton::OnEfferEnd() {
    whileShown.Clear();
    GetObject().SetActive(false);
}

void UIEnergyOfferButton::OnTick() {
    const int seconds = EnergyOffers::Timeout().SecondsLeft();
    // The button also goes when the time runs out, without waiting for OnOfferEnd.
    if (!EnergyOffers::Offer() || seconds <= 0) return OnEfferEnd();
    const bool isLastSeconds = countdown.Show(*timerText, seconds, LastSecondsLength);
    // In the last seconds this replaces the text that the countdown has just written.
    if (isLastSeconds) timerText->SetText(Clocks::SecToTimeWithoutLetters(static_cast<float>(seconds)));
    if (animator) animator->SetBool("lastSec", isLastSeconds);
}

// UIEnergyOFfer -------------------------------------------------------------------------------------------------------

void UIEnergyOFfer::Describe(TypeBuilder<UIEnergyOFfer>& type) {
    type.Name("UIEnergyOFfer")
        .Base<WindowBase>()
        .Field("countText", &UIEnergyOFfer::countText)
        .Field("priceText", &UIEnergyOFfer::priceText)
        .Field("buyButton", &UIEnergyOFfer::buyButton);
}

// The offer may have ended while the window waited in the queue.
bool UIEnergyOFfer::TryOpen() { return EnergyOffers::Offer() && EnergyOffers::Offer()->MainGood(); }

// Relies on TryOpen having found both an offer and its main good, so neither is tested again here.
void UIEnergyOFfer::OnOpen() {
    const Ref<IGoodsBundle> bundle = EnergyOffers::Offer()->MainGood();
    const ItemList granted = GetBundleItems(bundle);
    // Only the first item of the bundle is named, and an empty bundle leaves the label blank.
    countText->SetText(granted.empty() ? "" : granted.front()->Label());
    priceText->SetText(bundle->GetPriceText());
    subscriptions.Add<&UIEnergyOFfer::Buy>(buyButton->OnClick, this);
    subscriptions.Add(EnergyOffers::OnOfferEnd, this, [this] { Close(); });
}

void UIEnergyOFfer::Buy() {
    Close();
    OfferType::Buy(EnergyOffers::Offer());
}

}  // namespace Tolvar::SDK
