#pragma once

#include "engine/graphs/Graph.h"

namespace Engine {

/// Runs its own copy of a graph, with its object as the agent. Disabling it ends the run with failure. It costs
/// nothing per frame while no graph runs.
class GraphOwner final : public Component {
public:
    static void Describe(TypeBuilder<GraphOwner>& type);

    /// Replaces the graph. A run of the old one ends with failure.
    void SetGraph(Ref<Graph> newGraph);
    /// Returns the run-time copy, which is made on first use. None without a graph.
    Ref<Graph> Instance();
    /// Sets the holder of the external variables. The default is the blackboard on the same object.
    void SetBlackboard(Ref<Blackboard> newBlackboard) { blackboard = newBlackboard; }
    /// Sets whether the caller advances the graph with UpdateGraph, instead of this component.
    void SetManualUpdate(bool isManual) { manualUpdate = isManual; }

    /// Sets the first value of one of the graph's own variables, for all later runs.
    void SetParameter(std::string name, Value value) { parameters.emplace_back(std::move(name), std::move(value)); }
    void ClearParameters() { parameters.clear(); }

    /// Starts a run. `onFinished` is called exactly once, possibly before this returns; with failure if there is no
    /// graph or this component is disabled.
    void StartGraph(Action<bool> onFinished = {});
    void StopGraph(bool success);
    void SetPaused(bool paused);
    void UpdateGraph();
    bool IsRunning() const { return instance && instance->IsRunning(); }

    void OnEnable() override;
    void OnDisable() override { StopGraph(false); }
    void OnDestroy() override { instance = {}; }

private:
    void Play() { StartGraph(); }
    Routine<> UpdateEachFrame();

    Ref<Graph> graph;
    Ref<Blackboard> blackboard;
    bool startOnEnable = false;
    bool manualUpdate = false;

    Owned<Graph> instance;
    std::vector<std::pair<std::string, Value>> parameters;
    RoutineRef<> updates;
};

}  // namespace Engine
