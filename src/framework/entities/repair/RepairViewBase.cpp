/*
 * Binds a view component to its entity and holds back its set-up until the profile is loaded.
 */
#include "entities/repair/RepairViewBase.h"

#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void RepairViewBase::Init(EntityBase& entity, const EntityData&) {
    owner = &entity;
    map = entity.GetData<ComponentMapObjectData>();
    if (Player::Active()->Loaded()) return Begin();
    subscriptions.Add<&RepairViewBase::Begin>(Player::OnLoadFinished, this);
}

void RepairViewBase::Begin() {
    // This drops the load listener, so a later load doesn't run the set-up again.
    UnSubscribe();
    if (owner && owner->ViewObject()) SubInit();
}

}  // namespace Tolvar::SDK
