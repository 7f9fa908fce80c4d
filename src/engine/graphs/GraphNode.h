#pragma once

#include "engine/events/Action.h"
#include "engine/graphs/GraphParameter.h"
#include "engine/routines/Routine.h"

namespace Engine {

class SceneObject;

/// One step of a graph. Its value inputs are GraphParameter fields, and its value outputs are the properties that it
/// declares in Describe. When the flow enters it, it either continues at once or keeps running and continues later.
class GraphNode : public Counted {
public:
    static void Describe(TypeBuilder<GraphNode>& type);
    /// The link target that ends a flow.
    static constexpr std::string_view EndOfFlow = "end";

    const std::string& Key() const { return key; }
    /// Returns a short description for logs and tools. The default is the name of the class.
    virtual std::string Title() const;
    /// Returns false for a node that only computes values; the flow passes it by.
    virtual bool HasInput() const { return true; }
    /// Returns the names of the flow outputs. The first leads to the following node unless the file links it.
    virtual std::vector<std::string> Outputs() const { return {""}; }
    /// Returns the graph that this node runs, if any: its run-time copy once it has one, otherwise the asset.
    virtual Ref<Graph> SubGraph() const;

    bool IsRunning() const { return isRunning; }
    Graph& GetGraph() const;
    /// Returns the object that the graph runs on.
    Ref<SceneObject> Agent() const;

protected:
    /// Called when the flow arrives, also if the node is still running. The default continues at once.
    virtual void Enter() { Continue(); }
    /// Called at each update of the graph while the node is running.
    virtual void Update() {}
    virtual void OnGraphStarted() {}
    /// Called on every node when the run ends. IsRunning is true if this node is being interrupted.
    virtual void OnGraphStopped() {}
    virtual void OnGraphPaused(bool /*isPaused*/) {}
    /// Reports mistakes in the node's fields while the graph's file is read.
    virtual void Check(const Graph& /*owner*/, FieldContext& /*context*/) const {}

    /// Marks the node as running, which keeps the graph's run alive until the node continues.
    void KeepRunning();
    /// Ends the running state and passes the flow on through `output`; by default, through the first output. Does
    /// nothing if the run in which the node was entered is over.
    void Continue(std::string_view output = {});
    /// Ends the running state and the flow.
    void EndFlow();
    /// Returns whether the file links `output`.
    bool IsLinked(std::string_view output) const;
    /// Keeps the node running and returns a callback that continues. Late and repeated calls are ignored.
    Action<> ContinueLater();

    /// Runs `step` as one step of the graph. A callback that continues more than once needs this; otherwise the run
    /// could end after the first Continue.
    void Perform(const std::function<void()>& step);
    /// Makes the flow enter this node once more, after the flows that it has passed on.
    void EnterAgain();

    /// Identifies the present running state, for callbacks that may arrive after it has ended.
    uint64_t Ticket() const { return ticket; }
    bool IsValid(uint64_t heldTicket) const { return isRunning && heldTicket == ticket; }

private:
    friend class Graph;
    friend class GraphReader;

    struct Link {
        std::string output;
        std::vector<GraphNode*> targets;  // owned by the same graph
        bool isExplicit = false;
    };

    bool IsInCurrentRun() const;
    void SetRunning(bool running);

    std::string key;
    Value next;

    Ref<Graph> graph;
    std::vector<Link> links;
    uint64_t enteredInRun = 0;
    uint64_t ticket = 0;
    bool isRunning = false;
};

/// A node that only offers value outputs.
class ValueNode : public GraphNode {
public:
    bool HasInput() const final { return false; }
    std::vector<std::string> Outputs() const final { return {}; }
};

/// A node that runs a routine and continues when it ends. If the routine throws, the graph ends with failure.
class LatentNode : public GraphNode {
protected:
    virtual Routine<> Run() = 0;
    /// Returns whether a flow that arrives while the routine runs waits for its turn. If not, it is dropped.
    virtual bool QueuesCalls() const { return true; }
    /// Called when the graph ends while the routine runs.
    virtual void OnInterrupted() {}

    void Enter() final;
    void Update() final;
    void OnGraphStopped() final;

private:
    Routine<> RunAndContinue();

    RoutineRef<> routine;
    int queuedCalls = 0;
};

}  // namespace Engine
