/*
 * Connects nodes to the run they belong to, and lets latent nodes wait for a routine. A node can
 * pass the flow on only in the run that last entered it. Its ticket changes whenever it starts or
 * stops running, which lets late callbacks and routines notice that their wait is over.
 */
#include "engine/graphs/GraphNode.h"

#include <algorithm>

#include "engine/graphs/Graph.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

void GraphNode::Describe(TypeBuilder<GraphNode>& type) {
    type.Field("key", &GraphNode::key).Field("next", &GraphNode::next);
}

std::string GraphNode::Title() const { return std::string(Type::Of(*this).ShortName()); }

Ref<Graph> GraphNode::SubGraph() const { return {}; }

Graph& GraphNode::GetGraph() const { return *graph; }

Ref<SceneObject> GraphNode::Agent() const { return graph ? graph->Agent() : nullptr; }

bool GraphNode::IsInCurrentRun() const { return graph && graph->IsRunning() && enteredInRun == graph->run; }

void GraphNode::SetRunning(bool running) {
    if (isRunning == running) return;
    isRunning = running;
    // If a wait begins with ticket 5, continuing makes it 6, and a callback that holds 5 does
    // nothing.
    ++ticket;
}

void GraphNode::KeepRunning() {
    if (IsInCurrentRun()) SetRunning(true);
}

void GraphNode::Continue(std::string_view output) {
    if (!IsInCurrentRun()) return;
    // Must precede Follow, which may enter this node again or check whether any node still runs.
    SetRunning(false);
    const auto link = output.empty() ? links.begin() : std::ranges::find(links, output, &Link::output);
    // An empty Follow still lets the graph notice that the run is over.
    if (link == links.end()) return graph->Follow({});
    graph->Follow(link->targets);
}

void GraphNode::EndFlow() {
    if (!IsInCurrentRun()) return;
    SetRunning(false);
    graph->Follow({});
}

bool GraphNode::IsLinked(std::string_view output) const {
    const auto link = std::ranges::find(links, output, &Link::output);
    // Falling through to the following node doesn't count as linked.
    return link != links.end() && link->isExplicit;
}

Action<> GraphNode::ContinueLater() {
    KeepRunning();
    return Action<>(this, [this, held = ticket] {
        if (IsValid(held)) Continue();
    });
}

void GraphNode::Perform(const std::function<void()>& step) { graph->Perform(step); }

void GraphNode::EnterAgain() {
    if (IsInCurrentRun()) graph->Follow(std::array{this});
}

void LatentNode::Enter() {
    if (IsRunning()) {
        if (QueuesCalls()) ++queuedCalls;
        return;
    }
    KeepRunning();
    const uint64_t held = Ticket();
    const RoutineRef<> started = GetGraph().Host()->Start(RunAndContinue());
    // The routine may already have finished inside Start, so it is kept only if this wait still
    // lasts.
    if (IsValid(held)) {
        routine = started;
    } else {
        started.Stop();  // it has ended, or it has ended the graph
    }
}

Routine<> LatentNode::RunAndContinue() {
    const uint64_t held = Ticket();
    co_await Run();
    if (!IsValid(held)) co_return;
    routine = {};
    // One step for both: by itself, Continue could end the run before the queued call is entered.
    Perform([this] {
        Continue();
        if (queuedCalls == 0) return;
        --queuedCalls;
        EnterAgain();
    });
}

void LatentNode::Update() {
    // A routine that completes ends the node's wait itself, so here it was cut short and the node
    // would wait forever.
    if (!routine.IsRunning()) GetGraph().Stop(false);
}

void LatentNode::OnGraphStopped() {
    queuedCalls = 0;
    std::exchange(routine, {}).Stop();
    // Still true for an interrupted node, because Graph::Stop clears it after this call.
    if (IsRunning()) OnInterrupted();
}

}  // namespace Engine
