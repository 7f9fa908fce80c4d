/*
 * Decides which offer for an entity applies to a player, on what terms, and whether another one
 * may be bought. The overloads that take numbers hold the selection rules; those that take a
 * player gather the level, count and population for them. `GetPack` picks the terms of the next
 * purchase and feeds the price, build time, reward and parent getters, while `GetPackLast` looks
 * for the highest unlocked offer and gives `CanBuy` its reasons for a refusal. Offers are returned
 * as pointers into `shopPacks`, so they are valid only while that vector is unchanged.
 */
#include "entities/shop/ComponentShop.h"

#include <algorithm>
#include <ranges>

#include "entities/population/Population.h"
#include "entities/registry/PlayerEntities.h"
#include "items/records/ItemDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void ComponentShop::Describe(TypeBuilder<ComponentShop>& type) {
    type.Name("Tolvar.SDK.ComponentShop").Base<ComponentController>();
}

void EntityBuildData::Describe(TypeBuilder<EntityBuildData>& type) {
    // The strings are independent of the member names, for example `price` for `Item` and
    // `maxCount` for `maxSelfCount`, so renaming a member must not change its string.
    type.Field("level", &EntityBuildData::level)
        .Field("maxCount", &EntityBuildData::maxSelfCount)
        .Field("price", &EntityBuildData::Item)
        .Field("finalizePrice", &EntityBuildData::FinalizePrice)
        .Field("time", &EntityBuildData::time)
        .Field("rewards", &EntityBuildData::Rewards)
        .Field("population", &EntityBuildData::PopulationRequired)
        .Field("parent", &EntityBuildData::Parent)
        .Field("parentCount", &EntityBuildData::minParentCount);
}

// Constant initialization lets static initializers in other files subscribe without depending on
// the order of initialization.
constinit StaticEvent<const ComponentShopData::PurchaseCheck&> ComponentShopData::OnCanBuy;

void ComponentShopData::Describe(TypeBuilder<ComponentShopData>& type) {
    type.Name("Tolvar.SDK.ComponentShopData")
        .Base<ComponentData>()
        .Field("sound", &ComponentShopData::soundOnPurchase)
        .Field("packs", &ComponentShopData::shopPacks);
}

namespace {

const Player& The(const Ref<Player>& player) { return player ? *player : *Player::Current(); }

const PlayerEntities& EntitiesOf(const Ref<Player>& player) {
    return *PlayerEntities::Get(player ? player : Player::Current());
}

template<class F>
int CountOf(const std::vector<Ref<EntityBase>>& entities, F&& match) {
    return static_cast<int>(std::ranges::count_if(entities, [&](const Ref<EntityBase>& each) { return match(*each); }));
}

int CountStored(const PlayerEntities& entities, const EntityData& data) {
    return static_cast<int>(std::ranges::count(entities.GetEntitiesInStorage(), &data, &Ref<EntityData>::Get));
}

bool IsComplete(const EntityBase& entity) { return entity.IsComplete(); }

// `count` excludes the one about to be bought: with a limit of 3, a count of 2 still has room and
// 3 does not.
bool HasRoom(const EntityBuildData& pack, int count) { return pack.maxSelfCount < 0 || count < pack.maxSelfCount; }

// A missing offer and an offer without a price item both cost 0 of the basic currency, so callers
// need no special case for free entities.
Shared<Item> PriceOf(const EntityBuildData* pack) {
    const bool isFree = pack == nullptr || !pack->Item.data;
    return isFree ? MakeShared<Item>(ItemDatabase::Instance()->BasicCurrency(), 0) : pack->Item.AsItem();
}

}  // namespace

// Offers --------------------------------------------------------------------------------------------------------------

const EntityBuildData* ComponentShopData::GetPack(const Ref<Player>& player) const {
    // Incomplete entities count here, and only temporary ones are left out. `GetPackLast` instead
    // counts complete entities plus those in storage, so the two can work with different counts.
    const int count = CountOf(EntitiesOf(player).GetEntities(*Data()),
                              [](const EntityBase& entity) { return !entity.IsTemporary(); });
    return GetPack(The(player).Level(), count, Population::GetValue());
}

