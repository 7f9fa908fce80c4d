#pragma once

#include <optional>

#include "core/Core.h"
#include "core/IDisableInGUI.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Area;
class BezierPath;
class EntityView;
class UnitAppearance;
class UnitPath;
class UnitPathPosition;

/// Someone who walks about: a citizen, a cow, a pet. It goes straight to where it is sent, whatever stands there.
class Unit : public Component, public IDisableInGUI {
public:
    static void Describe(TypeBuilder<Unit>& type);

    float Speed = 1;                       // in units per second
    float Size = 0.5f;                     // how much room it wants among others
    float WaitMin = 1.5f, WaitMax = 4.5f;  // seconds of a rest on the way

    /// It sets out for a place, one of many perhaps.
    Event<Unit&, Vec3> OnStart;
    /// It stands: it is there, gave up or was stopped. A stop by one of the handlers isn't told again.
    Event<Unit&> OnStop;
    /// The whole move is over, by itself or by Stop.
    Event<Unit&> OnMoveStop;

    // Moves: each takes the place of the one before. One that is off goes nowhere, and the answer is false. -----------

    /// Tells the next place, or none when that was all.
    using DestinationSource = Action<std::optional<Vec3>()>;
    /// The move before is dropped without a word, also when this one is refused.
    bool Move(DestinationSource next);
    bool Move(Vec3 place);
    bool Move(std::vector<Vec3> places);
    virtual bool Move(const BezierPath& path);
    /// Without end, in a rectangle of the ground.
    bool MoveAround(Vec3 center, Vec2 size);
    /// The same where an area can be seen; in all that are open when none is given.
    bool MoveAround(const Ref<Area>& area);
    /// The same from place to place, where the fewest others are. Without a path it stays near its first place, or near
    /// where it is.
    bool MoveAround(const Shared<UnitPath>& path, const Ref<UnitPathPosition>& first = {});
    virtual void Stop();
    /// It stands still for so long, then goes on.
    void Pause(double seconds);

    /// Between two rests.
    bool IsMoving() const { return isMoving; }
    bool IsMoveRoutineActive() const { return move.IsRunning(); }
    bool IsPaused() const;
    /// The direction of its way, of length 1; zero while it stands.
    Vec3 MoveVector() const { return moveVector; }

    const Ref<UnitAppearance>& Appearance() const { return appearance; }
    /// That of its entity, if it has one.
    Ref<EntityView> View() const;
    /// Where it rests, or is going to.
    const Ref<UnitPathPosition>& UsedPoint() const { return usedPoint; }
    void SetUsedPoint(const Ref<UnitPathPosition>& point);

    /// None of the others stands too near.
    bool IsPositionFree(Vec3 point) const;
    /// So many seconds, or a little more or less: a rest ends together with the animation.
    float GetRandomWaitTime(float seconds) const;

    void OnCreate() override;
    void OnDisable() override;

protected:
    virtual void MoveStart(Vec3 destination);
    /// True once it is there.
    virtual bool MoveStep(Vec3 destination, float speed);
    virtual void MoveStop();
    /// Among whom it looks for room; it may be one of them.
    virtual const std::vector<Ref<Unit>>& GetOthers() const;
    /// How much the others are in its way; less than 0 when it can't get by at all, none when nobody is.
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
    double pausedUntil = -1;  // on the scale of Time::Now
    bool isMoving = false;
    bool isTellingStop = false;
};

}  // namespace Tolvar::SDK
