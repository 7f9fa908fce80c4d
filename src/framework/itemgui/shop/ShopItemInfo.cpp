/*
 * Builds offers from entity records and sorts them for the shop's list. The constructor asks the
 * shop data and the player's entities for their present state and keeps the answers, so an offer
 * doesn't follow later changes; the sorters make new offers on each call.
 */
#include "itemgui/shop/ShopItemInfo.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "core/localisation/ExLocalization.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "entities/shop/NewsReport.h"

namespace Tolvar::SDK {

namespace {

int CountStored(const Ref<EntityData>& data) {
    return static_cast<int>(std::ranges::count(PlayerEntities::Current()->GetEntitiesInStorage(), data));
}

}  // namespace

// Members are initialised in the order of their declaration, so ShopData must stay declared before
// Pack, and Pack before Price.
ShopItemInfo::ShopItemInfo(const Ref<EntityData>& data)
    : Data(data),
      ShopData(data->GetData<ComponentShopData>()),
      Pack(ShopData->GetPack()),
      FinalPack(ShopData->GetPackLast()),
      ClosestPack(ShopData->GetPackClosest()),
      Buyable(ShopData->CanBuy()),
      CountInStorage(CountStored(data)),
      Name(ExLocalization::CapitalLocalize(data->Title())),
      IsNew(NewsReport::IsNewEntity(*data)),
      Price(Pack != nullptr ? ShopData->GetPrice() : nullptr) {
    if (FinalPack == nullptr || FinalPack->maxSelfCount <= 0) return;
    const size_t count = PlayerEntities::Current()->GetEntities(*data).size();
    CountText = std::to_string(count) + "/" + std::to_string(FinalPack->maxSelfCount);
}

float ShopItemInfo::Priority() const {
    const EntityBuildData& offer = Pack != nullptr ? *Pack : ShopData->ShopPacks().front();
    // The level decides and the ID breaks ties: level 12 with ID 345 gives 12.345, or 512.345 if
    // it can't be bought, or 1012.345 if its limit is reached. This holds for IDs below 1000;
    // larger ones reach into the next level.
    const float order = static_cast<float>(offer.level) + static_cast<float>(Data->ID()) / 1000;
    if (Buyable) return order;
    return order + (ExEnum::HasAnyFlags(Buyable.Type, CanBuyResult::FailLimitReached) ? 1000.0f : 500.0f);
}

ShopUtils::Offers ShopUtils::GetShopItemsListSortedByPriority(const Kinds& kinds) {
    Offers offers;
    for (const Ref<EntityData>& kind : kinds) {
        const Ref<ComponentShopData> shop = kind ? kind->GetData<ComponentShopData>() : nullptr;
        // Priority() takes the front pack when there is no current one, so a kind without packs
        // must be dropped here.
        if (!shop || shop->ShopPacks().empty()) continue;
        auto offer = MakeShared<ShopItemInfo>(kind);
        if (offer->Buyable.Type != CanBuyResult::FailNotBuyable) offers.push_back(std::move(offer));
    }
    std::ranges::stable_sort(offers, {}, [](const Shared<ShopItemInfo>& offer) { return offer->Priority(); });
    return offers;
}

ShopUtils::Offers ShopUtils::GetShopItemsListSortedByAvailable(const Kinds& kinds) {
    Offers offers = GetShopItemsListSortedByPriority(kinds);
    // The sort is stable, so offers with the same rank keep their order by priority.
    std::ranges::stable_sort(offers, {}, [](const Shared<ShopItemInfo>& offer) {
        switch (offer->Buyable.Type) {
            case CanBuyResult::Success:
                return 0;
            case CanBuyResult::FailPoplulationLimit:
                return 1;
            case CanBuyResult::FailInsufficientLevel:
                return 2;
            default:
                return 3;
        }
    });
    return offers;
}

}  // namespace Tolvar::SDK
