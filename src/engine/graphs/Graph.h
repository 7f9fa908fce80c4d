#pragma once

#include <deque>
#include <span>

#include "engine/assets/Asset.h"
#include "engine/graphs/Blackboard.h"
#include "engine/graphs/GraphNode.h"
#include "engine/values/ValueMap.h"

namespace Engine {

/// What a run of a graph needs from its starter.
struct GraphStart {
    /// Hosts the routines of the nodes. Its object is the graph's agent.
    Ref<Component> host = {};
    /// Holds the graph's external variables; the global blackboard is searched after it.
    Ref<Blackboard> blackboard = {};
    /// First values for the graph's own variables. Names that the graph doesn't declare are ignored.
    std::vector<std::pair<std::string, Value>> parameters = {};
    /// Called exactly once, with the result of the run. That may happen before Start returns.
    Action<bool> onFinished = {};
    /// How many graphs this one is nested in.
    int depth = 0;
};

/// The field that holds a graph's nodes.
struct GraphNodeList {
    Graph* graph;
    std::vector<Shared<GraphNode>> items = {};
};

class GraphNodeListKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
};

template<>
struct FieldTraits<GraphNodeList> {
    static constexpr GraphNodeListKind Kind{};
};

/// A script made of nodes; content/docs/graphs.md describes the file. The asset itself never runs: each user runs a
/// copy (`CopyOf`), usually through a GraphOwner.
///
/// A run starts at the first node. It ends with success when no node is running any more, or earlier through Stop.
class Graph : public Asset {
public:
    static void Describe(TypeBuilder<Graph>& type);

    /// Raised once at the end of each run, before the starter's callback.
    Event<bool> OnFinished;

    /// Starts a run. A run that is under way first ends with failure.
    void Start(GraphStart start);
    /// Advances the running nodes. Call it once a frame.
    void Update();
    /// Ends the run, interrupting its running nodes. Does nothing if there is no run.
    void Stop(bool success);
    /// While paused, no node is entered or updated. Routines of nodes go on, but the flow waits behind them.
    void SetPaused(bool paused);
    /// Drops the starter's callback, so that the end of the present run isn't reported to it.
    void ForgetCompletion() { setting.onFinished = {}; }

    bool IsRunning() const { return isRunning; }
    bool IsPaused() const { return isPaused; }
    Ref<Component> Host() const { return setting.host; }
    Ref<SceneObject> Agent() const;
    /// Returns the node that the flow entered last.
    Ref<GraphNode> CurrentNode() const { return current; }
    /// Returns what a graph nested in this one starts with: the same host and blackboard, and this graph's variables.
    GraphStart StartOfSubGraph() const;

    std::span<const Shared<GraphNode>> AllNodes() const { return nodes.items; }
    Ref<GraphNode> FindNode(std::string_view key) const;
    /// Returns the nodes of class T in order. Those of a sub-graph follow the node that runs it.
    template<class T>
    std::vector<Ref<T>> FindNodes() const {
        std::vector<Ref<T>> found;
        for (GraphNode* node : NodesWithSubGraphs()) {
            if (T* match = dynamic_cast<T*>(node)) found.emplace_back(match);
        }
        return found;
    }

    /// Returns whether `name` is one of the graph's own or external variables.
    bool Declares(std::string_view name) const;
    /// These two log an error if the variable doesn't exist.
    Value GetVariable(std::string_view name) const;
    void SetVariable(std::string_view name, const Value& value);
    /// Computes a value output of the node `key`.
    Value ReadOutput(std::string_view key, std::string_view output);

    void OnFilled() override;
    void DestroyNow() override;

protected:
    /// Called before the nodes hear of the start, and after they have heard of the end.
    virtual void OnRunStarted() {}
    virtual void OnRunEnded() {}

private:
    friend class GraphNode;
    friend class GraphReader;

    static constexpr int MostStepsWithoutWait = 10'000;
    static constexpr int DeepestNesting = 32;

    void Link(GraphNode& node, GraphNode* following) const;
    void AddTargets(const Value& targets, std::vector<GraphNode*>& to) const;
    std::vector<GraphNode*> NodesWithSubGraphs() const;
    void CollectNodes(std::vector<GraphNode*>& all, std::vector<const Graph*>& visited) const;
    Ref<BlackboardVariable> FindVariable(std::string_view name) const;
    void Follow(std::span<GraphNode* const> targets);
    /// Runs `step`, and then the nodes that it has passed the flow to.
    void Perform(const std::function<void()>& step);
    void EnterWaitingNodes();
    void Fail(std::string_view reason);

    VariableSet declared;
    std::vector<std::string> external;
    GraphNodeList nodes{this};

    GraphStart setting;
    VariableSet variables;
    std::deque<GraphNode*> waiting;  // nodes that the flow has reached but not yet entered
    size_t insertAt = 0;             // flows of the present step go before older ones, which makes it depth first
    Ref<GraphNode> current;
    uint64_t run = 0;
    int outputDepth = 0;
    bool isRunning = false;
    bool isPaused = false;
    bool isPerforming = false;
};

/// A graph of actions, as map events run them.
class FlowGraph final : public Graph {};

}  // namespace Engine
