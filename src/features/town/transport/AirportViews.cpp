/*
 * Shows the airport's flights: one controller moves the plane and runs its propellers, the other
 * drives it from the entity's events. A send flies the plane along pathOut; the timer's end, a
 * speed-up or a repair puts it at the start of pathIn. When that path ends, the plane is marked as
 * parked and OnReturn shows a bubble, whose tap releases the tourists. Once they have spawned, the
 * entity starts the next flight.
 */
#include "town/transport/AirportViews.h"

#include "core/config/IconManager.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/particles/Particles.h"
#include "engine/time/Time.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/ComponentRepairable.h"
#include "gui/toasts/SoaringText.h"
#include "player/profile/Player.h"
#include "presentation/animators/WiggleObject.h"
#include "presentation/tweeners/Rotator.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/UIAirplane.h"
#include "town/visitors/TouristsSpawner.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void AirplaneViewController::Describe(TypeBuilder<AirplaneViewController>& type) {
    type.Name("AirplaneViewController")
        .Base<VehicleViewController>()
        .Field("propellers", &AirplaneViewController::propellers)
        .Field("pathOut", &AirplaneViewController::pathOut)
        .Field("pathIn", &AirplaneViewController::pathIn)
        .Field("wiggleObject", &AirplaneViewController::wiggleObject)
        .Property("isAvailable", &AirplaneViewController::isAvailable);
}

void AirplaneViewController::OnCreate() {
    VehicleViewController::OnCreate();
    for (Propeller& propeller : propellers) {
        // The designed speed and emission rate are kept here because SetPower overwrites the live
        // values with shares of them.
        propeller.RotationFullSpeed = propeller.Rotator->RotationSpeed;
        propeller.EmissionRate = propeller.Particles->Rate();
        propeller.Rotator->SetEnabled(false);
        propeller.Particles->Stop();
        propeller.Particles->Clear();
        propeller.Particles->GetObject().SetActive(false);
    }
}

void AirplaneViewController::Summon() {
    if (!pathIn) return;
    VehicleController::Warp(*this, *pathIn);
    VehicleController::StartPath(*this, *pathIn);
}

void AirplaneViewController::Send() {
    if (pathOut) VehicleController::StartPath(*this, *pathOut);
}

void AirplaneViewController::PutInEndPoint() {
    isParking = false;
    if (!pathOut || pathOut->Points().empty() || !pathOut->Points().back().Target) return;
    Pos = pathOut->Points().back().Target->Position();
    UpdatePosition(true);
}

void AirplaneViewController::StartPath(VehicleViewController& vehicle, VehiclePath& route) {
    // Calls about other vehicles are ignored. Parking ends before the base starts the move, so
    // isAvailable is already false by then.
    if (&vehicle != this) return;
    SetParking(false);
    // Spinning up and spinning down share propellersRoutine, so that starting one replaces the
    // other and they don't both set the power.
    Restart(propellersRoutine, SpinUp());
    VehicleViewController::StartPath(vehicle, route);
}

void AirplaneViewController::StopPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    VehicleViewController::StopPath(vehicle, route);
    Restart(propellersRoutine, SpinDown());
    // Only the end of the way in counts as a landing. Parking is set before OnReturn, because the
    // bubble shown by its listener leads to OnSelect, which asks isAvailable.
    if (pathIn != &route) return;
    SetParking(true);
    OnReturn.Raise();
}

void AirplaneViewController::SetParking(bool isOn) {
    isParking = isOn;
    if (wiggleObject) wiggleObject->ToggleWiggle(isOn);
}

void AirplaneViewController::SetPower(double share) const {
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->RotationSpeed = propeller.RotationFullSpeed * static_cast<float>(share);
        propeller.Particles->SetRate(propeller.EmissionRate * static_cast<float>(share));
    }
}

Routine<> AirplaneViewController::SpinUp() {
    constexpr double IdlePower = 0.3, PowerPerSecond = 0.1, Duration = 2.7;
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->SetEnabled(true);
        propeller.Particles->GetObject().SetActive(true);
        propeller.Particles->Play();
    }
    // The power climbs from 0.3 to about 0.3 + 2.7 * 0.1 = 0.57, then jumps to 1 after the loop.
    for (const double start = Time::Now(); Time::Now() - start < Duration;) {
        SetPower(IdlePower + (Time::Now() - start) * PowerPerSecond);
        co_await Frame();
    }
    SetPower(1);
}

