/*
 * Loads targetScene when the current player selects the map object, provided that conditionLevel
 * is absent or unlocked. Init and Deinit mirror each other: the subscriptions made in the first
 * are removed in the second.
 */
#include "game/travel/EntitySceneTeleport.h"

#include "entities/map/ComponentMapObject.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

void EntitySceneTeleport::Describe(TypeBuilder<EntitySceneTeleport>& type) {
    type.Name("EntitySceneTeleport")
        .Base<EntityBase>()
        .Field("targetScene", &EntitySceneTeleport::targetScene)
        .Field("conditionLevel", &EntitySceneTeleport::conditionLevel)
        .Operation("SwapScene", &EntitySceneTeleport::SwapScene);
}

void EntitySceneTeleport::Init() {
    EntityBase::Init();
    if (conditionLevel) conditionLevel->Init(Ref<Tracked>(Player()));
    GetData<ComponentMapObjectData>()->OnSelectFirst.Add<&EntitySceneTeleport::OnOnSelectFirst>(this);
}

void EntitySceneTeleport::Deinit() {
    EntityBase::Deinit();
    if (conditionLevel) conditionLevel->Unsubscribe();
    GetData<ComponentMapObjectData>()->OnSelectFirst.Remove<&EntitySceneTeleport::OnOnSelectFirst>(this);
}

// Returns true only if the trip was requested. A missing condition counts as met, but a selection
// by someone other than the current player is refused in either case.
bool EntitySceneTeleport::OnOnSelectFirst(bool isCurrentPlayer) {
    if ((conditionLevel && !conditionLevel->IsUnlocked(true)) || !isCurrentPlayer) return false;
    SwapScene();
    return true;
}

void EntitySceneTeleport::SwapScene() const { PlayerSceneManager::Load(targetScene); }

}  // namespace Tolvar::SDK
