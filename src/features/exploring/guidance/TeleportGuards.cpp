/*
 * Hooks three components into the teleport events of avatars: two answer whether a teleport may
 * happen, and the third adds the visuals. The first blocker serves all avatars, both those present
 * when it is enabled and those created later. The other two are bound to the one entity given to
 * Init, which drops earlier subscriptions first and can therefore run again for another entity.
 */
#include "exploring/guidance/TeleportGuards.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "core/runtime/Effects.h"
#include "engine/navigation/NavAgent.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "land/locking/MapLocking.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

// AvatarTeleportationBlocker ------------------------------------------------------------------------------------------

void AvatarTeleportationBlocker::Describe(TypeBuilder<AvatarTeleportationBlocker>& type) {
    type.Name("Tolvar.SDK.World.Locking.AvatarTeleportationBlocker").Base<Component>();
}

void AvatarTeleportationBlocker::OnEnable() {
    EntityBase::OnEntityCreate.Add<&AvatarTeleportationBlocker::OnCreated>(this);
    // The creation event covers later avatars, so those that already exist are registered by hand.
    for (const Ref<EntityAvatar>& avatar : EntityAvatarManager::Avatars()) Register(*avatar);
}

void AvatarTeleportationBlocker::OnDisable() {
    EntityBase::OnEntityCreate.Remove<&AvatarTeleportationBlocker::OnCreated>(this);
    for (const Ref<EntityAvatar>& avatar : EntityAvatarManager::Avatars()) {
        if (avatar) Unregister(*avatar);
    }
}

void AvatarTeleportationBlocker::Register(EntityAvatar& avatar) {
    avatar.OnCanTeleport.Add<&AvatarTeleportationBlocker::CheckTeleportation>(this);
}

void AvatarTeleportationBlocker::Unregister(EntityAvatar& avatar) {
    avatar.OnCanTeleport.Remove<&AvatarTeleportationBlocker::CheckTeleportation>(this);
}

void AvatarTeleportationBlocker::OnCreated(EntityBase& entity) {
    // The event passes any kind of entity, and the cast lets only avatars through.
    if (auto* const avatar = dynamic_cast<EntityAvatar*>(&entity)) Register(*avatar);
}

// Only the destination counts, so an avatar may leave a locked cell. Without a lock grid every
// teleport is allowed.
bool AvatarTeleportationBlocker::CheckTeleportation(Vec3, Vec3 to) {
    return !MapLocking::Instance() || MapLocking::Instance()->CheckFlags(to, NodeFlags::Available);
}

// AvatarTeleportationOutMeshBlocker -----------------------------------------------------------------------------------

void AvatarTeleportationOutMeshBlocker::Describe(TypeBuilder<AvatarTeleportationOutMeshBlocker>& type) {
    type.Base<Component>();
}

void AvatarTeleportationOutMeshBlocker::Init(EntityBase& entity, const EntityData&) {
    subscriptions.Clear();
    auto* const avatar = dynamic_cast<EntityAvatar*>(&entity);
    correspondingAgent = avatar != nullptr ? avatar->GetViewComponentInChildren<NavAgent>() : nullptr;
    // Other entities, and avatars without an agent in their view, get no subscription and are not
    // restricted by this component.
    if (correspondingAgent)
        subscriptions.Add<&AvatarTeleportationOutMeshBlocker::OnCanTeleport>(avatar->OnCanTeleport, this);
}

bool AvatarTeleportationOutMeshBlocker::OnCanTeleport(Vec3 from, Vec3 to) {
    NavPath path;
    // The agent's own filter makes the search follow the same limits as its walking. The path is
    // thrown away, as only the success of the search matters.
    return !correspondingAgent || Navigation::FindPath(from, to, path, correspondingAgent->Filter());
}

// AvatarTeleportationHandler ------------------------------------------------------------------------------------------

void AvatarTeleportationHandler::Describe(TypeBuilder<AvatarTeleportationHandler>& type) {
    type.Base<Component>()
        .Field("_teleportEffectName", &AvatarTeleportationHandler::teleportEffectName)
        .Field("_teleportChangeScale", &AvatarTeleportationHandler::teleportChangeScale)
        .Field("_teleportScale", &AvatarTeleportationHandler::teleportScale);
}

void AvatarTeleportationHandler::Init(EntityBase& entity, const EntityData&) {
    subscriptions.Clear();
    owner = dynamic_cast<EntityAvatar*>(&entity);
    // OnTeleport uses `owner` without a check, which works because it is subscribed only after a
    // successful cast.
    if (owner) subscriptions.Add<&AvatarTeleportationHandler::OnTeleport>(owner->OnTeleport, this);
}

void AvatarTeleportationHandler::OnTeleport(Vec3 from, Vec3 to) {
    if (const Ref<EntityAvatarView> view = owner->AvatarView(); view && view->Appearance())
        view->Appearance()->OnStop();
    // The departure effect needs `from`, as the event supplies both ends and the avatar's current
    // position isn't consulted.
    PlayTeleportEffect(from);
    owner->Stop();
    if (const Ref<MapObject> figure = owner->GetData<ComponentMapObjectData>()->GetMapObject())
        figure->PlayAppearance();
    PlayTeleportEffect(to);
}

void AvatarTeleportationHandler::PlayTeleportEffect(Vec3 position) const {
    const Ref<SceneObject> effect = Effects::PlayPuff(position, teleportEffectName);
    // Unless the flag is set, the effect keeps the scale it came with and `teleportScale` is
    // ignored.
    if (effect && teleportChangeScale) effect->SetLocalScale(teleportScale);
}

}  // namespace Tolvar::SDK