Routine<> AirplaneViewController::SpinDown() {
    constexpr double SecondsToStandstill = 3, Duration = 2.9, SettleSeconds = 0.5;
    // The loop ends after 2.9 of the 3 seconds, at a power of about 1 - 2.9 / 3 = 0.03, so the
    // share stays above zero.
    for (const double start = Time::Now(); Time::Now() - start < Duration;) {
        SetPower(1 - (Time::Now() - start) / SecondsToStandstill);
        co_await Frame();
    }
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->SetEnabled(false);
        propeller.Particles->Stop();
    }
    // Particles already in the air get half a second before their objects are switched off.
    co_await Seconds(SettleSeconds);
    for (const Propeller& propeller : propellers) propeller.Particles->GetObject().SetActive(false);
}

// AirportViewController -----------------------------------------------------------------------------------------------

void AirportViewController::Describe(TypeBuilder<AirportViewController>& type) {
    type.Name("AirportViewController")
        .Base<Component>()
        .Field("comingBackTag", &AirportViewController::comingBackTag)
        .Field("unavailibaleSpawn", &AirportViewController::unavailibaleSpawn)
        .Field("vehicle", &AirportViewController::vehicle);
}

void AirportViewController::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityAirport*>(&entity);
    // Nothing is subscribed unless both the airport and the plane exist, so the handlers can use
    // `vehicle` unchecked.
    if (!owner || !vehicle) return;
    if (const auto map = owner->GetData<ComponentMapObjectData>()) {
        map->SetDraggable(false);
        subscriptions.Add<&AirportViewController::OnSelect>(map->OnSelectFirst, this);
    }
    subscriptions.Add<&AirportViewController::SpeedUp>(owner->OnSpeedUp, this);
    subscriptions.Add<&AirportViewController::Summon>(owner->OnTimerEnd, this);
    subscriptions.Add(owner->OnSend, this, [this] { vehicle->Send(); });
    // OnRepaired isn't tied to one entity, hence the comparison with the owner.
    subscriptions.Add(ComponentRepairable::OnRepaired, this, [this](EntityBase& repaired) {
        if (owner.Get() == &repaired) Summon();
    });
    subscriptions.Add<&AirportViewController::ShowBubble>(vehicle->OnReturn, this);
    // With a broken airport or a running flight, the plane has to be away when the view appears.
    if (!owner->IsRepaired() || owner->ArriveTime.IsRunning()) vehicle->PutInEndPoint();
}

void AirportViewController::Summon() { vehicle->Summon(); }

void AirportViewController::SpeedUp() {
    // The approach has to start first, so that the speed-up applies to it.
    Summon();
    VehicleController::SpeedUp(*vehicle);
}

bool AirportViewController::OnSelect(bool isCurrentPlayer) {
    constexpr float ToastSeconds = 2.5f;
    if (!isCurrentPlayer || !owner || !owner->IsRepaired()) return true;
    const Ref<TouristsSpawner>& spawner = TouristsSpawner::Instance();
    // The order matters: a running flight opens the window, a plane that isn't parked yet gives a
    // toast, and only a parked one lets tourists out, provided that the spawner allows it.
    if (owner->ArriveTime.IsRunning()) {
        EntityWindowBase::OpenFor<UIAirplane>(owner);
    } else if (!vehicle->isAvailable()) {
        SoaringText::Show(Language::Get(comingBackTag), ToastSeconds);
    } else if (spawner && spawner->CanSpawn()) {
        HideBubble();
        // Cleared before spawning, because the end of spawning makes EntityAirport::Send set a new
        // arrival time, which a later reset could wipe.
        owner->ArriveTime = {};
        spawner->SpawnTourists();
    } else {
        SoaringText::Show(Language::Get(unavailibaleSpawn), ToastSeconds);
    }
    return true;
}

void AirportViewController::ShowBubble() {
    const Ref<BubbleNode> node =
        owner && owner->Player() == Player::Current() ? Bubbles::GetBubbleNode(*owner) : nullptr;
    if (!node) return;
    const Ref<BubbleIcon> bubble = ExBubbleIcon::Icon(node->GroupAdd(BubbleGroupKey), IconManager::Get(Icons::citizen));
    // A tap on the bubble takes the same path as one on the building, so the plane's state is
    // checked again.
    if (bubble) ExBubbleButton::AddOnClick(*bubble, Action<>(this, [this] { OnSelect(true); }));
}

void AirportViewController::HideBubble() {
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*owner)) node->GroupRemove(BubbleGroupKey);
}

}  // namespace Tolvar::SDK
