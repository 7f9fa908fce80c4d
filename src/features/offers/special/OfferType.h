#pragma once

#include <string>
#include <vector>

#include "engine/types/Type.h"
#include "items/goods/BundleBySpendingTag.h"
#include "items/stacks/Item.h"

namespace Engine {
class Sprite;
class Template;
}  // namespace Engine

namespace Tolvar::SDK {

/// How an offer is presented.
struct OfferInfo {
    static void Describe(TypeBuilder<OfferInfo>& type);

    int itemId = 0;
    Ref<Template> OfferView;
    Ref<Sprite> Icon;
};

/// A bundle that is on sale for a limited time. Which bundle it is depends on the player's spending.
class OfferType final : public Counted {
public:
    static void Describe(TypeBuilder<OfferType>& type);

    SDK::BundleBySpendingTag BundleBySpendingTag;
    /// The id of the undiscounted bundle that the offer is compared with.
    std::string BaseTag;
    bool SetFirstItemAsMain = true;
    int OfferTime = 3600;  // seconds
    int MaxBuyCount = -1;  // negative for no limit
    int Level = 1;
    std::vector<int> QuestsRequired;

    const OfferInfo& OfferData() const { return offerData; }
    /// Returns the bundle on sale. While the offer runs, that is the one fixed by Activate. It may be none.
    Ref<IGoodsBundle> MainGood() const;
    Ref<IGoodsBundle> BaseGood() const;
    /// Returns the discount in percent, or -1 if there is no base price to compare with.
    int SaleAmount() const;
    /// Returns how often the player has bought any of the offer's bundles.
    int GetSumBuyCount() const;
    std::string OfferName() const;
    /// Returns whether `tag` is the id of one of the offer's bundles.
    bool HasTag(std::string_view tag) const;
    /// Returns whether the offer has a bundle and the current player meets its level, quests and purchase limit.
    bool IsMatching() const;

    /// Fixes the bundle for the offer's run: the one with the id `tag`, or else the one that fits the player now.
    void Activate(std::string_view tag = {});
    void Deactivate() { ActiveBundle = nullptr; }

    /// Starts the store's purchase of the offer's bundle. Logs an error if there is no offer or no bundle.
    static void Buy(const Ref<OfferType>& offer);

private:
    std::string FirstTag() const;

    OfferInfo offerData;
    Ref<IGoodsBundle> ActiveBundle;
};

using OfferList = std::vector<Shared<OfferType>>;

/// Returns the items that a bundle grants. The list is empty unless the bundle is a record of the goods database.
ItemList GetBundleItems(const Ref<IGoodsBundle>& bundle);

}  // namespace Tolvar::SDK
