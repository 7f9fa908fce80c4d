/*
 * Runs a private copy of a graph for one scene object. StartGraph ends the previous run, makes the
 * copy if there is none, and hands it the blackboard and the parameters. Unless updates are
 * manual, it also makes sure that a routine advances the copy once per frame. That routine ends
 * when it finds the run over, so nothing has to cancel it.
 */
#include "engine/graphs/GraphOwner.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/Copier.h"

namespace Engine {

void GraphOwner::Describe(TypeBuilder<GraphOwner>& type) {
    type.Base<Component>()
        .Field("graph", &GraphOwner::graph)
        .Field("blackboard", &GraphOwner::blackboard)
        .Field("startOnEnable", &GraphOwner::startOnEnable)
        .Field("manualUpdate", &GraphOwner::manualUpdate)
        .Operation("Play", &GraphOwner::Play)
        .Operation("Stop", &GraphOwner::StopGraph)
        .Operation("SetPaused", &GraphOwner::SetPaused);
}

void GraphOwner::SetGraph(Ref<Graph> newGraph) {
    graph = newGraph;
    instance = {};
}

Ref<Graph> GraphOwner::Instance() {
    if (!instance && graph) instance = CopyOf(*graph);
    return instance;
}

void GraphOwner::StartGraph(Action<bool> onFinished) {
    StopGraph(false);  // first, because its listeners may replace the graph
    if (!Instance()) {
        if (onFinished) onFinished(false);
        return;
    }
    instance->Start({.host = this,
                     .blackboard = blackboard ? blackboard : Find<Blackboard>(),
                     .parameters = parameters,
                     .onFinished = std::move(onFinished)});
    // The run may already have ended inside Start. A routine left from the previous run may still
    // wait for its frame and then simply serves the new run; a second one would update the graph
    // twice per frame.
    if (IsRunning() && !manualUpdate && !updates.IsRunning()) updates = Start(UpdateEachFrame());
}

void GraphOwner::StopGraph(bool success) {
    if (instance) instance->Stop(success);
}

void GraphOwner::SetPaused(bool paused) {
    if (instance) instance->SetPaused(paused);
}

void GraphOwner::UpdateGraph() {
    if (instance) instance->Update();
}

void GraphOwner::OnEnable() {
    if (startOnEnable) StartGraph();
}

Routine<> GraphOwner::UpdateEachFrame() {
    while (IsRunning()) {
        co_await Frame();
        if (!manualUpdate) UpdateGraph();
    }
}

}  // namespace Engine
