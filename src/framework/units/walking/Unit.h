#pragma once

#include <optional>

#include "core/Core.h"
#include "core/IDisableInGUI.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Tolvar::SDK {

class BezierPath;
class EntityView;
class UnitAppearance;
class UnitPath;
class UnitPathPosition;

/// A character that walks around, such as a citizen, a cow or a pet. It moves in straight lines; `TownUnit` goes
/// around obstacles.
class Unit : public Component, public IEarlyEntityView, public IEntityView, public IDisableInGUI {
public:
    static void Describe(TypeBuilder<Unit>& type);

    float Speed = 1;                       // In world units per second.
    float Size = 0.5f;                     // The distance it tries to keep from other units.
    float WaitMin = 1.5f, WaitMax = 4.5f;  // The range of a rest's duration, in seconds.

    /// Raised each time the unit starts walking to a destination; a move may have several.
    Event<Unit&, Vec3> OnStart;
    /// Raised when the unit arrives, gives up or is stopped. It is not raised again if a listener stops the unit.
    Event<Unit&> OnStop;
    /// Raised when the whole move ends, either normally or through `Stop`.
    Event<Unit&> OnMoveStop;

    // Movement. A new move replaces the current one. A disabled unit doesn't move and returns false. ------------------

    /// Returns the next destination, or `std::nullopt` to end the move.
    using DestinationSource = Action<std::optional<Vec3>()>;
    /// Cancels the current move without raising events, even if the new move is refused.
    bool Move(DestinationSource next);
    bool Move(Vec3 place);
    bool Move(std::vector<Vec3> places);
    virtual bool Move(const BezierPath& path);
    enum class Space { World, Parent };
    /// Wanders indefinitely within a rectangle on the ground. With `Space::Parent`, each random point is converted to
    /// the local space of the unit's parent before it is used.
    bool MoveAround(Vec3 center, Vec2 size, Space space = Space::World);
    bool MoveAroundGlobal(Vec3 center, Vec2 size) { return MoveAround(center, size, Space::Parent); }
    /// Wanders indefinitely within the visible part of the given map area, or within all open areas if none is given.
    bool MoveAround(std::optional<int> areaIndex);
    /// Wanders indefinitely along `path`, preferring the least crowded positions. Without a path, the unit stays near
    /// `first` or near its current position.
    bool MoveAround(const Shared<UnitPath>& path, const Ref<UnitPathPosition>& first = {});
    virtual void Stop();
    /// Halts the unit for `seconds`, after which the move continues.
    void Pause(double seconds);

    /// True while the unit is walking, and false while it rests during a move.
    bool IsMoving() const { return isMoving; }
    bool IsMoveRoutineActive() const { return move.IsRunning(); }
    bool IsPaused() const;
    /// The normalised direction of movement, or zero while the unit stands still.
    Vec3 MoveVector() const { return moveVector; }

    const Ref<UnitAppearance>& Appearance() const { return appearance; }
    /// Returns the view of the entity that the unit belongs to, or null.
    Ref<EntityView> View() const;
    /// The path position at which the unit is resting or to which it is walking.
    const Ref<UnitPathPosition>& UsedPoint() const { return usedPoint; }
    void SetUsedPoint(const Ref<UnitPathPosition>& point);

    /// Whether no other unit is too close to `point`.
    bool IsPositionFree(Vec3 point) const;
    /// Returns a duration close to `seconds`, adjusted so that the rest ends together with the animation.
    float GetRandomWaitTime(float seconds) const;

    void InitEarly(EntityBase&, const EntityData&) override { InitEarly(); }
    void Init(EntityBase&, const EntityData&) override { Init(); }
    void OnCreate() override;
    void OnDisable() override;

protected:
    /// Called before `Init`; on an entity's view, before the view is activated. Both may be called more than once.
    virtual void InitEarly() {}
    /// Finds or adds the appearance. Overrides must call the base.
    virtual void Init();
    void SetMoveVector(Vec3 direction) { moveVector = direction; }

    virtual void MoveStart(Vec3 destination);
    /// Moves one step towards `destination`. Returns true on arrival.
    virtual bool MoveStep(Vec3 destination, float speed);
    virtual void MoveStop();
    /// Returns the units to avoid. The list may include this unit.
    virtual const std::vector<Ref<Unit>>& GetOthers() const;
    /// Returns how strongly `others` obstruct the unit: negative if the way is blocked, `std::nullopt` if it is clear.
    virtual std::optional<float> DoLocalAvoidance(const std::vector<Ref<Unit>>& others);

private:
    bool Begin(Routine<> newMove);
    Routine<> Follow(DestinationSource next);
    Routine<> FollowCurve(std::vector<Vec3> nodes);
    Routine<> Wander(Shared<UnitPath> path, Ref<UnitPathPosition> current);
    Routine<bool> WalkAmongOthers(Vec3 destination);
    float PlayStateOf(const UnitPathPosition& place);
    Vec3 FindFreePoint(const UnitPathPosition& place) const;

    Ref<UnitAppearance> appearance;
    Ref<UnitPathPosition> usedPoint;
    Vec3 moveVector;
    RoutineRef<> move;
    double pausedUntil = -1;  // Comparable with `Time::Now`.
    bool isMoving = false;
    bool isTellingStop = false;
};

}  // namespace Tolvar::SDK
