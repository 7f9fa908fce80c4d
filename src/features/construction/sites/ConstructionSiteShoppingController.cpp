/*
 * Swaps the shop's way of placing a building for one that starts with an incomplete site. Both
 * `TryBuild` and `CreateDraggable` create a temporary entity and end in `Confirm`, the first
 * directly and the second once the drag is confirmed. `Confirm` settles the payment or the storage
 * and passes the entity to `BuildStart`, which makes it permanent. A refused payment or a
 * cancelled drag ends in `PayDecline`.
 */
#include "construction/sites/ConstructionSiteShoppingController.h"

#include "construction/sites/CCConstructionSite.h"
#include "entities/base/EntityAction.h"
#include "entities/building/EntityBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/payment/Payment.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

namespace {

bool AnswerBuildRequest(const ShoppingController::BuildRequest& request) {
    return ConstructionSiteShoppingController::TryBuild(request.entity, request.mustBePaid);
}

}  // namespace

void ConstructionSiteShoppingController::RunInit() {
    // Removing the handler first keeps it registered once if the hook runs again, so that a
    // request isn't answered twice.
    ShoppingController::OnCustomBuild.Remove<&AnswerBuildRequest>();
    ShoppingController::OnCustomBuild.Add<&AnswerBuildRequest>();
}

bool ConstructionSiteShoppingController::TryBuild(EntityBase& placed, bool takeMoney) {
    if (!CCConstructionSite::Of(placed)) return false;
    // Record, position and flip are read now, because `placed` is gone by the time the site is
    // created.
    const Ref<EntityData> record = placed.GetData<ComponentShopData>()->Data();
    const Vec3 position = placed.Position();
    const bool isFlipped = placed.GetData<ComponentMapObjectData>()->IsFlipped();
    // The shop's entity must go first, because it occupies the cells and counts against the maximum.
    placed.Destroy();
    Confirm(CreateTemporary(record, position, isFlipped), takeMoney ? Source::Shop : Source::Storage);
    return true;
}

Ref<EntityBase> ConstructionSiteShoppingController::CreateDraggable(const Ref<EntityData>& record, Source source,
                                                                    ShoppingController::Drop drop) {
    const Ref<EntityBase> entity = &CreateTemporary(record, PlacementDrag::PlaceUnderPointer(*record), false);
    const Action<> confirm = EntityAction(*entity, [source](EntityBase& placed) { Confirm(placed, source); });
    if (!PlacementDrag::Start(*entity, drop, confirm, EntityAction(*entity, PayDecline))) entity->Destroy();
    // The entity is checked again, because it may already be destroyed here, for instance by the
    // line above.
    return entity && !entity->IsDestroyed() ? entity : nullptr;
}

EntityBase& ConstructionSiteShoppingController::CreateTemporary(const Ref<EntityData>& record, Vec3 position,
                                                                bool isFlipped) {
    EntityBase& entity =
        *EntityBase::Create(record, position, {.controller = PlayerEntities::Current(), .isComplete = false});
    // The entity stays temporary until `BuildStart` clears the flag, after payment.
    entity.SetTemporary(true);
    entity.GetData<ComponentMapObjectData>()->SetFlipped(isFlipped);
    entity.ViewObjectCreate();
    return entity;
}

bool ConstructionSiteShoppingController::IsFree(const EntityBuildData* pack) {
    return pack == nullptr || !pack->Item.data || pack->Item.count == 0;
}

void ConstructionSiteShoppingController::Confirm(EntityBase& entity, Source source) {
    const EntityBuildData* const pack = entity.EntityData().GetData<ComponentShopData>()->GetPack();
    // Shared by the paid and the unpaid ways. The purchase event depends on the source and not on
    // the price, so a free pack from the shop raises it too, but a building from storage doesn't.
    const Action<> start = EntityAction(entity, [pack, source](EntityBase& bought) {
        if (source == Source::Shop) EntityBuilder::OnGlobalPurchased.Raise(bought);
        SoundManager::PlayPurchase(bought.EntityData());
        ConstructionSiteBuildingController::BuildStart(bought, pack);
    });
    if (source == Source::Storage) entity.Controller()->RemoveEntityFromStorage(entity.EntityData());
    // `IsFree` also covers a missing pack, which keeps the payment below from reading through
    // null. `BuildStart` then stores -1 as the pack index.
    if (source == Source::Storage || IsFree(pack)) return start();
    Payment::Pay(*pack->Item.AsItem(), start, EntityAction(entity, PayDecline), "shop_build",
                 entity.ViewGameObject().Get());
}

void ConstructionSiteShoppingController::PayDecline(EntityBase& entity) {
    // Raised before `Destroy`, so that the listeners still get a living entity.
    EntityBuilder::OnGlobalConfirm.Raise(entity, false);
    entity.Destroy();
}

}  // namespace Tolvar::SDK
