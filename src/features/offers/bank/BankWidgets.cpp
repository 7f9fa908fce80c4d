/*
 * Fills the bank's entries and its special offer banner from goods records, and passes taps on to
 * a purchase. UIBank initialises each BankItem with a bundle and a look, and the item hands its
 * bundle back to UIBank::Buy. OffersPanel fetches the running offer from SpecialOffers and shows
 * it through the IOfferItem interface, while OfferItem buys straight from the store. Both widgets
 * listen to their buttons only while enabled, and may be filled repeatedly with different goods.
 */
#include "offers/bank/BankWidgets.h"

#include <cmath>

#include "core/localisation/Language.h"
#include "engine/assets/Template.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/goods/GoodsController.h"
#include "items/goods/GoodsData.h"
#include "items/goods/Store.h"
#include "offers/bank/UIBank.h"
#include "offers/special/SpecialOffers.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

// Builds a copy of the template under the parent, at its origin and in natural size, whatever
// transform the template had. Without a template it returns none, which callers use to clear their
// reference.
Ref<SceneObject> SpawnCentred(const Ref<Template>& original, const Ref<SceneObject>& parent) {
    if (!original) return nullptr;
    SceneObject& copy = original->Build(parent.Get());
    copy.SetLocalPosition({});
    copy.SetLocalScale({1, 1, 1});
    copy.SetActive(true);
    return &copy;
}

}  // namespace

// BankItem ------------------------------------------------------------------------------------------------------------

void BankItem::Describe(TypeBuilder<BankItem>& type) {
    type.Name("BankItem")
        .Base<GUIItem>()
        .Field("typeImage", &BankItem::typeImage)
        .Field("countText", &BankItem::countText)
        .Field("priceText", &BankItem::priceText)
        .Field("bg", &BankItem::bg)
        .Field("bagePlace", &BankItem::bagePlace)
        .Field("adsSticker", &BankItem::adsSticker)
        .Field("modeSwitcher", &BankItem::modeSwitcher)
        .Field("addItemsList", &BankItem::addItemsList);
}

void BankItem::OnEnable() {
    if (const Ref<Button> button = Find<Button>()) whileEnabled.Add<&BankItem::OnClick>(button->OnClick, this);
}

void BankItem::Init(GoodsData& goods, const Look& look) {
    GUIItem::Init();
    // The item may be showing an earlier bundle, whose picture has to go before the new one is
    // built in the same place.
    if (itemObject) itemObject->DestroyNow();
    itemObject = SpawnCentred(look.visual, bg);
    good = &goods;
    if (typeImage) typeImage->SetSprite(look.typeIcon);
    priceText->SetText(goods.PriceText());

    const ItemList items = goods.GetItems();
    // The code below takes the first item, so an empty bundle is logged and the rest of the entry
    // is left as it was.
    if (items.empty()) return Log::Error("[BankItem: {}] Error: пустой бандл на продажу", goods.ID());
    countText->SetText(items.front()->Label());
    if (addItemsList) {
        addItemsList->Clear();
        // The first item is already in the count label, so the list starts at the second. Of items
        // with counts 100, 0 and 5, the label shows the first, the second is skipped and the third
        // gets a row.
        for (const Shared<Item>& extra : std::span(items).subspan(1)) {
            if (extra->Count() > 0) addItemsList->GetItem<ItemPrefab>()->Init(extra);
        }
    }

    if (adsSticker) adsSticker->SetActive(look.hasAdsSticker);
    ShowBadge(look.badge);
    // A mode named after the bundle is used only if its index is 1 or more; any lower result
    // selects "default".
    if (modeSwitcher) modeSwitcher->SetMode(modeSwitcher->ModeIndex(goods.Name()) >= 1 ? goods.Name() : "default");
}

void BankItem::ShowBadge(const Ref<Template>& badge) {
    // The exchange stores the new template and yields the old one. If they are equal, the badge on
    // show is kept. Changing to none destroys it and leaves currentBadge empty.
    if (std::exchange(currentBadgeTemplate, badge) == badge) return;
    if (currentBadge) currentBadge->DestroyNow();
    currentBadge = SpawnCentred(badge, bagePlace);
}

void BankItem::OnClick() { UIBank::Buy(good); }

// OfferItem -----------------------------------------------------------------------------------------------------------

