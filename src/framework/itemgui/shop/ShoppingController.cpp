#include "itemgui/shop/ShoppingController.h"

#include <optional>

#include "core/extensions/ExVectors.h"
#include "core/runtime/Delay.h"
#include "entities/building/EntityBuilder.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "items/payment/Payment.h"
#include "sounds/SoundManager.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<bool(EntityBase&, bool, bool)> ShoppingController::OnCustomBuild;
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
        if (offer != nullptr) pack = *offer;
    }

    Ref<EntityBase> Begin();

private:
    void Listen();
    void StopListening();
    void TryCancel(bool& isAllowed, bool failedToAccept);
    void Confirm();
    void Build();
    void Decline();
    void Cancel();
    void Vanish();
    std::string Sound() const;
    /// Wraps `step` in a callback that keeps this placement alive.
    template<class F>
    Action<> Then(F&& step) {
        return {this, [self = Shared(this), step] { (self.Get()->*step)(); }};
    }

    Ref<EntityData> data;
    Source source;
    Drop drop;
    Ref<ComponentShopData> shop;
    EntityBuildData pack;
    Ref<EntityBase> entity;  // Null once the entity has been removed.
    bool isListening = false;
};

void StayWhereDropped(IMapObject&, bool& asks) { asks = false; }

Ref<EntityBase> Placement::Begin() {
    const Vec3 size = ExVectors::CeilXZ(ComponentMapObject::GetSize(*data).value_or(Vec3{1, 1, 1}));
    const Vec3 place = Map::SnapToNavGrid(GameCamera::PointMouse(), size, false);
    entity = EntityBase::Create(data, place, {.controller = PlayerEntities::Current(), .isComplete = false});
    entity->SetTemporary(true);
    entity->ViewObjectCreate();
    EntityBuilder::OnGlobalPlaced.Raise(*entity);
    const Ref<ComponentMapObjectData> mapData = entity->GetData<ComponentMapObjectData>();
    const Ref<MapObject> mapObject = mapData ? mapData->GetMapObject() : nullptr;
    Listen();
    if (mapObject) mapObject->StartDrag(Then(&Placement::Confirm), Then(&Placement::Cancel));
    // If no pointer is pressed, the drag has already ended.
    const bool isCarried = mapObject && Map::DraggedObject() == mapObject.Get();
    if (isListening && !isCarried) Vanish();
    if (entity) ShoppingController::OnCreateDraggable.Raise(*entity);
    return entity;
}

void Placement::Listen() {
    isListening = true;
    Map::BeforeDragCancel.Add<&Placement::TryCancel>(this);
    if (drop == Drop::Stays) Map::OnDragEnd.Add<&StayWhereDropped>();
}

void Placement::StopListening() {
    isListening = false;
    Map::BeforeDragCancel.Remove<&Placement::TryCancel>(this);
    Map::OnDragEnd.Remove<&StayWhereDropped>();
}

// Dropping on an occupied position doesn't cancel the purchase; the player can choose another position.
void Placement::TryCancel(bool& isAllowed, bool failedToAccept) {
    if (GameCamera::IsRestricted(Restrictions::UI)) {
        isAllowed = false;
    } else if (Delay::CheckQueueValid()) {
        isAllowed = true;
    }
    if (failedToAccept) isAllowed = false;
}

void Placement::Confirm() {
    StopListening();
    if (!entity) return;
    const bool isPaid = source == Source::Shop;
    if (ShoppingController::OnCustomBuild.Any(*entity, isPaid, drop == Drop::Stays) ||
        !EntityBuilder::OnStartBuild.AllOr(true, *data, entity->Position())) {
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
    const Ref<SDK::Sound> usual = SoundManager::SoundPurchase();
    return usual ? usual->Name() : "";
}

void Placement::Decline() {
    if (!entity || entity->IsDestroyed()) return;
    EntityBuilder::OnGlobalConfirm.Raise(*entity, false);
    if (pack.time <= 0) EntityBuilder::OnGlobalBuilt.Raise(*entity, false);
    Vanish();
}

void Placement::Cancel() {
    if (entity && !entity->IsDestroyed()) EntityBuilder::OnGlobalConfirm.Raise(*entity, false);
    Vanish();
}

void Placement::Vanish() {
    StopListening();
    if (entity && !entity->IsDestroyed()) entity->Destroy();
    entity = nullptr;
}

}  // namespace

Ref<EntityBase> ShoppingController::CreateDraggable(const Ref<EntityData>& data, Source source, Drop drop) {
    return MakeShared<Placement>(data, source, drop)->Begin();
}

}  // namespace Tolvar::SDK
