/*
 * Spawns the driver entity, takes hold of it, and shows or removes its view as the vehicle
 * unloads, returns and loads. Creation is indirect: CreateDriverNow asks for the entity, and the
 * creation event leads to Adopt, which alone sets Driver. ShouldBeVisible decides the first state
 * on binding, and also answers the adopted entity's visibility event.
 */
#include "orders/boards/DriverViewController.h"

#include <cmath>

#include "core/enums/ExEnum.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/views/ComponentAnimator.h"
#include "orders/boards/DeliveryController.h"
#include "units/walking/IGreeter.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void DriverViewController::Describe(TypeBuilder<DriverViewController>& type) {
    type.Name("DriverViewController")
        .Base<DeliveryViewPart>()
        .Field("driver", &DriverViewController::driver)
        .Field("driverOffset", &DriverViewController::driverOffset)
        .Field("_vehicle", &DriverViewController::vehicle)
        .Field("createEvent", &DriverViewController::createEvent)
        .Field("spawnDelay", &DriverViewController::spawnDelay)
        .Field("adsEffects", &DriverViewController::adsEffects)
        .Field("ignoreRepairing", &DriverViewController::ignoreRepairing)
        .Field("visibleWithoutRequests", &DriverViewController::visibleWithoutRequests);
}

void DriverViewController::OnBound() {
    Follow(DeliveryController::OnGetAdsBonus, [this] { ShowOff(); });
    if (ExEnum::HasAnyFlags(createEvent, CreateEvent::OnUnload)) {
        subscriptions.Add<&DriverViewController::CreateDriver>(vehicle->OnUnload, this);
    }
    if (ExEnum::HasAnyFlags(createEvent, CreateEvent::OnReturn)) {
        subscriptions.Add<&DriverViewController::CreateDriver>(vehicle->OnReturn, this);
    }
    // Loading removes the driver whatever createEvent says; the flags choose only what brings it
    // back.
    subscriptions.Add<&DriverViewController::RemoveDriver>(vehicle->OnLoad, this);

    DriverData = EntityDatabase::Instance()->Get(driver);
    if (!DriverData) return;
    // An entity that already exists has to be adopted before CreateDriver runs below, or a second
    // driver would be created.
    if (const Ref<EntityBase> existing = owner->Controller()->GetEntity(*DriverData)) Adopt(*existing);
    subscriptions.Add<&DriverViewController::Adopt>(EntityBase::OnEntityCreate, this);
    subscriptions.Add<&DriverViewController::Release>(EntityBase::OnEntityDestroy, this);
    if (ShouldBeVisible()) {
        CreateDriver();
    } else {
        RemoveDriver();
    }
}

bool DriverViewController::ShouldBeVisible() const {
    if (!owner) return false;
    const auto repair = owner->GetData<ComponentRepairableData>();
    return (ignoreRepairing || !repair || !repair->IsBroken()) && (visibleWithoutRequests || owner->IsWaitRequests()) &&
           !vehicle->IsMoving();
}

// The creation event is static and reports other entities too, so only one with this record and
// the board's controller is taken. The first match stays until Release.
void DriverViewController::Adopt(EntityBase& entity) {
    if (Driver || !owner || DriverData != &entity.EntityData() || entity.Controller() != owner->Controller()) return;
    Driver = &entity;
    subscriptions.Add<&DriverViewController::ShouldBeVisible>(entity.OnThisVisibilityConfirm, this);
}

void DriverViewController::Release(EntityBase& entity) {
    if (Driver != &entity) return;
    subscriptions.Remove<&DriverViewController::ShouldBeVisible>(entity.OnThisVisibilityConfirm, this);
    Driver = nullptr;
}

void DriverViewController::CreateDriver() {
    // A delay of 1.2 becomes 2 seconds; zero or less creates the driver within this call.
    if (spawnDelay <= 0) return CreateDriverNow();
    Delay::CallInQueueLate(Bind<&DriverViewController::CreateDriverNow>(this), this,
                           static_cast<int>(std::ceil(spawnDelay)));
}

void DriverViewController::CreateDriverNow() {
    // The result of Create is not used: Driver is filled by Adopt while the creation event runs,
    // which is why it is tested again on the next line.
    if (!Driver && owner) EntityBase::Create(DriverData, DriverPosition(), {.controller = owner->Controller()});
    // A view that is already there ends the call, so a second event brings no second greeting or
    // puff.
    if (!Driver || Driver->ViewObject()) return;
    CreateView();
    if (!Driver->ViewObject()) return;
    if (auto* greeter = dynamic_cast<IGreeter*>(Driver.Get())) greeter->PlayHello();
    Effects::PlayPuff(Driver->Position());
}

void DriverViewController::CreateView() {
    Driver->SetViewObjectWorldPosition(DriverPosition());
    Driver->ViewObjectCreate();
}

void DriverViewController::RemoveDriver() {
    if (!Driver || !Driver->ViewObject()) return;
    // The puff comes before the view goes. Driver stays set, so the next CreateDriver reuses the
    // entity.
    Effects::PlayPuff(Driver->Position());
    Driver->ViewObjectDestroy();
}

void DriverViewController::ShowOff() {
    // An entity without animator data skips the whole show, including the camera move.
    const auto animator = Driver ? Driver->GetData<ComponentAnimatorData>() : nullptr;
    if (!animator) return;
    CreateView();
    if (auto* greeter = dynamic_cast<IGreeter*>(Driver.Get())) greeter->StopMoving();
    if (const Ref<GameCamera>& camera = GameCamera::Instance()) {
        camera->Show(Driver->Position());
        camera->Zoom(ZoomLevel::Close);
    }
    animator->SetTrigger(adsEffects);
}

}  // namespace Tolvar::SDK
