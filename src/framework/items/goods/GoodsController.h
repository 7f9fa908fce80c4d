#pragma once

#include <vector>

#include "engine/events/Event.h"
#include "items/goods/IGoodsBundle.h"

namespace Tolvar::SDK {

/// The index of all bundles, for the store and for the windows that sell them.
class GoodsController {
public:
    static void Reset();

    using Bundles = std::vector<Ref<IGoodsBundle>>;
    struct Product {
        std::string shopTag;
        ProductKind kind;
    };

    /// Raised after a bundle has been bought and granted.
    static StaticEvent<IGoodsBundle&> OnPurchase;
    /// Provides all bundles. The index is built from it on first use, and again for as long as it is empty.
    static StaticEvent<Bundles()> OnGetList;

    /// Finds a bundle by its id or its shop tag. Returns none if it is unknown.
    static Ref<IGoodsBundle> GetByID(std::string_view packageId);
    /// These return the ids and the shop tags of all bundles.
    static std::vector<std::string> GetBundlesList();
    static std::vector<std::string> GetShopTags();
    /// Returns the catalogue for the store: the bundles that are available on this platform.
    static std::vector<Product> BundlesList();

    static void CallBuyEvent(IGoodsBundle& goods) { OnPurchase.Raise(goods); }
    /// Does nothing if the bundle is unknown.
    static void CallBuyEvent(std::string_view goodsName);
};

}  // namespace Tolvar::SDK
