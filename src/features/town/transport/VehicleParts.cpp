/*
 * Makes the parts of a vehicle's view follow its driving. The events of VehicleController are
 * static and report every vehicle, so each handler first checks that the vehicle or route is its
 * own. VehicleMaterialSwapper doesn't use them: it is called through IVehicleMoveReactor. A
 * Carriage also listens for completed requests, and goes from Idle to Loaded when its slot is
 * filled, to Moving on departure and back to Idle at the end.
 */
#include "town/transport/VehicleParts.h"

#include <algorithm>

#include "engine/animation/StateAnimator.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "orders/boards/DeliveryController.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

void Carriage::Describe(TypeBuilder<Carriage>& type) {
    type.Name("Carriage")
        .Base<DeliveryViewPart>()
        .Field("animator", &Carriage::animator)
        .Field("gold", &Carriage::gold)
        .Field("soundPutGood", &Carriage::soundPutGood)
        .Field("vehicle", &Carriage::vehicle)
        .Field("modeSwitcher", &Carriage::modeSwitcher);
}

void Carriage::OnBound() {
    const auto all = owner->ViewGameObject()->FindAllBelow<Carriage>(Search::All);
    // The place among the view's carriages is the slot: the third carriage found gets index 2.
    questIndex = static_cast<size_t>(std::ranges::find(all, this, &Ref<Carriage>::Get) - all.begin());
    subscriptions.Add<&Carriage::OnRequestComplete>(DeliveryController::OnRequestComplete, this);
    subscriptions.Add<&Carriage::OnVehicleStart>(VehicleController::OnStart, this);
    subscriptions.Add<&Carriage::OnVehicleFinished>(VehicleController::OnFinished, this);
}

void Carriage::Show(EntityDelivery& board, size_t slot) {
    Init(board, board.EntityData());
    // Set after Init, so that the slot wins over the place that OnBound works out from the view.
    questIndex = slot;
    if (modeSwitcher) modeSwitcher->SetMode(Mode::Idle);
}

void Carriage::OnRequestComplete(EntityDelivery& board, QuestInfo& request) {
    // The event reports requests of all boards. The range check comes before the lookup, because a
    // view can have more carriages than its board has requests.
    if (owner != &board || questIndex >= board.Requests.size() || board.Requests[questIndex].Get() != &request) return;
    if (!soundPutGood.empty()) Sound::Play(soundPutGood);
    if (modeSwitcher) modeSwitcher->SetMode(Mode::Loaded);
}

void Carriage::OnVehicleStart(VehicleViewController& started) {
    if (vehicle != &started || !modeSwitcher) return;
    // The mode must be read before it becomes Moving. A loaded carriage keeps its animation
    // running, while any other starts afresh.
    if (modeSwitcher->Mode() != static_cast<int>(Mode::Loaded)) RestartAnimator();
    modeSwitcher->SetMode(Mode::Moving);
    // This comes after the restart, which sets "OnSpeed" to 0.
    if (animator) animator->SetFloat("OnSpeed", 1);
}

void Carriage::OnVehicleFinished(VehicleViewController& finished) {
    if (vehicle != &finished || !modeSwitcher) return;
    RestartAnimator();
    modeSwitcher->SetMode(Mode::Idle);
}

void Carriage::RestartAnimator() const {
    // An animator that is switched off is left alone, since the steps below would switch it on.
    if (!animator || !animator->IsActiveAndEnabled()) return;
    animator->SetFloat("OnSpeed", 0);
    // Switching the animator off and on takes it back to its start. Advancing by zero then applies
    // that state without letting time pass.
    animator->SetEnabled(false);
    animator->SetEnabled(true);
    animator->Advance(0);
}

// VehicleMaterialSwapper ----------------------------------------------------------------------------------------------

void VehicleMaterialSwapper::Describe(TypeBuilder<VehicleMaterialSwapper>& type) {
    type.Name("VehicleMaterialSwapper")
        .Base<Component>()
        .Field("MaterialMoving", &VehicleMaterialSwapper::MaterialMoving)
        .Field("MaterialIdle", &VehicleMaterialSwapper::MaterialIdle)
        .Field("Renderers", &VehicleMaterialSwapper::Renderers);
}

void VehicleMaterialSwapper::Apply(const Ref<Material>& material) const {
    for (const Ref<SpriteView>& sprite : Renderers) {
        // Empty entries in the list are skipped.
        if (sprite) sprite->SetMaterial(material);
    }
}

// VehicleViewControllerAnimator ---------------------------------------------------------------------------------------

void VehicleViewControllerAnimator::Describe(TypeBuilder<VehicleViewControllerAnimator>& type) {
    type.Name("VehicleViewControllerAnimator")
        .Base<DeliveryViewPart>()
        .Field("modeSwitcher", &VehicleViewControllerAnimator::modeSwitcher);
}

void VehicleViewControllerAnimator::OnBound() {
    const auto vehicle = owner->GetViewComponentInChildren<VehicleViewController>();
    // Builds a handler for one mode. The handler copies `vehicle` and `mode`, because these locals
    // are gone by the time an event arrives.
    const auto switchTo = [&](int mode) {
        return [this, vehicle, mode](VehicleViewController& reported) {
            if (vehicle == &reported && modeSwitcher) modeSwitcher->SetMode(mode);
        };
    };
    subscriptions.Add(VehicleController::OnStart, this, switchTo(1));
    subscriptions.Add(VehicleController::OnFinished, this, switchTo(0));
}

// VehicleSound --------------------------------------------------------------------------------------------------------

void VehicleSound::Describe(TypeBuilder<VehicleSound>& type) {
    type.Name("VehicleSound")
        .Base<Component>()
        .Field("audioClip", &VehicleSound::audioClip)
        .Field("path", &VehicleSound::path)
        .Field("volume", &VehicleSound::volume);
}

void VehicleSound::OnCreate() { VehicleController::OnStart.Add<&VehicleSound::OnVehicleStart>(this); }

// Only the route is compared, so the vehicle itself doesn't matter. The sound is attached to this
// component's object.
void VehicleSound::OnVehicleStart(VehicleViewController&, VehiclePath& route) {
    if (path == &route && !audioClip.empty()) Sound::Play(audioClip, {.volume = volume, .parent = &GetObject()});
}

}  // namespace Tolvar::SDK
