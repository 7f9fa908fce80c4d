/*
 * Waits for the end of a profile load and then has each entity of the active collection create its
 * view in a single pass. Both the event and the check in OnEnable go through the same delayed
 * call.
 */
#include "game/boot/InstantViewObjectsLoading.h"

#include "core/runtime/Delay.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void InstantViewObjectsLoading::Describe(TypeBuilder<InstantViewObjectsLoading>& type) {
    type.Name("Tolvar.SDK.InstantViewObjectsLoading").Base<Component>();
}

void InstantViewObjectsLoading::OnEnable() {
    Player::OnLoadFinished.Add<&InstantViewObjectsLoading::CreateViewsSoon>(this);
    const Ref<Player>& player = Player::Current();
    // The profile may have loaded before this was enabled, and then the event is already over.
    if (player && player->LoadingPhase() >= Player::LoadPhase::AfterLoad) CreateViewsSoon();
}

void InstantViewObjectsLoading::OnDisable() {
    Player::OnLoadFinished.Remove<&InstantViewObjectsLoading::CreateViewsSoon>(this);
}

void InstantViewObjectsLoading::CreateViewsSoon() { Delay::Call(Bind<&InstantViewObjectsLoading::CreateViews>(this)); }

void InstantViewObjectsLoading::CreateViews() {
    // Loops over a copy, so the loop stays valid if creating a view adds or removes entities.
    for (const Shared<EntityBase>& entity : std::vector(PlayerEntities::Active()->GetEntities())) {
        entity->ViewObjectCreate();
    }
}

}  // namespace Tolvar::SDK
