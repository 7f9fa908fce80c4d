/*
 * Implements bundles as database records and offers them to GoodsController through a listener on
 * OnGetList. The store writes prices into a record and reads back its shop tag and product kind. A
 * purchase fires the record's triggers and, unless the bundle is Single, sets an end time that the
 * triggers in syncList are told about. GoodsDatabase finds records by name, shop tag or type.
 */
#include "items/goods/GoodsData.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

#include "core/config/CurrentBundle.h"
#include "engine/text/Utf8.h"
#include "items/goods/BundleDataBilling.h"
#include "items/goods/GoodsController.h"
#include "items/goods/Store.h"

namespace Tolvar::SDK {

void GoodsData::Describe(TypeBuilder<GoodsData>& type) {
    type.Name("Tolvar.SDK.Goods.GoodsData")
        .Base<DatabaseEntry>()
        .Field("price", &GoodsData::price)
        .Field("priceLocal", &GoodsData::priceLocal)
        .Field("bundleType", &GoodsData::bundleType)
        .Field("timer", &GoodsData::timer)
        .Field("disableOnPlatforms", &GoodsData::disableOnPlatforms)
        .Field("title", &GoodsData::title)
        .Field("description", &GoodsData::description)
        .Field("triggersList", &GoodsData::triggersList)
        .Field("syncList", &GoodsData::syncList);
}

// The store's view ----------------------------------------------------------------------------------------------------

std::string GoodsData::GetShopTag() const {
    const Ref<BundleDataBilling> billing = BundleDataBilling::Current();
    // The id "gems" with the suffix "com.game" gives "gems.com.game". The suffix may contain dots,
    // since lookups cut at the first one.
    return GetID() + '.' + (billing ? billing->PaymentSuffix() : CurrentBundle::identifier());
}

std::string GoodsData::GetPriceText() const {
    // Treats a blank store text as missing and falls back to the bare number, while PriceText
    // tests only for an empty text and adds the currency.
    return Utf8::Trim(priceText).empty() ? fmt::format("{}", GetPrice()) : priceText;
}

std::string GoodsData::PriceText() const {
    return priceText.empty() ? fmt::format("{} {}", GetPrice(), currency) : priceText;
}

bool GoodsData::IsAvailable() const { return std::ranges::count(disableOnPlatforms, CurrentBundle::platform()) == 0; }

ProductKind GoodsData::ProductType() const {
    const ProductKind wanted = bundleType == BundleType::WebSyncTimer       ? ProductKind::Subscription
                               : bundleType == BundleType::WebSyncPermanent ? ProductKind::NonConsumable
                                                                            : ProductKind::Consumable;
    // A store without the wanted kind sells the bundle as a consumable, so ProductType can differ
    // from what bundleType suggests.
    return Store::Supports(wanted) ? wanted : ProductKind::Consumable;
}

int GoodsData::GetSubscribeTime() const {
    // WebSyncPermanent ignores the timer field and yields INT_MAX. For the other types a timer
    // below 1 means 0, while a WebSyncTimer with 3600 yields 3600.
    return bundleType == BundleType::WebSyncPermanent || timer >= 1 ? Timer() : 0;
}

// Contents ------------------------------------------------------------------------------------------------------------

int GoodsData::Timer() const {
    switch (bundleType) {
        case BundleType::Timer:
        case BundleType::WebSyncTimer:
            return timer;
        case BundleType::Permanent:
        case BundleType::WebSyncPermanent:
            return INT_MAX;
        default:
            // Single and Slave have no length of their own, so this is what remains until the
            // present end time.
            return endTime.SecondsLeft();
    }
}

ItemList GoodsData::GetItems() const {
    ItemList items;
    for (const TriggerCallRecord& call : triggersList) {
        // Items are appended without merging, so two triggers that give the same item produce two
        // entries.
        std::ranges::copy(call.trigger->GetItems(call.power), std::back_inserter(items));
    }
    return items;
}

std::vector<Ref<EffectData>> GoodsData::GetEffects() const {
    std::vector<Ref<EffectData>> effects;
    // Effects of syncList come first, and an effect found in both lists keeps its earlier place.
    for (const auto* calls : {&syncList, &triggersList}) {
        for (const TriggerCallRecord& call : *calls) {
            for (const Ref<EffectData>& effect : call.trigger->GetEffects()) {
                if (std::ranges::count(effects, effect) == 0) effects.push_back(effect);
            }
        }
    }
    return effects;
}

void GoodsData::BuyGoods(int count) {
    // The triggers in syncList fire before SyncTimer tells them the end time. `count` multiplies
    // the grant but not the duration: three purchases at once with a timer of 3600 still end 3600
    // seconds from now.
    for (const TriggerCallRecord& call : triggersList) call.Fire(count);
    for (const TriggerCallRecord& call : syncList) call.Fire(count);
    if (bundleType == BundleType::Single) return;
    // A new purchase restarts the time and doesn't add to what is left. For a Slave with 600
    // seconds left, Timer returns 600, so the end time stays where it was.
    SyncTimer(Deadline::In(Timer()));
    isActive = true;
}

void GoodsData::SyncTimer(const Deadline& newEndTime) {
    // The end time is stored and then passed on to syncList alone; isActive stays as it is, since
    // only BuyGoods sets it.
    endTime = newEndTime;
    for (const TriggerCallRecord& call : syncList) call.Sync(endTime);
}

void GoodsData::OnInit() {
    isActive = false;
    endTime = {};
}

// GoodsDatabase -------------------------------------------------------------------------------------------------------

void GoodsDatabase::Describe(TypeBuilder<GoodsDatabase>& type) {
    type.Name("Tolvar.SDK.Goods.GoodsDatabase").Base<Database>();
}

void GoodsDatabase::Init() {
    GoodsController::OnGetList.Add([] {
        GoodsController::Bundles bundles;
        // Before the database is loaded the list is empty. GoodsController then keeps an empty
        // index and asks again at the next lookup.
        if (Instance()) bundles.assign(Instance()->Entries().begin(), Instance()->Entries().end());
        return bundles;
    });
}

Ref<GoodsData> GoodsDatabase::GetByShopTag(std::string_view shopTag) {
    const Ref<GoodsData> goods = GetByName(shopTag.substr(0, shopTag.find('.')));
    // Only the part before the dot was used to find the record, so the whole tag is compared too.
    // A tag with another build's suffix yields none, whereas GoodsController::GetByID would accept
    // it.
    return goods && goods->GetShopTag() == shopTag ? goods : nullptr;
}

std::vector<Ref<GoodsData>> GoodsDatabase::GetListByType(GoodsData::BundleType bundleType) {
    std::vector<Ref<GoodsData>> list;
    if (!Instance()) return list;
    std::ranges::copy_if(Instance()->Entries(), std::back_inserter(list),
                         [&](const Ref<GoodsData>& goods) { return goods->GetBundleType() == bundleType; });
    return list;
}

void GoodsDatabase::OnLoaded() {
    DatabaseOf::OnLoaded();
    for (const Ref<GoodsData>& goods : Entries()) {
        // Lookups cut at the first dot, so a record named "gems.big" would be searched for as
        // "gems" and never found. The record is reported but stays in the database.
        if (goods->GetID().find('.') != std::string::npos) Assets::Report(goods->AssetId() + ": the name has a dot");
    }
}

}  // namespace Tolvar::SDK
