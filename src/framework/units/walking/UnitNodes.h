#pragma once

#include "core/Core.h"
#include "engine/graphs/GraphNode.h"
#include "engine/graphs/GraphTask.h"

/// The nodes and tasks with which graphs direct units. A task acts on the unit on or below its agent, and fails if
/// there is none.
namespace Tolvar::SDK {

/// Plays an animation and waits until the share "WaitNormalized" of it has played, or gives up after half a second if
/// it doesn't start. The unit defaults to that of the graph's agent.
class TriggerStateNode final : public LatentNode {
public:
    static void Describe(TypeBuilder<TriggerStateNode>& type);

private:
    Routine<> Run() override;
    bool QueuesCalls() const override { return false; }

    GraphParameter<Ref<SceneObject>> unit;
    GraphParameter<std::string> animationName;
    float waitNormalized = 0;
};

/// Turns a unit towards a target and waits until it stands still.
class UnitTurnNode final : public LatentNode {
public:
    static void Describe(TypeBuilder<UnitTurnNode>& type);

private:
    Routine<> Run() override;
    bool QueuesCalls() const override { return false; }

    GraphParameter<Ref<SceneObject>> target, unit;
};

/// The task that corresponds to `TriggerStateNode`.
class TriggerState final : public ActionTask {
public:
    static void Describe(TypeBuilder<TriggerState>& type);
    std::string Info() const override { return "TriggerState " + animationName.Get(); }

private:
    void OnExecute() override;
    void OnUpdate() override;

    GraphParameter<std::string> animationName = std::string("Hello");
    float waitNormalized = 0;

    int32_t animationHash = 0;
    float timeout = 0, timer = 0;
};

/// Walks to a position. It fails if the unit is there already.
class UnitMove final : public ActionTask {
public:
    static void Describe(TypeBuilder<UnitMove>& type);
    std::string Info() const override;

private:
    void OnExecute() override;
    void OnUpdate() override;

    GraphParameter<Vec3> position;
};

/// Makes the unit wander in a rectangle, and ends at once.
class UnitMoveAround final : public ActionTask {
public:
    static void Describe(TypeBuilder<UnitMoveAround>& type);
    std::string Info() const override;

private:
    void OnExecute() override;

    GraphParameter<Vec3> centre;
    GraphParameter<Vec2> size = Vec2{1, 1};
};

class UnitStop final : public ActionTask {
public:
    static void Describe(TypeBuilder<UnitStop>& type);

private:
    void OnExecute() override;
};

/// Turns the unit to one side or towards a target, and waits until it stands still.
class UnitTurn final : public ActionTask {
public:
    enum class Direction : int { Left, Right };

    static void Describe(TypeBuilder<UnitTurn>& type);
    std::string Info() const override;

private:
    void OnExecute() override;
    void OnUpdate() override;

    bool manually = false;
    GraphParameter<Direction> turnDirection = Direction::Left;
    GraphParameter<Ref<SceneObject>> target;
};

}  // namespace Tolvar::SDK
