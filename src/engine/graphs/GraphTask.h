#pragma once

#include "engine/graphs/GraphParameter.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// The base of actions and conditions: small pieces of game logic that nodes run on an agent.
class GraphTask : public Counted {
public:
    static void Describe(TypeBuilder<GraphTask>& type);

    /// Returns a short description for logs and tools. The default is the name of the class.
    virtual std::string Info() const;

protected:
    /// Returns the graph that runs the task, or none before its first use.
    Ref<Graph> GetGraph() const { return graph; }
    /// Returns the object in the task's `agent` field, or the graph's agent if the field isn't set.
    Ref<SceneObject> Agent() const;
    /// Returns the first T on the agent or below it.
    template<class T>
    Ref<T> AgentAs() const {
        const Ref<SceneObject> object = Agent();
        return object ? object->FindBelow<T>() : nullptr;
    }

private:
    friend class ActionTask;
    friend class ConditionTask;

    GraphParameter<Ref<SceneObject>> agent;
    Ref<Graph> graph;
};

enum class TaskStatus { Resting, Running, Success, Failure };

/// A task that does something, at once or over several frames, and ends by calling EndAction. A file can list it among
/// the nodes of a graph.
class ActionTask : public GraphTask {
public:
    /// Starts the action if it isn't running, and otherwise updates it.
    TaskStatus Execute(Graph& owner);
    /// Ends a running action without a result.
    void Interrupt();
    void SetPaused(bool isPaused);
    bool IsRunning() const { return status == TaskStatus::Running; }

protected:
    virtual void OnExecute() = 0;
    /// Called in each later frame until the action ends.
    virtual void OnUpdate() {}
    /// Called once when the action ends, for whatever reason.
    virtual void OnStop(bool /*wasInterrupted*/) {}
    virtual void OnPaused(bool /*isPaused*/) {}

    /// Ends the action. It may also be called from an event handler between two updates.
    void EndAction(bool success);

private:
    TaskStatus status = TaskStatus::Resting;
};

/// A task that answers yes or no. It is enabled for as long as its graph runs.
class ConditionTask : public GraphTask {
public:
    static void Describe(TypeBuilder<ConditionTask>& type);

    void Enable(Graph& owner);
    void Disable();
    /// Returns the answer, negated if the `invert` field is set.
    bool Check();

protected:
    virtual bool OnCheck() = 0;
    virtual void OnEnable() {}
    virtual void OnDisable() {}

    /// Makes the next check pass whatever OnCheck says, if it comes in this frame or the next.
    void ReportTrueOnce();

private:
    bool invert = false;
    bool isEnabled = false;
    std::optional<uint64_t> trueUntilFrame;
};

}  // namespace Engine
