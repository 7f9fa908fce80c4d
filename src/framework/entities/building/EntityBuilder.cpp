/*
 * Takes a building from the player's drag through payment and construction time to the final tap
 * that creates the real entity. The end of the drag leads to `BuildTimerStart` or `PayDecline`;
 * once paid, `StartPaid` queues a job for the construction time or builds at once. When the job
 * ends, `OnStateChanged` sets `isTimeOver`, and only then does `OnSelect` accept a tap.
 * `DoOnSelect` leaves the rest to the tent if there is one, and otherwise calls `BuiltEntity`
 * itself. The temporary flag separates a builder still being placed from one that is paid for.
 */
#include "entities/building/EntityBuilder.h"

#include "core/config/IconManager.h"
#include "core/data/JSONHelper.h"
#include "core/extensions/ExVectors.h"
#include "core/runtime/AudioController.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "entities/base/EntityAction.h"
#include "entities/building/BuildPrompts.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> EntityBuilder::OnGlobalPlaced, EntityBuilder::OnGlobalPurchased,
    EntityBuilder::OnGlobalUnpack;
constinit StaticEvent<bool(const EntityData&, Vec3)> EntityBuilder::OnStartBuild;
constinit StaticEvent<EntityBase&, bool> EntityBuilder::OnGlobalConfirm, EntityBuilder::OnGlobalBuilt;

void EntityBuilder::Describe(TypeBuilder<EntityBuilder>& type) {
    type.Name("Tolvar.SDK.EntityBuilder")
        .Base<EntityBase>()
        .Field("soundOnUnpack", &EntityBuilder::soundOnUnpack)
        .Field("soundOnUnpackDelay", &EntityBuilder::soundOnUnpackDelay);
}

// Creation ------------------------------------------------------------------------------------------------------------

Ref<EntityData> EntityBuilder::DatabaseEntry() {
    const auto records = EntityDatabase::Instance()->GetByBehaviour<EntityBuilder>();
    if (records.empty()) Log::Error("Can't find object with EntityBuilder behaviour in the database!");
    return records.empty() ? nullptr : records.front();
}

void EntityBuilder::Init() {
    EntityBase::Init();
    // Temporary means not yet paid for, which is what `IsSet` reads. `StartPaid`, `CreateStatic`
    // and `Deserialize` clear the flag.
    SetTemporary(true);
    jobs = GetData<ComponentJobQueueData>();
    GetData<ComponentMapObjectData>()->OnSelectFirst.Add<&EntityBuilder::OnSelect>(this);
}

Ref<EntityBuilder> EntityBuilder::CreateFor(const Ref<SDK::EntityData>& kind, Vec3 position) {
    // The builder stays incomplete, so that quests and the population don't count it as the finished building.
    const Ref<EntityBuilder> builder =
        static_cast<EntityBuilder*>(Create(DatabaseEntry(), position, {.isComplete = false}).Get());
    if (builder) builder->ApplyEntity(kind);
    return builder;
}

// Makes the builder pass for the building by taking over its record, shop offer and footprint. The
// offer is a copy, so `StartPaid` can clear its rewards without touching the shop's record.
// Without an offer `pack` stays empty and `BuildTime` is 0.
void EntityBuilder::ApplyEntity(const Ref<SDK::EntityData>& building) {
    kind = building;
    SetEntityData(kind);
    if (const EntityBuildData* const offer = kind->GetData<ComponentShopData>()->GetPack(Player())) pack = *offer;
    const auto footprint = kind->GetData<ComponentMapObjectData>();
    const auto map = GetData<ComponentMapObjectData>();
    map->SetMapSize(footprint->WorldSize());
    map->UseSettings(footprint->Settings());
}