void OfferItem::Describe(TypeBuilder<OfferItem>& type) {
    type.Name("OfferItem")
        .Base<Component>()
        .Field("itemImage", &OfferItem::itemImage)
        .Field("newPriceText", &OfferItem::newPriceText)
        .Field("oldPriceText", &OfferItem::oldPriceText)
        .Field("offerNameText", &OfferItem::offerNameText)
        .Field("offerSaleCountText", &OfferItem::offerSaleCountText)
        .Field("countText", &OfferItem::countText)
        .Field("typeImage", &OfferItem::typeImage)
        .Field("InstantiateIcon", &OfferItem::InstantiateIcon)
        .Field("rewards", &OfferItem::rewards)
        .Field("modeSwitcher", &OfferItem::modeSwitcher)
        .Field("buyButton", &OfferItem::buyButton);
}

void OfferItem::OnEnable() { whileEnabled.Add<&OfferItem::Buy>(buyButton->OnClick, this); }

void OfferItem::SetOfferInfo(const Ref<IGoodsBundle>& offer, const Ref<IGoodsBundle>& baseOffer) {
    good = offer;
    newPriceText->SetText(offer->GetPriceText());
    // A missing base offer counts as price 0, which the next step treats as no discount, so it
    // doesn't divide by zero.
    const float basePrice = baseOffer ? baseOffer->GetPrice() : 0;
    // The percentage is rounded down, so the discount isn't overstated: a base price of 3 and an
    // offer at 2 give 33.3, shown as "-33%". At 1000 against 995 the result is 0.5, which becomes
    // 0 and selects the full price mode.
    const int sale =
        basePrice > 0 ? static_cast<int>(std::floor((basePrice - offer->GetPrice()) * 100 / basePrice)) : 0;
    if (sale >= 1) {
        offerSaleCountText->SetText(fmt::format("-{}%", sale));
        oldPriceText->SetText(baseOffer->GetPriceText());
    }
    if (modeSwitcher) modeSwitcher->SetMode(sale == 0 ? Mode::FullPrice : Mode::Discounted);
    while (itemImage && !itemImage->Children().empty()) itemImage->Children().back()->SetParent(nullptr);
    // An offer can have its own title under its id as the locale key; the others share the default
    // title.
    offerNameText->SetText(Language::Get(Language::Has(offer->GetID()) ? offer->GetID() : defaultOfferName));

    // The first item supplies the large count and is then removed, so the reward rows don't repeat
    // it. An empty bundle hides the type image and blanks the count.
    ItemList items = GetBundleItems(offer);
    typeImage->GetObject().SetActive(!items.empty());
    countText->SetText(items.empty() ? "" : NumberText(items.front()->Count()).ToString());
    if (!items.empty()) items.erase(items.begin());
    AddRewardsInPanel(items);
}

void OfferItem::AddRewardsInPanel(const ItemList& items) {
    // Rows of the previous offer are cleared first, since the banner is reused for each new one.
    rewards->Clear();
    for (const Shared<Item>& item : items) rewards->GetItem<ItemPrefab>()->Init(item);
}

void OfferItem::Buy() {
    if (good) Store::Buy(*good);
}

// OffersPanel ---------------------------------------------------------------------------------------------------------

void OffersPanel::Describe(TypeBuilder<OffersPanel>& type) {
    type.Name("OffersPanel").Base<Component>().Field("offerObject", &OffersPanel::offerObject);
}

void OffersPanel::OnCreate() {
    if (offerObject) offerItem = offerObject->Find<IOfferItem>();
    // The update waits until SpecialOffers has heard of the purchase too.
    GoodsController::OnPurchase.Add(this, [this] { Delay::Call(Action<>(Bind<&OffersPanel::CreateOffers>(this))); });
}

void OffersPanel::CreateOffers() {
    const Ref<OfferType>& offer = SpecialOffers::Offer();
    // With no offer running, or one without a main bundle, the banner is hidden. This is also how
    // it disappears after a purchase ends the offer.
    const Ref<IGoodsBundle> bundle = offer ? offer->MainGood() : nullptr;
    ChangeObjectActivity(*offerObject, static_cast<bool>(bundle));
    // The banner's object is active by now. The base bundle may be none, in which case no discount
    // is shown.
    if (bundle && offerItem) offerItem->SetOfferInfo(bundle, offer->BaseGood());
}

}  // namespace Tolvar::SDK
