#pragma once

#include "engine/graphs/Graph.h"
#include "engine/graphs/GraphTask.h"

/// The nodes and tasks that every graph can use; content/docs/graphs.md lists their fields.
namespace Engine::Nodes {

/// Continues after a time.
class WaitSeconds final : public GraphNode {
public:
    static void Describe(TypeBuilder<WaitSeconds>& type);

private:
    void Enter() override;
    void Update() override;

    GraphParameter<double> seconds = 1.0;
    double timeLeft = 0;
};

/// Ends the whole run with a result.
class Finish final : public GraphNode {
public:
    static void Describe(TypeBuilder<Finish>& type);
    std::vector<std::string> Outputs() const override { return {}; }

private:
    void Enter() override { GetGraph().Stop(success.Get()); }

    GraphParameter<bool> success = true;
};

/// The base of nodes that test a value and a condition task. Both must hold; either may be left out.
class TestingNode : public GraphNode {
public:
    static void Describe(TypeBuilder<TestingNode>& type);

protected:
    bool Holds() const { return value.Get() && (!condition || condition->Check()); }

private:
    void OnGraphStarted() override;
    void OnGraphStopped() override;

    GraphParameter<bool> value = true;
    Shared<ConditionTask> condition;
};

/// Continues through "True" or "False".
class If final : public TestingNode {
public:
    std::vector<std::string> Outputs() const override { return {"True", "False"}; }

private:
    void Enter() override { Continue(Holds() ? "True" : "False"); }
};

/// Continues as soon as its test holds.
class WaitUntil final : public TestingNode {
    void Enter() override { Holds() ? Continue() : KeepRunning(); }
    void Update() override { Enter(); }
};

/// Assigns or adds a value to a variable.
class SetVariable final : public GraphNode {
public:
    static void Describe(TypeBuilder<SetVariable>& type);

private:
    void Enter() override;
    void Check(const Graph& owner, FieldContext& context) const override;

    GraphParameter<Value> variable;
    GraphParameter<Value> value;
    bool add = false;
};

/// Calls a registered operation on the first component of an object that has it.
class CallOperation final : public GraphNode {
public:
    static void Describe(TypeBuilder<CallOperation>& type);

private:
    void Enter() override;

    GraphParameter<Ref<SceneObject>> target;
    std::string operation;
    GraphParameter<Value> argument;
};

/// Offers the graph's agent as the value output "Object".
class GraphAgent final : public ValueNode {
public:
    static void Describe(TypeBuilder<GraphAgent>& type);
};

/// The base of nodes that start something which succeeds or fails. They continue through "Success" or "Failure" and
/// then through "Then", and offer the value output "Result". Where the outcome is linked, "Then" doesn't lead to the
/// following node by itself.
class OutcomeNode : public GraphNode {
public:
    static void Describe(TypeBuilder<OutcomeNode>& type);
    std::vector<std::string> Outputs() const override { return {"Then", "Success", "Failure"}; }

protected:
    void Conclude(bool success);

    bool result = false;
};

/// Runs an action task. A flow that arrives while the action runs is dropped.
class TaskActionWithResult final : public OutcomeNode {
public:
    static void Describe(TypeBuilder<TaskActionWithResult>& type);

    std::string Title() const override { return action ? action->Info() : "Action"; }
    const Shared<ActionTask>& GetAction() const { return action; }
    void SetAction(Shared<ActionTask> newAction) { action = std::move(newAction); }

private:
    void Enter() override;
    void Update() override;
    void OnGraphStopped() override;
    void OnGraphPaused(bool isPaused) override;

    Shared<ActionTask> action;
};

/// Runs another flow graph or a dialogue to its end. A flow that arrives meanwhile is dropped.
class RunGraph final : public OutcomeNode {
public:
    static void Describe(TypeBuilder<RunGraph>& type);

    Ref<Graph> SubGraph() const override { return instance ? Ref<Graph>(instance) : asset; }

private:
    void Enter() override;
    void Update() override;
    void OnGraphStarted() override { instance = {}; }
    void OnGraphStopped() override;
    void OnGraphPaused(bool isPaused) override;
    void Check(const Graph& owner, FieldContext& context) const override;

    Ref<Graph> asset;
    Owned<Graph> instance;
};

/// Compares two values. Numbers are compared by size; other values can only be equal or not.
class CompareValues final : public ConditionTask {
public:
    enum class Relation { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };
    static void Describe(TypeBuilder<CompareValues>& type);

private:
    bool OnCheck() override;

    GraphParameter<Value> left, right;
    Relation relation = Relation::Equal;
};

}  // namespace Engine::Nodes
