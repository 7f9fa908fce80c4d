#pragma once

// Stages that move and adjust walking units. They act on the views of the entity targets, then on the object targets.

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

class BezierPath;
class Unit;

/// Base of the stages that send units on their way and can wait until all of them have stopped.
class TutorialActionMoveBase : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionMoveBase>& type);

protected:
    TutorialActionMoveBase() = default;

    void Begin() override;
    /// Called for each entity target before its unit is looked up.
    virtual void BeforeMove(EntityBase&) {}
    /// Starts the walk. Returns false if the unit refuses it.
    virtual bool Send(Unit& unit) = 0;
    /// Called when a unit that was sent stops, or refuses the walk.
    virtual void AfterMove(Unit&) {}

private:
    /// Returns false if there is no unit on or below `object`.
    bool Move(const Ref<SceneObject>& object);
    void MoveTargets();
    void StopChecker(Unit& unit);

    bool FirstTargetOnly = true, WaitForComplete = true;
    std::vector<Ref<Unit>> waitList;
};

/// Walks units to a point. With an area size, they wander around the point, and their first rest ends their part.
class TutorialActionMove final : public TutorialActionMoveBase {
public:
    static void Describe(TypeBuilder<TutorialActionMove>& type);

private:
    void BeforeMove(EntityBase& entity) override;
    bool Send(Unit& unit) override;
    void AfterMove(Unit& unit) override;

    Vec3 Target;
    Vec2 AreaSize;
};

/// Moves units along a curve.
class TutorialActionMovePath final : public TutorialActionMoveBase {
public:
    static void Describe(TypeBuilder<TutorialActionMovePath>& type);

private:
    void Begin() override;
    bool Send(Unit& unit) override;

    Ref<BezierPath> Path;
};

/// Sets which way units face.
class TutorialActionReverseUnit final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionReverseUnit>& type);

private:
    void Begin() override;

    bool IsReversed = true;
};

/// Sets whether town units walk on the navigation mesh or in straight lines.
class TutorialActionUnitNavigation final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionUnitNavigation>& type);

private:
    void Begin() override;

    bool UseNavigator = true;
};

class TutorialActionUnitSpeed final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionUnitSpeed>& type);

private:
    void Begin() override;

    float Speed = 1;
};

}  // namespace Tolvar::SDK