Ref<EntityBuilder> EntityBuilder::CreateDraggable(const Ref<SDK::EntityData>& kind, Source source,
                                                  PlacementDrag::Drop drop) {
    const Ref<EntityBuilder> builder = CreateFor(kind, PlacementDrag::PlaceUnderPointer(*kind));
    if (!builder) return nullptr;
    if (!builder->pack) Log::Error("Object {} does not have a shop pack, yet was created!", kind->Name());
    builder->ViewObjectCreate();
    builder->OnPlaced.Raise();
    OnGlobalPlaced.Raise(*builder);
    const Action<> confirm =
        EntityAction(*builder, [builder, source](EntityBase&) { builder->BuildTimerStart(source); });
    const Action<> cancel = EntityAction(*builder, [builder](EntityBase&) { builder->PayDecline(); });
    // A refused drag calls neither action, so nothing else would remove the builder.
    if (!PlacementDrag::Start(*builder, drop, confirm, cancel)) builder->Destroy();
    // The drag may already have ended inside `Start`, and its actions can destroy the builder, as
    // `PayDecline` does.
    return builder && !builder->IsDestroyed() ? builder : nullptr;
}

Ref<EntityBuilder> EntityBuilder::CreateStatic(const Ref<SDK::EntityData>& kind, Vec3 position, Snap snap) {
    if (snap == Snap::ToGrid) {
        position =
            Map::SnapToNavGrid(position, ExVectors::CeilXZ(kind->GetData<ComponentMapObjectData>()->Size()), false);
    }
    const Ref<EntityBuilder> builder = CreateFor(kind, position);
    if (!builder) return nullptr;
    builder->SetTemporary(false);
    // The substitute offer has a time of 1, so `BuildTime` is above zero and `BuiltEntity` later
    // skips the drag steps for buildings without construction time.
    if (!builder->pack) {
        Log::Warning("Building entity that does not have a Shop Pack!");
        builder->pack.emplace();
        builder->pack->time = 1;
        builder->pack->Item = {Item::Coin(), 1};
    }
    builder->ViewObjectCreate();
    // The job exists only to be finished by the next call: leaving the state PRODUCE is what sets
    // `isTimeOver` and makes the tent ready for the tap.
    builder->jobs->AddJob(0);
    builder->BuildTimerComplete();
    return builder;
}

// Starting ------------------------------------------------------------------------------------------------------------

void EntityBuilder::BuildTimerStart(Source source) {
    if (!kind) {
        Log::Error("Can't start constuction. Entity is not assigned!");
        return Destroy();
    }
    // A second start would charge the player again.
    if (IsSet()) return Log::Warning("Trying to set build timer even though it's already set.");
    if (!OnStartBuild.AllOr(true, *kind, Position())) return Destroy();
    // With nothing to charge, the payment is skipped but the source is kept, so a free building
    // from the shop still raises `OnGlobalPurchased`.
    if (source == Source::Storage || !pack || !pack->Item.data) return StartPaid(source);
    Payment::Pay(*pack->Item.AsItem(), EntityAction(*this, [this](EntityBase&) { StartPaid(Source::Shop); }),
                 EntityAction(*this, [this](EntityBase&) { PayDecline(); }), paymentTag, ViewGameObject().Get());
}

void EntityBuilder::StartPaid(Source source) {
    // `BuiltEntity` destroys the builder, yet the last event below still passes it on. This
    // reference keeps it alive until then.
    const Shared self(this);
    if (source == Source::Shop) {
        OnGlobalPurchased.Raise(*this);
    } else {
        Controller()->RemoveEntityFromStorage(*kind);
        // `BuiltEntity` grants whatever rewards are left in `pack`. Clearing them keeps a building
        // from paying out again each time it is stored and placed.
        if (pack) pack->Rewards.clear();
    }
    // Has to come before the view is created again, because `ViewObjectInstantiate` chooses
    // between the building and the tent by this flag.
    SetTemporary(false);
    // An offer with a time of 30 queues a job of 30 when bought, but the same building from
    // storage skips the job and is built below.
    const bool takesTime = source == Source::Shop && BuildTime() > 0;
    if (takesTime) {
        ViewObjectDestroy();
        ViewObjectCreate();
        jobs->AddJob(BuildTime());
    }
    confirmed.Raise(true);
    if (!takesTime) BuiltEntity(Tent::Goes);
    OnGlobalConfirm.Raise(*this, true);
}

