/*
 * Runs the bank window: picks the page for a wanted item, fills its list step by step and starts
 * purchases. Requests from payments, from GUIController and from the page tabs all end in
 * showPage, which opens the window if needed and restarts the loading routine. That routine lists
 * the goods of the page's category that have a picture linked on the page. Closing the window
 * stops the routine, as it would otherwise go on filling the list.
 */
#include "offers/bank/UIBank.h"

#include <algorithm>
#include <ranges>

#include "engine/assets/Template.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "gui/lists/GUIItemAnimDelay.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/TabItem.h"
#include "gui/windows/GUIManager.h"
#include "items/goods/GoodsData.h"
#include "items/goods/Store.h"
#include "items/payment/Payment.h"
#include "offers/bank/BankWidgets.h"
#include "offers/special/SpecialOffers.h"
#include "offers/special/UISpecialOffer.h"

namespace Tolvar::SDK {

// The designer's records ----------------------------------------------------------------------------------------------

void BankLink::Describe(TypeBuilder<BankLink>& type) {
    type.Field("tag", &BankLink::tag).Field("Prefab", &BankLink::Prefab);
}

std::string BankLink::Tag() const {
    // The link stores a record id, while pages and badges are matched by bundle name, so the name
    // is looked up on each call.
    const Ref<GoodsData>& goods = GoodsDatabase::Instance()->Get(tag);
    return goods ? goods->Name() : std::string();
}

void BankPage::Describe(TypeBuilder<BankPage>& type) {
    type.Field("pageName", &BankPage::pageName)
        .Field("titleLocaleKey", &BankPage::titleLocaleKey)
        .Field("button", &BankPage::button)
        .Field("itemId", &BankPage::itemId)
        .Field("icon", &BankPage::icon)
        .Field("prefabs", &BankPage::prefabs)
        .Field("extraElements", &BankPage::extraElements);
}

int BankPage::PageNameOf(std::string_view category) {
    const std::vector<StringHashed>& categories = GoodsDatabase::Instance()->Categories();
    const auto found = std::ranges::find(categories, category, &StringHashed::Value);
    // The result is a position in the category list, so reordering the categories changes what a
    // stored pageName means. An unknown name gives 0, the same as the first category.
    return found != categories.end() ? static_cast<int>(found - categories.begin()) : 0;
}

Ref<Template> BankPage::GetPrefab(std::string_view bundleId) const {
    // The search runs backwards, so if two links name the same bundle, the later one wins.
    for (const BankLink& link : std::views::reverse(prefabs)) {
        if (link.Tag() == bundleId) return link.Prefab;
    }
    return nullptr;
}

void UIBank::BundleBadge::Describe(TypeBuilder<BundleBadge>& type) {
    type.Field("badge", &BundleBadge::badge).Field("key", &BundleBadge::key);
}

std::string UIBank::BundleBadge::Name() const { return badge ? badge->Root().Name() : "Empty"; }

// The window ----------------------------------------------------------------------------------------------------------

void UIBank::Describe(TypeBuilder<UIBank>& type) {
    type.Name("UIBank")
        .Base<WindowBase>()
        .Field("closeButton", &UIBank::closeButton)
        .Field("items", &UIBank::items)
        .Field("titleText", &UIBank::titleText)
        .Field("scrollRect", &UIBank::scrollRect)
        .Field("pages", &UIBank::pages)
        .Field("badges", &UIBank::badges)
        .Operation("showPage", &UIBank::SwitchPage);
}

void UIBank::OnCreate() {
    // The panel is found by its interface and may be absent, so each later use checks for it.
    offersPanel = GetObject().FindBelow<IOffersPanel>(Search::All);
    Payment::OnBankWindowRequested.Add<&UIBank::OnItemRequested>(this);
    GUIController::CallBank.Add<&UIBank::showPage>(this);
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
}

// Other windows stay open below the bank. An open dialog would cover it, so it is closed.
void UIBank::OnOpen() { GUIController::ShowDialog({}); }

void UIBank::OnClose() {
    loading.Stop();
    // Tabs reuse the stored sticker state, so it is reset here and doesn't carry over to the next
    // visit.
    adsSticker = AdsSticker::Hidden;
    if (offersPanel) offersPanel->CloseOffers();
}

void UIBank::OnItemRequested(int itemId) {
    const Ref<OfferType>& offer = SpecialOffers::Offer();
    // If the running offer contains the wanted item, its window opens instead of the bank.
    // Otherwise the item's page is shown, without the ads sticker.
    if (offer && std::ranges::count(GetBundleItems(offer->MainGood()), itemId, &Item::ID) > 0) {
        GUIManager::OpenWindow<UISuperOfferInterface>();
    } else {
        showPage(itemId, AdsSticker::Hidden);
    }
}

void UIBank::showPage(int itemId, AdsSticker sticker) {
    const auto shown = std::ranges::find(pages, itemId, &BankPage::itemId);
    // The page is looked up before opening, so an item without a page doesn't bring up an empty
    // window. If the window refuses to open, nothing more is changed.
    if (shown == pages.end() || (!IsOpened() && !Open())) return;
    // This is set before loading starts, because LoadItems reads it for each entry. SwitchPage
    // passes the current value back in, so changing tabs keeps the sticker.
    adsSticker = sticker;

    for (const BankPage& page : pages) {
        const bool isSelected = page.itemId == itemId;
        if (page.button) page.button->Init(page.icon, {}, isSelected, page.itemId, Bind<&UIBank::SwitchPage>(this));
        for (const Ref<SceneObject>& element : page.extraElements) element->SetActive(isSelected);
    }
    titleText->SetText(Language::Get(shown->titleLocaleKey));
    // A new page replaces the load in progress, since two routines filling the same list would mix
    // their entries.
    Restart(loading, LoadItems(*shown));
    if (scrollRect) {
        SceneObject& content = scrollRect->Content()->GetObject();
        // Only the horizontal position is taken from the item list; the vertical one stays as it
        // is.
        content.SetLocalPosition({items->GetObject().LocalPosition().x, content.LocalPosition().y, 0});
    }
}

// The page is taken by value, so the routine keeps its own copy across its waits and doesn't
// depend on the caller's reference.
Routine<> UIBank::LoadItems(BankPage page) {
    const GoodsDatabase& database = *GoodsDatabase::Instance();
    // at() throws if pageName is outside the category list.
    const int32_t category = database.Categories().at(static_cast<size_t>(page.pageName)).Hash();
    std::vector<Ref<GoodsData>> listed = database.GetByCategory(category);
    // A bundle without a linked picture is dropped here, before counting, so it leaves no gap in
    // the list.
    std::erase_if(listed, [&](const Ref<GoodsData>& goods) { return !page.GetPrefab(goods->Name()); });
    const int count = static_cast<int>(listed.size());

    // All entries take their places first, and are then filled one after another.
    items->Clear();
    for (int i = 0; i < count; ++i) items->GetItem(i);
    co_await Frame();
    if (offersPanel) offersPanel->CreateOffers();
    for (int i = 0; i < count; ++i) {
        GoodsData& goods = *listed[static_cast<size_t>(i)];
        items->GetItem<BankItem>(i)->Init(goods, {.typeIcon = page.icon,
                                                  .visual = page.GetPrefab(goods.Name()),
                                                  .badge = GetBadge(goods.Name()),
                                                  .hasAdsSticker = adsSticker == AdsSticker::Shown});
        // Each wait is the difference between two neighbouring delays, so the waits add up to the
        // delay curve instead of summing whole delays. With delays of 0, 0.1 and 0.25 seconds, the
        // waits after the three entries are 0, 0.1 and 0.15.
        co_await Seconds(i > 0 ? GUIItemAnimDelay::GetDelayForIndex(i) - GUIItemAnimDelay::GetDelayForIndex(i - 1) : 0);
    }
}

Ref<Template> UIBank::GetBadge(const std::string& bundleId) const {
    // As with pictures, a later entry overrides an earlier one that names the same bundle. A
    // bundle in no entry gets no badge.
    for (const BundleBadge& entry : std::views::reverse(badges)) {
        if (std::ranges::count(entry.key, bundleId) > 0) return entry.badge;
    }
    return nullptr;
}

void UIBank::Buy(const Ref<GoodsData>& goods) {
    if (!goods) return Log::Error("Goods do not exists");
    // The bank closes first, so it isn't open when the store's purchase begins.
    GUIManager::CloseWindow<UIBank>();
    Store::Buy(*goods);
}

}  // namespace Tolvar::SDK
