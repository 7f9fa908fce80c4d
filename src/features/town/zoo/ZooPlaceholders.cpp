/*
 * Runs two map entities that tell the player which level is needed. The zoo sign removes itself
 * once the player's level reaches zooLevel, and the zebra answers a tap with the airport's level
 * while it is BROKEN. Both connect their OnTap to the footprint's first selection in Init.
 */
#include "town/zoo/ZooPlaceholders.h"

#include "engine/animation/StateAnimator.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "player/profile/Player.h"
#include "town/transport/EntityAirport.h"

namespace Tolvar::SDK {

namespace {

constexpr float SecondsOfLevelToast = 2.5f;

}  // namespace

void EntityZoo::Describe(TypeBuilder<EntityZoo>& type) {
    type.Name("EntityZoo").Base<EntityBase>().Field("zooLevel", &EntityZoo::zooLevel);
}

void EntityZoo::Init() {
    EntityBase::Init();
    const Ref<ComponentMapObjectData> footprint = GetData<ComponentMapObjectData>();
    footprint->SetDraggable(false);
    footprint->OnSelectFirst.Add<&EntityZoo::OnTap>(this);
    // Start is also the level-up handler, so the sign tests its level again after each one.
    SDK::Player::OnLevelUp.Add<&EntityZoo::Start>(this);
}

// The limit itself counts as open: with the default of 8, level 7 keeps the sign and level 8
// removes it.
bool EntityZoo::IsZooOpen() const { return Player()->Level() >= zooLevel; }

void EntityZoo::Start() {
    if (!IsDestroyed() && IsZooOpen()) Destroy();
}

Ref<SceneObject> EntityZoo::ViewObjectInstantiate(const SDK::EntityData& shown) {
    // With the zoo already open the sign gets no view, so it does not appear before Start destroys
    // it.
    return IsZooOpen() ? nullptr : EntityBase::ViewObjectInstantiate(shown);
}

bool EntityZoo::OnTap(bool isOwn) {
    if (isOwn) SoaringText::Show(zooLevel, SecondsOfLevelToast);
    return false;
}

// EntityZebra ---------------------------------------------------------------------------------------------------------

void EntityZebra::Describe(TypeBuilder<EntityZebra>& type) {
    type.Name("EntityZebra").Base<EntityBase>().Field("parentData", &EntityZebra::parentData);
}

void EntityZebra::Init() {
    EntityBase::Init();
    const Ref<ComponentMapObjectData> footprint = GetData<ComponentMapObjectData>();
    footprint->IsDynamic = true;
    footprint->OnSelectFirst.Add<&EntityZebra::OnTap>(this);
}

void EntityZebra::OnViewEnable() {
    if (const Ref<EntityBase> home = parentData ? Controller()->GetEntity(*parentData) : nullptr) SetParent(home);
}

void EntityZebra::OnAfterStateChanged(EntityState, EntityState) {
    // Other states leave the animator's flag as it is.
    if (CurrentEntityState() != EntityState::AWAY && CurrentEntityState() != EntityState::BROKEN) return;
    if (const auto animator = GetViewComponentInChildren<StateAnimator>()) animator->SetBool("IsHungry", true);
}

bool EntityZebra::OnTap() {
    if (CurrentEntityState() != EntityState::BROKEN) return false;
    if (const auto airport = Controller()->FindFirst<EntityAirport>()) {
        // Without an airport there is no level to show, but the tap still returns true.
        SoaringText::Show(airport->RequiredLevel(), SecondsOfLevelToast);
    }
    return true;
}

}  // namespace Tolvar::SDK
