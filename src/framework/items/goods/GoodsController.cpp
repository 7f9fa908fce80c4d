/*
 * Keeps one shared list of bundles, filled on demand through OnGetList, and answers lookups by id
 * or shop tag from it. Reset empties the list, so the next lookup collects the bundles again. The
 * store's catalogue bypasses the list and asks OnGetList directly.
 */
#include "items/goods/GoodsController.h"

#include <algorithm>

namespace Tolvar::SDK {

namespace {

GoodsController::Bundles bundleIndex;

GoodsController::Bundles::iterator FindIndexed(std::string_view id) {
    return std::ranges::find_if(bundleIndex, [&](const Ref<IGoodsBundle>& bundle) { return bundle->GetID() == id; });
}

const GoodsController::Bundles& Index() {
    if (!bundleIndex.empty()) return bundleIndex;
    for (const Ref<IGoodsBundle>& bundle : GoodsController::OnGetList.Last({})) {
        // Ids stay unique: a later bundle with the same id replaces the earlier one and keeps its
        // position.
        const auto same = FindIndexed(bundle->GetID());
        (same != bundleIndex.end() ? *same : bundleIndex.emplace_back()) = bundle;
    }
    return bundleIndex;
}

}  // namespace

StaticEvent<IGoodsBundle&> GoodsController::OnPurchase;
StaticEvent<GoodsController::Bundles()> GoodsController::OnGetList;

void GoodsController::Reset() { bundleIndex.clear(); }

Ref<IGoodsBundle> GoodsController::GetByID(std::string_view packageId) {
    // Index must run before FindIndexed, which searches the list as it is and doesn't fill it.
    const Bundles& index = Index();
    // Cuts a shop tag at its first dot, so "gems.com.game" is looked up as "gems". A plain id has
    // no dot and is used whole.
    const auto found = FindIndexed(packageId.substr(0, packageId.find('.')));
    return found != index.end() ? *found : nullptr;
}

std::vector<std::string> GoodsController::GetBundlesList() {
    std::vector<std::string> ids;
    for (const Ref<IGoodsBundle>& bundle : Index()) ids.push_back(bundle->GetID());
    return ids;
}

std::vector<std::string> GoodsController::GetShopTags() {
    std::vector<std::string> tags;
    for (const Ref<IGoodsBundle>& bundle : Index()) tags.push_back(bundle->GetShopTag());
    return tags;
}

std::vector<GoodsController::Product> GoodsController::BundlesList() {
    std::vector<Product> products;
    // Takes the bundles straight from the event, so availability is checked on the present records
    // and bundles with equal ids are not merged.
    for (const Ref<IGoodsBundle>& bundle : OnGetList.Last({})) {
        if (bundle->IsAvailable()) products.push_back({bundle->GetShopTag(), bundle->ProductType()});
    }
    return products;
}

void GoodsController::CallBuyEvent(std::string_view goodsName) {
    if (const Ref<IGoodsBundle> goods = GetByID(goodsName)) CallBuyEvent(*goods);
}

}  // namespace Tolvar::SDK
