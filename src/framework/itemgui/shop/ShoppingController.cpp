/*
 * Places a new entity on the map by drag and drop. Begin creates a temporary entity and starts the
 * drag, which ends in Confirm or Cancel; Confirm asks the listeners, takes the payment if there is
 * one to make, and goes on to Build or Decline. `entity` is the state these steps share: Vanish
 * clears it, and a step that runs later finds null and has nothing to build. The callbacks own the
 * placement, so it lives as long as the drag or the payment holds them.
 */
#include "itemgui/shop/ShoppingController.h"

#include <optional>

#include "entities/building/EntityBuilder.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "items/payment/Payment.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

constinit StaticEvent<bool(const ShoppingController::BuildRequest&)> ShoppingController::OnCustomBuild;
constinit StaticEvent<EntityBase&> ShoppingController::OnCreateDraggable;

namespace {

using Source = ShoppingController::Source;
using Drop = ShoppingController::Drop;

/// Tracks one new entity while it is being placed. The offer is fixed at the moment the player takes it from the shop.
class Placement final : public Counted {
public:
    Placement(const Ref<EntityData>& newData, Source newSource, Drop newDrop)
        : data(newData), source(newSource), drop(newDrop), shop(data->GetData<ComponentShopData>()) {
        const EntityBuildData* const offer = shop ? shop->GetPack() : nullptr;
        // A copy, so the price and the building time can't change during the drag or the payment.
        // Without an offer, the default pack stays.
        if (offer != nullptr) pack = *offer;
    }

    Ref<EntityBase> Begin();

private:
    void Confirm();
    void Build();
    void Decline();
    void Cancel();
    void Vanish();
    std::string Sound() const;
    /// Wraps `step` in a callback that keeps this placement alive.
    template<class F>
    Action<> Then(F&& step) {
        // CreateDraggable keeps no reference, so a raw pointer alone would dangle once it returns.
        return {this, [self = Shared(this), step] { (self.Get()->*step)(); }};
    }

    Ref<EntityData> data;
    Source source;
    Drop drop;
    Ref<ComponentShopData> shop;
    EntityBuildData pack;
    Ref<EntityBase> entity;  // Null once the entity has been removed.
};

Ref<EntityBase> Placement::Begin() {
    const Vec3 place = PlacementDrag::PlaceUnderPointer(*data);
    entity = EntityBase::Create(data, place, {.controller = PlayerEntities::Current(), .isComplete = false});
    entity->SetTemporary(true);
    entity->ViewObjectCreate();
    EntityBuilder::OnGlobalPlaced.Raise(*entity);
    if (!PlacementDrag::Start(*entity, drop, Then(&Placement::Confirm), Then(&Placement::Cancel))) Vanish();
    // A refused drag has just cleared `entity`; the caller then gets null and the event isn't
    // raised.
    if (entity) ShoppingController::OnCreateDraggable.Raise(*entity);
    return entity;
}

void Placement::Confirm() {
    if (!entity) return;
    const bool isPaid = source == Source::Shop;
    // A listener may destroy the entity, and this reference keeps the object in memory until the
    // method ends.
    const Shared held(entity.Get());
    // The second event isn't raised if a listener of the first refuses. After a takeover, Vanish
    // removes the entity unless the listener has done so.
    if (!EntityBuilder::OnStartBuild.AllOr(true, *data, entity->Position()) ||
        ShoppingController::OnCustomBuild.Any({*entity, isPaid, drop})) {
        return Vanish();
    }
    if (isPaid && pack.Item.data) {
        Payment::Pay(*pack.Item.AsItem(), Then(&Placement::Build), Then(&Placement::Decline), "shop_build",
                     entity->ViewGameObject().Get());
    } else {
        Build();
    }
}

// The payment may complete much later, when the entity's scene is no longer loaded.
void Placement::Build() {
    if (!entity || entity->IsDestroyed()) return;
    EntityBuildingController::BuildStart(*entity, {.seconds = pack.time,
                                                   .openingPrice = ItemLight::AsItems(pack.FinalizePrice),
                                                   .rewards = ItemLight::AsItems(pack.Rewards),
                                                   .sound = Sound(),
                                                   .takeMoney = source == Source::Shop});
}

std::string Placement::Sound() const {
    if (shop && !shop->SoundOnPurchase().empty()) return shop->SoundOnPurchase();
    // Qualified because the method hides the type of the same name.
    const Ref<SDK::Sound> usual = SoundManager::SoundPurchase();
    return usual ? usual->Name() : "";
}

void Placement::Decline() {
    if (!entity || entity->IsDestroyed()) return;
    EntityBuilder::OnGlobalConfirm.Raise(*entity, false);
    // With a time of 0, both events report the failure; with 60, just the one above.
    if (pack.time <= 0) EntityBuilder::OnGlobalBuilt.Raise(*entity, false);
    Vanish();
}

void Placement::Cancel() {
    if (entity && !entity->IsDestroyed()) EntityBuilder::OnGlobalConfirm.Raise(*entity, false);
    Vanish();
}

void Placement::Vanish() {
    if (entity && !entity->IsDestroyed()) entity->Destroy();
    entity = nullptr;
}

}  // namespace

Ref<EntityBase> ShoppingController::CreateDraggable(const Ref<EntityData>& data, Source source, Drop drop) {
    return MakeShared<Placement>(data, source, drop)->Begin();
}

}  // namespace Tolvar::SDK
