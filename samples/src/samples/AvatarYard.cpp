/*
 * Loads a profile and handles two parts of an avatar scene. Each entity view reported as shown is
 * checked for an avatar view and, if it has one, gets a collision sphere and a controller.
 * Separately, flowers are recognised by the start of their entity's name.
 */
#include "samples/AvatarYard.h"

#include "characters/avatar/EntityAvatarView.h"
#include "characters/avatar/EntityAvatarViewController.h"
#include "engine/physics/Shape.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Samples {

void AvatarYard::Describe(TypeBuilder<AvatarYard>& type) {
    type.Name("Samples.AvatarYard").Base<Component>().Field("usesController", &AvatarYard::usesController);
}

void AvatarYard::OnStart() {
    // Subscribed before the load, so that a view shown while the profile loads is handled too.
    if (usesController) SDK::EntityBase::OnEntityVisibility.Add<&AvatarYard::AddController>();
    SDK::Player::Current()->LoadProfile({});
}

void AvatarYard::AddController(SDK::EntityView& view, bool isShown) {
    if (!isShown || !view.Find<SDK::EntityAvatarView>()) return;
    view.GetObject().Add<SphereShape>().SetRadius(0.3f);
    view.GetObject().Add<SDK::EntityAvatarViewController>().Init(*view.Entity(), view.Entity()->EntityData());
}

bool PickFlowers::CanHandle(const SDK::InteractionTarget& target) {
    const Ref<SDK::EntityBase> entity = ConvertTyped(target);
    return entity && entity->Name().starts_with("flowers");
}

void PickFlowers::Interact(SDK::EntityBase& flowers) {
    // The coins come first, because the call needs the view object of the entity that Destroy then
    // removes.
    SDK::PlayerItems::Current()->AddItem(SDK::Item::CoinID(), 100, flowers.ViewGameObject().Get());
    flowers.Destroy();
}

}  // namespace Samples
