/*
 * Shows the running special offer as a countdown button and as a window with price, discount and
 * items. The button follows the events of SpecialOffers, and each tick of the clock redraws its
 * time while it is enabled. Only a beginning offer queues the window; a refresh just brings the
 * button up to date. The window doesn't listen for the end of the offer but asks on each tick
 * whether one is still running.
 */
#include "offers/special/UISpecialOffer.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/LanguageReciever.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Image.h"
#include "engine/particles/Particles.h"
#include "engine/text/Format.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UITimeSlider.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "offers/special/SpecialOffers.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

// UISpecialOfferButton ------------------------------------------------------------------------------------------------

void UISpecialOfferButton::Describe(TypeBuilder<UISpecialOfferButton>& type) {
    using Self = UISpecialOfferButton;
    type.Base<Component>()
        .Field("Timer", &Self::Timer)
        .Field("LastSecondsLength", &Self::LastSecondsLength)
        .Field("LastSecondsEffect", &Self::LastSecondsEffect)
        .Field("LastSecondsEmit", &Self::LastSecondsEmit)
        .Field("ColorNormal", &Self::ColorNormal)
        .Field("ColorLastSeconds", &Self::ColorLastSeconds);
}

void UISpecialOfferButton::OnCreate() {
    SpecialOffers::OnOfferBegin.Add<&UISpecialOfferButton::OnOfferBegin>(this);
    SpecialOffers::OnOfferRefresh.Add<&UISpecialOfferButton::OnOfferRefresh>(this);
    SpecialOffers::OnOfferEnd.Add<&UISpecialOfferButton::OnOfferEnd>(this);
    // Catches up with an offer that began before this button existed, and otherwise hides the
    // button until one begins.
    SpecialOffers::IsActive() ? OnOfferBegin() : OnOfferEnd();
}

void UISpecialOfferButton::OnEnable() {
    whileEnabled.Add<&UISpecialOfferButton::OnTick>(Clocks::OnTick, this);
    // The remaining seconds may not have changed, so the countdown is invalidated to have the text
    // written in the new language. Calling ShowTime and not OnTick keeps a language change from
    // emitting particles.
    whileEnabled.Add(LanguageReciever::OnLanguageChanged, this, [this] {
        countdown.Invalidate();
        ShowTime();
    });
}

void UISpecialOfferButton::OnOfferBegin() {
    // The refresh is shared with OnOfferRefresh, which follows every load, pause and resume and
    // must not queue the window again.
    OnOfferRefresh();
    GUIManager::OpenWindowQueued<UISuperOfferInterface>();
}

void UISpecialOfferButton::OnOfferRefresh() {
    GetObject().SetActive(true);
    countdown.Invalidate();
    OnTick();
}

void UISpecialOfferButton::OnTick() {
    // Each tick within the last seconds emits `LastSecondsEmit` particles, 3 by default.
    if (ShowTime() && LastSecondsEffect) LastSecondsEffect->Emit(LastSecondsEmit);
}

// Returns whether an offer is in its last seconds.
bool UISpecialOfferButton::ShowTime() {
    if (!SpecialOffers::IsActive()) return false;
    const bool isLastSeconds = countdown.Show(*Timer, SpecialOffers::Timeout().SecondsLeft(), LastSecondsLength);
    Timer->SetColor(isLastSeconds ? ColorLastSeconds : ColorNormal);
    return isLastSeconds;
}

// UISuperOfferInterface -----------------------------------------------------------------------------------------------

void UISuperOfferInterface::Describe(TypeBuilder<UISuperOfferInterface>& type) {
    using Self = UISuperOfferInterface;
    type.Base<WindowBase>()
        .Field("oldPrice", &Self::oldPrice)
        .Field("newPrice", &Self::newPrice)
        .Field("discountText", &Self::discountText)
        .Field("discountPattern", &Self::discountPattern)
        .Field("countText", &Self::countText)
        .Field("icon", &Self::icon)
        .Field("slider", &Self::slider)
        .Field("items", &Self::items)
        .Field("useCountRestrictions", &Self::useCountRestrictions)
        .Field("maxItemCount", &Self::maxItemCount)
        .Field("modes", &Self::modes)
        .Operation("BuyOffer", &Self::BuyOffer);
}

// The window may wait in the queue until the offer is over. OnOpen uses the offer and its main
// good without a test, so both are checked here.
bool UISuperOfferInterface::TryOpen() { return SpecialOffers::IsActive() && SpecialOffers::Offer()->MainGood(); }

void UISuperOfferInterface::OnOpen() {
    GUIController::ShowDialog({});  // An open dialog would cover this window.
    const OfferType& offer = *SpecialOffers::Offer();
    const IGoodsBundle& bundle = *offer.MainGood();
    const int sale = offer.SaleAmount();
    if (oldPrice) {
        // A sale of 30 shows the old price and "-30%" with the default pattern. A sale of 0 hides
        // the old price, and a negative one hides the discount label too.
        oldPrice->GetObject().SetActive(sale > 0);
        if (sale > 0) oldPrice->SetText(offer.BaseGood()->GetPriceText());
    }
    newPrice->SetText(bundle.GetPriceText());
    discountText->GetObject().SetActive(sale >= 0);
    discountText->SetText(Format(discountPattern, {sale}));

    slider->SetInstant(SpecialOffers::Timeout().SecondsLeft(), offer.OfferTime);
    subscriptions.Add<&UISuperOfferInterface::OnTick>(Clocks::OnTick, this);
    // Mode 0 is the fallback for a bundle that has no mode of its own.
    if (modes && !modes->SetMode(bundle.GetID())) modes->SetMode(0);
    ShowItems();
}

void UISuperOfferInterface::ShowItems() {
    const OfferType& offer = *SpecialOffers::Offer();
    ItemList granted = GetBundleItems(offer.MainGood());
    // The main item gets the large icon and the count, and leaves the list so that it isn't shown
    // twice. Of 6 items, 5 remain, and a `maxItemCount` of 4 shows the first 4 of these.
    if (!granted.empty() && offer.SetFirstItemAsMain) {
        countText->SetText(granted.front()->Label());
        icon->SetSprite(granted.front()->Icon());
        granted.erase(granted.begin());
    }
    items->Clear();
    for (int i = 0; i < std::min(static_cast<int>(granted.size()), maxItemCount); ++i) {
        items->GetItem<ItemPrefab>(i)->Init(granted[static_cast<size_t>(i)]);
    }
}

void UISuperOfferInterface::OnTick() {
    // Must come before the slider is set, because the next line uses the offer without a test.
    if (!SpecialOffers::IsActive()) return Close();
    slider->Set(SpecialOffers::Timeout().SecondsLeft(), SpecialOffers::Offer()->OfferTime);
}

void UISuperOfferInterface::BuyOffer() {
    Close();
    OfferType::Buy(SpecialOffers::Offer());
}

}  // namespace Tolvar::SDK
