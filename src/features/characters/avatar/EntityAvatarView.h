#pragma once

#include "characters/avatar/InteractionAnimator.h"
#include "engine/events/Subscriptions.h"
#include "entities/views/IEntityView.h"
#include "units/walking/Approach.h"

namespace Tolvar::SDK {

class UnitAppearance;

/// Walks an avatar over the navigation mesh, and hands its interactions to the first animator that accepts them.
class EntityAvatarView final : public Component, public IEntityView, public IUnitApproachHandle {
public:
    static void Describe(TypeBuilder<EntityAvatarView>& type);

    /// Returns null until the view is initialised.
    const Ref<EntityAvatar>& Owner() const { return owner; }
    const Ref<SDK::Unit>& Unit() const { return unit; }
    Ref<UnitAppearance> Appearance() const;
    /// Returns whether the avatar is busy, is held by a quest, or walks to a position.
    bool IsControlled() const;

    Ref<InteractionAnimator> GetAnimator(const InteractionHandle& handle, const InteractionTarget& target) const;
    /// Returns the script of the interaction, or null if it has none.
    Shared<InteractionAnimation> Interact(InteractionHandle& handle, const InteractionTarget& target);

    // Walks. One that would take `maxMoveTime` seconds or more is replaced by a teleport. -----------------------------

    /// Starts a walk. Returns false, changing nothing, if no reachable point lies within one unit of `position`.
    bool MoveToPosition(Vec3 position);
    bool ApproachTo(Vec3 point) override { return MoveToPosition(point); }
    /// Returns the walk to the nearest reachable side of `target` without starting it, or nothing if there is none.
    std::optional<Routine<>> MoveToObject(const InteractionTarget& target);
    /// Replaces the current walk with that of MoveToObject. It ends at once if `target` can't be reached.
    Routine<> WalkUpTo(InteractionTarget target);
    Routine<> PathRoutine(Vec3 point, float length, Vec3 turnPosition);
    /// Moves towards a nearby position for one frame, sliding along obstacles. Use it for a destination that changes in
    /// every frame, because a walk takes two frames to get going.
    void StepToward(Vec3 position);
    void Stop();

    /// Runs `action` after `delay` seconds, unless a walk begins or ends first.
    void CallTimeoutWhileIdle(float delay, Action<> action);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override;

private:
    Routine<> CallUnlessWalking(float delay, Action<> action);

    Ref<SDK::Unit> unit;
    float maxMoveTime = 2.5f;  // With 0 or less, the avatar always walks.
    std::vector<Shared<InteractionAnimator>> animations;

    Ref<EntityAvatar> owner;
    RoutineRef<> moveCoroutine;
};

/// Marks where the avatar stands when the player arrives from another scene.
class SpawnPoint final : public Component {
public:
    static void Describe(TypeBuilder<SpawnPoint>& type);

    /// Puts `avatar` on the point for the previous scene, or else on one without a filter. Does nothing in the first
    /// scene of a run and after a reload of the same scene.
    static void UpdatePosition(EntityAvatar& avatar);

    std::string ToString() const { return std::to_string(Id()); }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static void EntityInitialized(EntityBase& entity);

    static inline std::vector<Ref<SpawnPoint>> existing;  // those with a filter first

    std::vector<std::string> sceneFilter;  // the scenes from which the player must come; empty for any
};

}  // namespace Tolvar::SDK
