#include "town/zoo/ZooPlaceholders.h"

#include "entities/map/ComponentMapObject.h"
#include "gui/toasts/SoaringText.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void EntityZoo::Describe(TypeBuilder<EntityZoo>& type) {
    type.Name("EntityZoo").Base<EntityBase>().Field("zooLevel", &EntityZoo::zooLevel);
}

void EntityZoo::Init() {
    EntityBase::Init();
    const Ref<ComponentMapObjectData> footprint = GetData<ComponentMapObjectData>();
    footprint->SetDraggable(false);
    footprint->OnSelectFirst.Add<&EntityZoo::OnTap>(this);
    SDK::Player::OnLevelUp.Add<&EntityZoo::Start>(this);
}

bool EntityZoo::IsZooOpen() const { return Player()->Level() >= zooLevel; }

void EntityZoo::Start() {
    if (!IsDestroyed() && IsZooOpen()) Destroy();
}

Ref<SceneObject> EntityZoo::ViewObjectInstantiate(const SDK::EntityData& shown) {
    return IsZooOpen() ? nullptr : EntityBase::ViewObjectInstantiate(shown);
}

bool EntityZoo::OnTap(bool isOwn) {
    if (isOwn) SoaringText::Show(zooLevel, 0);
    return false;
}

}  // namespace Tolvar::SDK