const EntityBuildData* ComponentShopData::GetPack(int level, int count, int population) const {
    const EntityBuildData* best = nullptr;
    for (const EntityBuildData& pack : shopPacks) {
        // Relies on the ascending order of level: all later offers are locked too.
        if (pack.level > level) break;
        if (!HasRoom(pack, count)) continue;
        // Among the unlocked offers with room, the tightest limit wins, so that offers are used up
        // in turn. With limits 3 and 5, a count of 2 selects the first offer, and a count of 3
        // skips it and selects the second. An unlimited `best` is kept, since no limit of 1 or
        // more is below its negative value.
        const bool isTighter = best != nullptr && pack.maxSelfCount >= 1 && pack.maxSelfCount < best->maxSelfCount;
        const bool isReached = pack.PopulationRequired <= population && Population::HasRoomFor(*Data());
        if (best == nullptr || (isTighter && isReached)) best = &pack;
    }
    // Without an unlocked offer that has room, the highest unlocked one may still supply the
    // terms. The reasons are of no use here and are dropped.
    CanBuyResult reasons{};
    return best != nullptr ? best : GetPackLast(reasons, level, population, count);
}

const EntityBuildData* ComponentShopData::GetPackLast(const Ref<Player>& player) const {
    const PlayerEntities& entities = EntitiesOf(player);
    const int count = CountOf(entities.GetEntities(*Data()), IsComplete) + CountStored(entities, *Data());
    CanBuyResult reasons{};
    return GetPackLast(reasons, The(player).Level(), Population::GetValue(), count);
}

// Searches from the highest offer down and returns the first that meets every condition, leaving
// `reasons` as it was. Otherwise it adds a flag, and it may still return an offer along with it,
// so a non-null result alone does not mean that a purchase is possible. Flags are only added, so
// callers start with an empty set.
const EntityBuildData* ComponentShopData::GetPackLast(CanBuyResult& reasons, int level, int population,
                                                      int count) const {
    if (shopPacks.empty()) {
        reasons |= CanBuyResult::FailNotBuyable;
        return nullptr;
    }
    // For each condition, the last offer that meets it, or null.
    const EntityBuildData *hasRoom = nullptr, *hasLevel = nullptr, *hasPopulation = nullptr;
    const bool isRoomInTown = Population::HasRoomFor(*Data());
    for (const EntityBuildData& pack : shopPacks | std::views::reverse) {
        const bool fits = HasRoom(pack, count), isOfLevel = pack.level <= level;
        const bool isOfPopulation = pack.PopulationRequired <= population;
        if (fits && isOfLevel && isOfPopulation && isRoomInTown) return &pack;
        if (fits && hasRoom == nullptr) hasRoom = &pack;
        if (isOfLevel && hasLevel == nullptr) hasLevel = &pack;
        if (isOfPopulation && hasPopulation == nullptr) hasPopulation = &pack;
    }
    const auto fail = [&](CanBuyResult reason) {
        reasons |= reason;
        return nullptr;
    };
    // The order sets which reason is reported when several conditions have no matching offer at
    // all: the limit first, then level, population and room in the town.
    if (hasRoom == nullptr) return fail(CanBuyResult::FailLimitReached);
    if (hasLevel == nullptr) return fail(CanBuyResult::FailInsufficientLevel);
    if (hasPopulation == nullptr) return fail(CanBuyResult::FailPoplulationLimit);
    if (!isRoomInTown) return fail(CanBuyResult::FailCustom);
    // Each condition can be met, but not all by the same offer. The pointers lie in one vector, so
    // the greater one is the higher offer, and the condition that stops lower down is the one to
    // blame. If level allows offer 3 but population only offer 1, population is reported.
    reasons |= hasLevel > hasPopulation ? CanBuyResult::FailPoplulationLimit : CanBuyResult::FailInsufficientLevel;
    return hasLevel;
}

const EntityBuildData* ComponentShopData::GetPackClosest(const Ref<Player>& player) const {
    CanBuyResult reasons{};
    return GetPackClosest(reasons, The(player).Level(), Population::GetValue());
}

const EntityBuildData* ComponentShopData::GetPackClosest(CanBuyResult& reasons, int level, int population) const {
    if (shopPacks.empty()) reasons |= CanBuyResult::FailNotBuyable;
    for (const EntityBuildData& pack : shopPacks) {
        // Only the first unmet condition of an offer is reported, and the search ends at that
        // offer.
        const CanBuyResult reason = pack.level > level                     ? CanBuyResult::FailInsufficientLevel
                                    : !Population::HasRoomFor(*Data())     ? CanBuyResult::FailCustom
                                    : pack.PopulationRequired > population ? CanBuyResult::FailPoplulationLimit
                                                                           : CanBuyResult::Success;
        reasons |= reason;
        if (reason != CanBuyResult::Success) return &pack;
    }
    return nullptr;
}

