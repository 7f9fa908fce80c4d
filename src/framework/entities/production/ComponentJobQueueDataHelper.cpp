/*
 * Picks another producer to turn to from a given one. `GetNextByCategory` gathers the candidates,
 * either other tents or reachable entities with related products, and hands them to the matching
 * `GetNext`. For tents the list order decides, and for the rest the id of the product in work
 * does, so repeated calls can step through the products in turn.
 */
#include "entities/production/ComponentJobQueueDataHelper.h"

#include <algorithm>
#include <map>

#include "entities/building/EntityBuilder.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

namespace {

// A mask of 0 matches just products without tags. Otherwise one common bit is enough: mask 6
// matches a product tagged 2 or 12, but not one tagged 1.
bool MakesTaggedProduct(const EntityBase& entity, uint32_t mask) {
    const Ref<ComponentJobQueueData> jobs = entity.GetData<ComponentJobQueueData>();
    return jobs && std::ranges::any_of(jobs->RecipeList, [mask](const Shared<ItemCraftData>& recipe) {
               const Ref<ItemData>& product = recipe->Item.data;
               return product && (mask == 0 ? product->TagMask == 0 : (product->TagMask & mask) != 0);
           });
}

}  // namespace

Ref<EntityBase> ComponentJobQueueDataHelper::GetNextByCategory(const Ref<EntityBase>& entity, bool mustHaveJob,
                                                               int productId) {
    const PlayerEntities& registry = *entity->Controller();
    // Tents are matched by type alone, so `productId` plays no part for them. `entity` must not be
    // null and needs a controller.
    if (dynamic_cast<EntityBuilder*>(entity.Get()) != nullptr) {
        const auto isOther = [&](const EntityBuilder& tent) { return &tent != entity.Get(); };
        return GetNext(registry.FindAll<EntityBuilder>(isOther), mustHaveJob);
    }
    const Ref<ItemData>& product = Item::Get(productId);
    if (!product) return nullptr;

    std::vector<Ref<EntityBase>> similar = registry.GetEntities(entity->EntityData().Category());
    std::erase_if(similar, [&](const Ref<EntityBase>& other) {
        // Homes are compared only when both entities have one, so an entity without a home is
        // never ruled out by this test.
        const bool livesElsewhere = entity->Home() && other->Home() && other->Home() != entity->Home();
        // Plants also grow on closed land, where the player can't reach them.
        return other == entity || livesElsewhere || !MakesTaggedProduct(*other, product->TagMask) ||
               !OpenLand::IsOpen(other->Position());
    });
    return GetNext(similar, mustHaveJob, productId);
}

Ref<EntityBase> ComponentJobQueueDataHelper::GetNext(const std::vector<Ref<EntityBuilder>>& list, bool mustHaveJob) {
    for (const Ref<EntityBuilder>& tent : list) {
        const Ref<ComponentJobQueueData> jobs = tent->GetData<ComponentJobQueueData>();
        if (jobs && jobs->GotJob() == mustHaveJob) return tent;
    }
    return nullptr;
}

Ref<EntityBase> ComponentJobQueueDataHelper::GetNext(const std::vector<Ref<EntityBase>>& list, bool mustHaveJob,
                                                     int productId) {
    // The choice below depends on the product in work, which idle entities lack, so a request for
    // idle ones yields null.
    if (!mustHaveJob) return nullptr;
    std::map<int, Ref<EntityBase>> byProduct;
    for (const Ref<EntityBase>& entity : list) {
        const Ref<ComponentJobQueueData> jobs = entity->GetData<ComponentJobQueueData>();
        // `try_emplace` keeps the first entity found for each product, so list order settles ties.
        if (jobs && jobs->GotJob()) byProduct.try_emplace(jobs->GetCurrentJob()->id, entity);
    }
    if (byProduct.empty()) return nullptr;
    // Finds the first id not below `productId`. If ids 3, 7 and 12 are in work, 7 gives 7, 8 gives
    // 12, and 13 finds nothing and wraps around to 3.
    const auto next = byProduct.lower_bound(productId);
    return (next != byProduct.end() ? next : byProduct.begin())->second;
}

}  // namespace Tolvar::SDK