void EntityBuilder::PayDecline() {
    confirmed.Raise(false);
    OnGlobalConfirm.Raise(*this, false);
    // A building without construction time would have been built together with its confirmation,
    // so its refusal is reported by both pairs of events. With a time of 30, only the confirm
    // events are raised.
    if (BuildTime() <= 0) {
        OnBuilt.Raise(false);
        OnGlobalBuilt.Raise(*this, false);
    }
    Destroy();
}

// The timer -----------------------------------------------------------------------------------------------------------

void EntityBuilder::BuildTimerComplete() {
    // Ending the job leads to `OnStateChanged`. Without a job nothing happens, so `BuiltEntity`
    // can call this even when the time is long over.
    if (jobs->GotJob()) jobs->DoCurrentJob();
}

// The job queue leaves the state PRODUCE when its only job ends.
EntityState EntityBuilder::OnStateChanged(EntityState newState) {
    // Only leaving PRODUCE counts as the end of construction; other changes pass through as they
    // are. The builder then rests in IDLE, whatever state was asked for.
    if (CurrentEntityState() != EntityState::PRODUCE || newState == EntityState::PRODUCE) return newState;
    SetTimeOver(true);
    return EntityState::IDLE;
}

void EntityBuilder::SetTimeOver(bool value) {
    // The flag is stored even without a tent, since the time can run out while no view exists.
    // `OnViewEnable` passes it on later.
    isTimeOver = value;
    if (!tentView) return;
    tentView->SetComplete(value);
    ShowBubbles();
}

PushNotifications::Messages EntityBuilder::PushMessage() const {
    if (!kind || !jobs->GotJob()) return {};
    return BuildPrompts::NotifyWhenFinished(*kind, jobs->Timer());
}

// Opening -------------------------------------------------------------------------------------------------------------

ItemList EntityBuilder::FinalizePrice() const {
    // Empty once the price is paid, so both the prompt and the bubble disappear with the payment.
    return pack && !isFinalizePaid ? ItemLight::AsItems(pack->FinalizePrice) : ItemList();
}

bool EntityBuilder::OnSelect(bool isOwn) {
    if (!isOwn || !isTimeOver) return false;
    if (const ItemList price = FinalizePrice(); !price.empty()) {
        BuildPrompts::AskForFinalizePrice(price, {}, EntityAction(*this, [this](EntityBase&) { PayAndOpen(); }));
    } else {
        DoOnSelect();
    }
    return true;
}

void EntityBuilder::PayAndOpen() {
    // The empty third action means that a failed payment changes nothing: the tent stays closed
    // and can be tapped again.
    Payment::Pay(FinalizePrice(), EntityAction(*this, [this](EntityBase&) { DoOnSelect(); }), {}, paymentTag,
                 ViewGameObject().Get());
}

void EntityBuilder::DoOnSelect() {
    // Stops further taps while the tent opens. This flag isn't saved, but `isFinalizePaid` is, so
    // after a reload the player can tap again without paying twice.
    if (std::exchange(isOpening, true)) return;
    isFinalizePaid = true;
    ShowBubbles();
    GetData<ComponentMapObjectData>()->SetDraggable(false);
    if (!soundOnUnpack.empty()) {
        // The action has no owner and holds its own copy of the name, because the builder may be
        // gone before the delay ends.
        Delay::CallIn(Action<>(nullptr, [sound = soundOnUnpack] { AudioController::Play(sound); }), soundOnUnpackDelay);
    }
    OnGlobalUnpack.Raise(*this);
    // Read before the event, because a listener may call `Build`, and losing the view clears
    // `tentView`.
    const bool waitsForTent = static_cast<bool>(tentView);
    finalClick.Raise();
    if (!waitsForTent) BuiltEntity(Tent::Goes);
}

