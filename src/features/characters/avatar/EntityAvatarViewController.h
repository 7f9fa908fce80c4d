#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"
#include "entities/views/IEntityView.h"
namespace Engine {
class Shape;
}

namespace Tolvar::SDK {

class EntityAvatarView;

/// A simpler way to steer an avatar than UIEntityAvatar, without a queue or bubbles. A tap cancels what the avatar is
/// doing and sends it to a place or an object, and walking into a trigger shape interacts with that shape's object.
/// The avatar's object needs a shape of its own for that.
class EntityAvatarViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityAvatarViewController>& type);

    /// Raised with each accepted target. The object is null for a tap on the ground.
    Event<Vec3, Ref<SceneObject>> OnTargetPosition;

    /// Returns where the whole line through `from` and `to` crosses a sphere. Of two crossings it returns the one that
    /// is nearer to the middle between the two points.
    static std::optional<Vec3> CircleLine(Vec3 center, float radius, Vec3 from, Vec3 to);

    const Ref<EntityAvatarView>& Unit() const { return view; }
    /// Asks the main avatar to interact with the event or entity that `object` stands for. Returns whether it started.
    bool TryInteractWith(SceneObject& object);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { activatedCollider = nullptr; }

private:
    void Clicked(Ref<SceneObject> target, bool clicksAllowed);
    void GoToward(Vec3 point);
    /// Returns where the way to `destination` last comes within `keepDistance` of `point`, if the avatar must walk.
    std::optional<Vec3> FindStop(Vec3 point, Vec3 destination) const;
    void HandleContact(Shape& area);

    uint32_t touchEventMaks = ~0u;  // the layers whose trigger shapes count
    float keepDistance = 0;         // If it is above 0, a walk ends this far from the tapped point.

    Ref<EntityAvatarView> view;
    double spawnTime = 0;
    std::optional<Vec3> targetPoint;
    Ref<Shape> activatedCollider;  // It doesn't count again until the avatar has left it.
};

}  // namespace Tolvar::SDK
