/*
 * Binds two kinds of map entity to game events: one shows a fixed camera target when its map
 * object is selected, the other takes its quest after loading.
 */
#include "town/buildings/SmallEntities.h"

#include "entities/map/ComponentMapObject.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void EntityCameraMover::Describe(TypeBuilder<EntityCameraMover>& type) {
    type.Base<EntityBase>().Field("CameraTarget", &EntityCameraMover::CameraTarget);
}

void EntityCameraMover::Init() {
    EntityBase::Init();
    if (const Ref<ComponentMapObjectData> map = GetData<ComponentMapObjectData>()) {
        subscriptions.Add<&EntityCameraMover::MoveCamera>(map->OnSelectFirst, this);
    }
}

bool EntityCameraMover::MoveCamera() {
    if (GameCamera::Instance()) GameCamera::Instance()->Show(CameraTarget);
    return false;
}

void EntityCutsceneSheep::AfterDeserialize(const Shared<JsonObject>& saved) {
    EntityCitizen::AfterDeserialize(saved);
    // In any other state, or while the view or the loaded player is still missing, loading passes
    // without taking the quest.
    if (ViewObject() && !IsInitializing() && CurrentEntityState() == EntityState::QUEST && Player()->IsLoaded())
        TakeQuest();
}

}  // namespace Tolvar::SDK
