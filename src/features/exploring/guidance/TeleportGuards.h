#pragma once

#include <string>

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class NavAgent;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityAvatar;

/// Keeps the avatars of a scene from teleporting to cells that the lock grid hasn't made available.
class AvatarTeleportationBlocker final : public Component {
public:
    static void Describe(TypeBuilder<AvatarTeleportationBlocker>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Register(EntityAvatar& avatar);
    void Unregister(EntityAvatar& avatar);
    void OnCreated(EntityBase& entity);
    bool CheckTeleportation(Vec3 from, Vec3 to);
};

/// Keeps the avatar of this view from teleporting to a point towards which it has no path. A partial path is enough.
class AvatarTeleportationOutMeshBlocker final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<AvatarTeleportationOutMeshBlocker>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    bool OnCanTeleport(Vec3 from, Vec3 to);

    Ref<NavAgent> correspondingAgent;
    Subscriptions subscriptions;
};

/// Shows the teleports of this view's avatar, with an effect at both ends.
class AvatarTeleportationHandler final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<AvatarTeleportationHandler>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void OnTeleport(Vec3 from, Vec3 to);
    void PlayTeleportEffect(Vec3 position) const;

    std::string teleportEffectName = "Puff";
    bool teleportChangeScale = false;
    Vec3 teleportScale{1, 1, 1};

    Ref<EntityAvatar> owner;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
