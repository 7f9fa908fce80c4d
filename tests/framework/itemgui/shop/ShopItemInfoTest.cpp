/*
 * Checks the order of the shop's offers and the text that counts what is owned. The entities are
 * chosen so that each is held back by something else, and the sorted names are compared as one
 * string.
 */
#include "itemgui/shop/ShopItemInfo.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

std::string NamesOf(const ShopUtils::Offers& offers) {
    std::string names;
    for (const Shared<ShopItemInfo>& offer : offers) names += offer->Data->Name() + " ";
    return names;
}

TEST(ShopItemInfo, WhatCanBeBoughtComesFirst) {
    // The hut comes before the house by its lower id, not by its place here. The tower has reached
    // its limit of 1 and goes last; the rock has no shop entry and is left out.
    const TestEntities town(R"({
        "palace": {"id": 1, "components": {"SHOP": {"packs": [{"level": 9}]}}},
        "tower": {"id": 2, "components": {"SHOP": {"packs": [{"level": 1, "maxCount": 1}]}}},
        "office": {"id": 3, "components": {"SHOP": {"packs": [{"level": 1, "population": 50}]}}},
        "house": {"id": 5, "components": {"SHOP": {"packs": [{"level": 1, "maxCount": 2}]}}},
        "hut": {"id": 4, "components": {"SHOP": {"packs": [{"level": 1}]}}},
        "rock": {"id": 6}
    })");
    town.Make("tower");
    town.Make("house");
    const ShopUtils::Kinds& all = EntityDatabase::Instance()->Entries();
    EXPECT_EQ(NamesOf(ShopUtils::GetShopItemsListSortedByPriority(all)), "hut house office palace tower ");
    EXPECT_EQ(NamesOf(ShopUtils::GetShopItemsListSortedByAvailable(all)), "hut house office palace tower ");
    EXPECT_EQ(ShopItemInfo(town.Record("house")).CountText, "1/2");
    EXPECT_EQ(ShopItemInfo(town.Record("hut")).CountText, "");

    // What was put away can always come back.
    town.Registry().AddEntityInStorage(*town.Record("palace"));
    EXPECT_EQ(NamesOf(ShopUtils::GetShopItemsListSortedByPriority(all)), "hut house palace office tower ");
}

}  // namespace
}  // namespace Tolvar::SDK
