/*
 * Works out what a player level adds by comparing the shop offers at that level with those at the
 * level below, and by collecting recipes and unlocks tied to exactly that level. There is one
 * shared report: `CreateReport` clears and refills it, `IsNewEntity` reads it, and loading a
 * player empties it. A reference to it therefore stays valid, but its contents change with the
 * next report.
 */
#include "entities/shop/NewsReport.h"

#include <algorithm>
#include <limits>

#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/IUnlockable.h"
#include "entities/shop/ComponentShop.h"
#include "items/experience/UnlockConditionLevel.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void NewsReport::Init() {
    Player::OnAfterLoaded.Add(nullptr, [] { CurrentReport() = {}; });
}

NewsReport& NewsReport::CurrentReport() {
    // Allocated once and not deleted, so its references are not released by a static destructor at
    // exit.
    static auto* report = new NewsReport;
    return *report;
}

NewsReport& NewsReport::CreateReport(int level) {
    NewsReport& report = CurrentReport() = {};
    for (const Ref<EntityData>& data : EntityDatabase::Instance()->Entries()) report.Add(*data, level);
    report.Unlocked = PlayerEntities::Current()->FindAll([level](const EntityBase& entity) {
        const auto* unlockable = dynamic_cast<const IUnlockable*>(&entity);
        return unlockable != nullptr && unlockable->GetUnlockLevel() == level;
    });
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        const auto repair = entity->GetData<ComponentRepairableData>();
        if (!repair->IsRepairable() || ExUnlockConditionLevel::GetUnlockLevel(repair->RepairedRequired()) != level)
            continue;
        const auto isSameKind = [&](const Ref<EntityBase>& other) {
            return &other->EntityData() == &entity->EntityData();
        };
        // Adds at most one repairable entity of each kind, and none if the search above already
        // found that kind.
        if (std::ranges::none_of(report.Unlocked, isSameKind)) report.Unlocked.emplace_back(entity.Get());
    }
    return report;
}

void NewsReport::Add(EntityData& data, int level) {
    const auto shop = data.GetData<ComponentShopData>();
    const auto packOf = [&](int someLevel) {
        // The largest possible population meets the `PopulationRequired` of every offer, so this
        // requirement cannot hide an offer that the level unlocks.
        constexpr int AnyPopulation = std::numeric_limits<int>::max();
        CanBuyResult reasons{};
        return shop->GetPackLast(reasons, someLevel, AnyPopulation, 0);
    };
    const EntityBuildData *const now = packOf(level), *const before = packOf(level - 1);
    // An entity without an offer at this level adds no recipes either.
    if (now == nullptr) return;
    if (before == nullptr) {
        NewEntities.emplace_back(&data);
    } else if (now != before) {
        // A limit raised from 2 to 5 gives 3. Going from 2 to unlimited gives -1 - 2 = -3, which
        // is raised to 0.
        IncreasedCapacity.push_back({&data, std::max(now->maxSelfCount - before->maxSelfCount, 0)});
    }
    for (const Shared<ItemCraftData>& recipe : data.GetData<ComponentJobQueueData>()->RecipeList) {
        const Ref<ItemData>& product = recipe->Item.data;
        // Both levels must be reached, so the higher one decides: a level 3 recipe for a level 5
        // product is news at level 5 only.
        if (product && std::max(recipe->Level, product->Level()) == level) NewReceipes.push_back(product);
    }
}

bool NewsReport::IsNewEntity(const EntityData& data) {
    const NewsReport& report = CurrentReport();
    const auto isIt = [&data](const Ref<EntityData>& other) { return other == &data; };
    return std::ranges::any_of(report.NewEntities, isIt) ||
           std::ranges::any_of(report.IncreasedCapacity, isIt, &EntityCapacity::Entity);
}

// Leaves recipes and unlocked entities in the report. `IsNewEntity` stops reporting the removed
// entities when this is called on the current report.
void NewsReport::RemoveFromNews(int32_t category) {
    const auto isOfIt = [category](const Ref<EntityData>& data) { return data->Category() == category; };
    std::erase_if(NewEntities, isOfIt);
    std::erase_if(IncreasedCapacity, [&](const EntityCapacity& more) { return isOfIt(more.Entity); });
}

}  // namespace Tolvar::SDK