void EntityBuilder::BuiltEntity(Tent tent) {
    if (IsDestroyed()) return;
    // `kind`, `pack` and the events are still used after `Destroy`, so the builder has to outlive
    // it.
    const Shared self(this);
    BuildTimerComplete();
    const Vec3 position = Position();
    const bool isFlipped = GetData<ComponentMapObjectData>()->IsFlipped();
    // The builder goes first, so that the building isn't counted twice.
    Destroy({.removeView = tent == Tent::Goes});

    // Created incomplete, so that the `SetComplete` below is a real change of state.
    const Ref<EntityBase> building = Create(kind, position, {.controller = Controller(), .isComplete = false});
    const auto map = building->GetData<ComponentMapObjectData>();
    building->SetComplete(true);
    building->OnBuild();
    map->SetFlipped(isFlipped);
    building->ViewObjectCreate();
    // A building without construction time comes straight from the player's hand, so its new view
    // runs through a whole drag at once, with the selection skipped to its end.
    if (const Ref<MapObject> object = map->GetMapObject(); object && BuildTime() <= 0) {
        object->OnDragStart();
        object->SelectSkipToEnd();
        object->OnDragEnd();
    }
    if (pack) {
        PlayerItems::Current()->AddItems(ItemLight::AsItems(pack->Rewards), building->ViewGameObject().Get(),
                                         ProcessMethod::NoCheck);
    }
    OnBuilt.Raise(true);
    OnGlobalBuilt.Raise(*building, true);
}

// The view ------------------------------------------------------------------------------------------------------------

// While the builder is being dragged, the player sees the building itself.
Ref<SceneObject> EntityBuilder::ViewObjectInstantiate(const SDK::EntityData& shown) {
    // `EntityDataActual` is the builder's own record, while `shown` follows the effective record,
    // which `ApplyEntity` set to the building.
    return EntityBase::ViewObjectInstantiate(IsSet() ? EntityDataActual() : shown);
}

void EntityBuilder::OnViewEnable() {
    // Stays null if the view has no tent, as when it is the building's own; `DoOnSelect` then
    // builds without waiting for an animation.
    tentView = ViewGameObject()->Find<BuilderTentViewController>();
    if (tentView && kind) tentView->SetSize(kind->GetData<ComponentMapObjectData>()->WorldSize());
    SetTimeOver(isTimeOver);
}

void EntityBuilder::ShowBubbles() {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*this);
    if (!node) return;
    // Marks a finished building that still costs something to open. `DoOnSelect` calls this again
    // after setting `isFinalizePaid`, which removes the icon.
    if (isTimeOver && !FinalizePrice().empty()) {
        ExBubbleIcon::Icon(node->GroupAdd("wip"), IconManager::Get(Icons::wip), BubbleType::Drop);
    } else {
        node->GroupRemove("wip");
    }
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityBuilder::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    saved->Set("bld", kind ? kind->ID() : -1);
    if (isFinalizePaid) saved->Set("fin", true);
    return saved;
}

void EntityBuilder::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    const Ref<SDK::EntityData> building = EntityDatabase::Instance()->Get(JSONHelper::Get(saved, "bld", -1));
    // Without a record, or with the builder's own, there is nothing to build.
    if (!building || building == &EntityDataActual()) return Destroy();
    ApplyEntity(building);
    // `Init` marked the builder temporary, but a restored one counts as paid for.
    SetTemporary(false);
    isFinalizePaid = JSONHelper::Get(saved, "fin", false);
    // The flag itself isn't saved but derived: no job left means that the time is over.
    // `isFinalizePaid` must be read first, since the bubble depends on it.
    SetTimeOver(!jobs->GotJob());
}

}  // namespace Tolvar::SDK