// Purchase checks -----------------------------------------------------------------------------------------------------

CanBuyInfo ComponentShopData::CanBuy(const Ref<Player>& player) const {
    const PlayerEntities& entities = EntitiesOf(player);
    // Comes before all other checks, so that neither a limit nor a listener can block an entity
    // that is already in storage.
    if (CountStored(entities, *Data()) > 0) return CanBuyResult::Success;
    if (GetMinLevel() < 0) return CanBuyResult::FailNotBuyable;

    CanBuyResult reasons{};
    const int level = The(player).Level(), population = Population::GetValue();
    const int count = static_cast<int>(entities.GetEntities(*Data()).size());
    const EntityBuildData* const last = GetPackLast(reasons, level, population, count);
    // `GetPackLast` sets this flag alone only when the town has no room, so the message names the
    // population instead of the flag.
    if (reasons == CanBuyResult::FailCustom) return {reasons, "FailPopulationLimit"};
    if (last == nullptr) return reasons;
    // Reached when a higher offer would have room but is still locked. With a limit of 1 at level
    // 1, a limit of 2 at level 6 and a level 5 player who owns one, the result combines
    // `FailLimitReached` and `FailInsufficientLevel`, and the latter, being the lower flag,
    // becomes the message.
    if (last->maxSelfCount >= 1 && count >= last->maxSelfCount) {
        reasons |= CanBuyResult::FailLimitReached;
        GetPackClosest(reasons, level, population);
    }
    bool canBuy = true;
    // Stays as the message if a listener clears `canBuy` without giving a reason.
    std::string message = "FailCustom";
    OnCanBuy.Raise({*Data(), canBuy, message});
    if (!canBuy) return {reasons | CanBuyResult::FailCustom, message};

    if (last->Parent) {
        const EntityBuildData* const pack = GetPack(player);
        const auto isParent = [&](const EntityBase& entity) {
            return entity.IsComplete() && pack->Parent == &entity.EntityDataActual();
        };
        // The null check must come first, because `isParent` dereferences `pack`. Only complete
        // parents count.
        if (pack == nullptr || static_cast<int>(entities.FindAll(isParent).size()) < pack->minParentCount) {
            reasons |= CanBuyResult::FailNeedParent;
        }
    }
    return reasons;
}

// Offer details -------------------------------------------------------------------------------------------------------

Shared<Item> ComponentShopData::GetPrice(const Ref<Player>& player) const { return PriceOf(GetPack(player)); }

Shared<Item> ComponentShopData::SellPrice(const Ref<Player>& player) const {
    // Looks up the offer as it was before the last purchase: with 3 owned, it uses the price for a
    // count of 2.
    const int count = static_cast<int>(EntitiesOf(player).GetEntities(*Data()).size());
    return PriceOf(GetPack(The(player).Level(), count - 1, Population::GetValue()));
}

int ComponentShopData::GetBuildTime(const Ref<Player>& player) const {
    const EntityBuildData* const pack = GetPack(player);
    return pack != nullptr ? pack->time : 0;
}

ItemList ComponentShopData::GetBuildReward(const Ref<Player>& player) const {
    const EntityBuildData* const pack = GetPack(player);
    return pack != nullptr ? ItemLight::AsItems(pack->Rewards) : ItemList();
}

Ref<EntityData> ComponentShopData::GetParent(const Ref<Player>& player) const {
    const EntityBuildData* const pack = GetPack(player);
    return pack != nullptr ? pack->Parent : nullptr;
}

int ComponentShopData::GetParentsRequired(const Ref<Player>& player) const {
    const EntityBuildData* const pack = GetPack(player);
    return pack != nullptr ? pack->minParentCount : 0;
}

int ComponentShopData::GetMaximum(const Ref<Player>& player) const {
    const EntityBuildData* const pack = GetPackLast(player);
    return pack != nullptr ? pack->maxSelfCount : 0;
}

int ComponentShopData::GetMinLevel() const {
    // Scans all offers rather than relying on their order. `CanBuy` treats the -1 for an empty
    // list as not buyable.
    const auto lowest = std::ranges::min_element(shopPacks, {}, &EntityBuildData::level);
    return lowest != shopPacks.end() ? lowest->level : -1;
}

}  // namespace Tolvar::SDK
