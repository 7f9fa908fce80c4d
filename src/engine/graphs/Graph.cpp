/*
 * Links a graph's nodes and drives the flow through them. Follow puts the nodes that the flow
 * reaches into a queue, and the outermost Perform enters them one by one until the queue is empty
 * or the graph is paused. It then ends the run with success if no node is still running. Starting,
 * updating, pausing and late callbacks of nodes all go through Perform, so a nested call just adds
 * to the queue. Nodes and listeners may stop or restart the graph at many points, which is why
 * loops compare the run number.
 */
#include "engine/graphs/Graph.h"

#include <algorithm>

#include "engine/graphs/GraphReader.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

namespace {

// Writing and copying treat the items as a plain vector; reading goes through GraphReader, which
// needs the graph itself.
constexpr const FieldKind& KindOfNodes = FieldTraits<std::vector<Shared<GraphNode>>>::Kind;

}  // namespace

void GraphNodeListKind::Read(void* field, const Value& value, FieldContext& context) const {
    GraphReader(*static_cast<GraphNodeList*>(field)->graph, context).ReadNodes(value);
}

Value GraphNodeListKind::Write(const void* field, FieldContext& context) const {
    return KindOfNodes.Write(&static_cast<const GraphNodeList*>(field)->items, context);
}

void GraphNodeListKind::Copy(void* to, const void* from, Copier& copier) const {
    const auto& original = *static_cast<const GraphNodeList*>(from);
    auto& copy = *static_cast<GraphNodeList*>(to);
    // Copies the items but not the `graph` pointer: the copy's list must keep pointing to the
    // copy's own graph.
    KindOfNodes.Copy(&copy.items, &original.items, copier);
    // Errors of a run-time copy must name the file.
    const Graph& source = *original.graph;
    copy.graph->SetName(source.AssetId().empty() ? source.Name() : source.AssetId());
}

void Graph::Describe(TypeBuilder<Graph>& type) {
    type.Base<Asset>()
        .Field("variables", &Graph::declared)
        .Field("external", &Graph::external)
        .Field("nodes", &Graph::nodes);
}

// Nodes and links -----------------------------------------------------------------------------------------------------

void Graph::OnFilled() {
    // Walks backwards, so that `following` is the next node with an input. In A, V, B, where V has
    // no input, A falls through to B.
    GraphNode* following = nullptr;
    for (size_t i = nodes.items.size(); i-- > 0;) {
        GraphNode& node = *nodes.items[i];
        node.graph = this;
        Link(node, following);
        if (node.HasInput()) following = &node;
    }
}

void Graph::Link(GraphNode& node, GraphNode* following) const {
    node.links.clear();
    for (std::string& output : node.Outputs()) {
        const bool isFirst = node.links.empty();
        const ValueMap* const byOutput = node.next.Map();
        // A `next` that isn't a map belongs to the first output. For outputs "True" and "False", a
        // map with just "False" leaves "True" to fall through to the following node. EndOfFlow
        // isn't none, so it makes the link explicit without a target and prevents the
        // fall-through.
        const Value targets = byOutput != nullptr ? byOutput->Get(output) : isFirst ? node.next : Value();
        GraphNode::Link link{std::move(output), {}, !targets.IsNone()};
        AddTargets(targets, link.targets);
        if (isFirst && !link.isExplicit && following != nullptr) link.targets.push_back(following);
        node.links.push_back(std::move(link));
    }
}

void Graph::AddTargets(const Value& targets, std::vector<GraphNode*>& to) const {
    if (const ValueList* list = targets.List()) {
        for (const Value& target : *list) AddTargets(target, to);
    } else if (const Ref<GraphNode> node = FindNode(targets.Text())) {
        to.push_back(node.Get());
    }
}

Ref<GraphNode> Graph::FindNode(std::string_view key) const {
    // Nodes may lack a key, so an empty one must not match them.
    if (key.empty() || key == GraphNode::EndOfFlow) return {};
    const auto found = std::ranges::find_if(nodes.items, [&](const auto& node) { return node->key == key; });
    return found != nodes.items.end() ? found->Get() : nullptr;
}

std::vector<GraphNode*> Graph::NodesWithSubGraphs() const {
    std::vector<GraphNode*> all;
    std::vector<const Graph*> visited;
    CollectNodes(all, visited);
    return all;
}

void Graph::CollectNodes(std::vector<GraphNode*>& all, std::vector<const Graph*>& visited) const {
    // A graph may contain a node that runs the same graph; without this check the recursion
    // wouldn't end.
    if (std::ranges::find(visited, this) != visited.end()) return;
    visited.push_back(this);
    for (const auto& node : nodes.items) {
        all.push_back(node.Get());
        if (const Ref<Graph> inner = node->SubGraph()) inner->CollectNodes(all, visited);
    }
}

// Values --------------------------------------------------------------------------------------------------------------

bool Graph::Declares(std::string_view name) const {
    return declared.Find(name) || std::ranges::find(external, name) != external.end();
}

Ref<BlackboardVariable> Graph::FindVariable(std::string_view name) const {
    // A node of the asset itself may be asked for its settings, and then sees the first values.
    if (const auto own = (run == 0 ? declared : variables).Find(name)) return own;
    for (const Ref<Blackboard>& board : {setting.blackboard, Blackboard::Global()}) {
        if (const auto found = board ? board->Variables().Find(name) : nullptr) return found;
    }
    Log::Error("The graph {} finds no variable \"{}\"", Name(), name);
    return {};
}

Value Graph::GetVariable(std::string_view name) const {
    const Ref<BlackboardVariable> variable = FindVariable(name);
    return variable ? variable->Get() : Value();
}

void Graph::SetVariable(std::string_view name, const Value& value) {
    if (const Ref<BlackboardVariable> variable = FindVariable(name)) variable->Set(value);
}

Value Graph::ReadOutput(std::string_view key, std::string_view output) {
    const Ref<GraphNode> node = FindNode(key);
    const Property* const property = node ? Type::Of(*node).FindProperty(output) : nullptr;
    if (property == nullptr) return {};
    // Reading an output can read other outputs in turn. If a.X needs b.X and b.X needs a.X, the
    // depth climbs to 32 and the next read throws.
    if (outputDepth >= DeepestNesting) {
        throw std::runtime_error(
            fmt::format("In the graph {}, the value {}.{} depends on itself", Name(), key, output));
    }
    // Lowers the depth also when Read throws; otherwise later reads would start too deep.
    struct Nesting {
        int& depth;
        ~Nesting() { --depth; }
    } const nesting{++outputDepth};
    return property->Read(*node);
}

// Running -------------------------------------------------------------------------------------------------------------

Ref<SceneObject> Graph::Agent() const { return setting.host ? &setting.host->GetObject() : nullptr; }

GraphStart Graph::StartOfSubGraph() const {
    GraphStart start{.host = setting.host, .blackboard = setting.blackboard, .depth = setting.depth + 1};
    // Passes on values, so a sub-graph that sets its own variable leaves this graph's unchanged.
    for (const auto& variable : variables.All()) start.parameters.emplace_back(variable->Name(), variable->Get());
    return start;
}

void Graph::Start(GraphStart start) {
    Stop(false);
    if (isRunning) {  // a listener of that end has started the graph again
        // The newer run stays, but this starter must still get its one answer.
        if (start.onFinished) start.onFinished(false);
        return;
    }
    setting = std::move(start);
    variables = declared;
    for (const auto& [name, value] : std::exchange(setting.parameters, {})) {
        if (const Ref<BlackboardVariable> variable = variables.Find(name)) variable->Set(value);
    }
    // Must be set before the checks below, since Stop does nothing without a run and the starter
    // would hear nothing.
    isRunning = true;
    const uint64_t thisRun = ++run;
    Perform([&] {
        if (!setting.host || !setting.host->IsActiveAndEnabled()) return Stop(false);
        if (setting.depth > DeepestNesting) return Fail("graphs are nested too deeply");
        OnRunStarted();
        for (const auto& node : nodes.items) {
            if (!isRunning || run != thisRun) return;
            node->OnGraphStarted();
        }
        // Without a node that has an input nothing gets queued, and the run succeeds at once
        // unless a node is running.
        const auto first = std::ranges::find_if(nodes.items, [](const auto& node) { return node->HasInput(); });
        if (first != nodes.items.end()) Follow(std::array{first->Get()});
    });
}

void Graph::Update() {
    if (!isRunning || isPaused) return;
    Perform([this] {
        const uint64_t thisRun = run;
        for (const auto& node : nodes.items) {
            // An earlier node's update may have stopped, restarted or paused the graph. Nodes that
            // the flow reaches here are entered after the loop and get their first update next
            // time.
            if (node->isRunning && run == thisRun && !isPaused) node->Update();
        }
    });
}

void Graph::Follow(std::span<GraphNode* const> targets) {
    if (!isRunning) return;
    if (!isPerforming) return Perform([&] { Follow(targets); });
    // If C waits and the current node leads to X and Y, the queue becomes X, Y, C.
    for (GraphNode* node : targets) waiting.insert(waiting.begin() + static_cast<std::ptrdiff_t>(insertAt++), node);
}

void Graph::Perform(const std::function<void()>& step) {
    if (isPerforming) return step();
    isPerforming = true;
    // Nodes held back by a pause keep their place ahead of flows that arrive later.
    insertAt = waiting.size();
    const bool wentWell = Guard(this, [&] {
        step();
        EnterWaitingNodes();
    });
    // Cleared before Stop, whose listeners may start the graph again: a nested Perform would leave
    // that run's nodes in the queue.
    isPerforming = false;
    if (!wentWell) return Stop(false);
    if (!waiting.empty() || isPaused) return;
    if (std::ranges::none_of(nodes.items, [](const auto& node) { return node->isRunning; })) Stop(true);
}

void Graph::EnterWaitingNodes() {
    for (int steps = 0; !waiting.empty() && !isPaused; ++steps) {
        GraphNode& node = *waiting.front();
        if (steps == MostStepsWithoutWait) return Fail(fmt::format("it loops without waiting, at {}", node.Title()));
        // Removed before Enter, which inserts its own targets at the front.
        waiting.pop_front();
        insertAt = 0;
        current = &node;
        // Continue and KeepRunning ignore a node without this mark, so it must precede Enter.
        node.enteredInRun = run;
        node.Enter();
    }
}

void Graph::Fail(std::string_view reason) {
    Log::Error("The graph {} was stopped: {}", Name(), reason);
    Stop(false);
}

void Graph::Stop(bool success) {
    if (!isRunning) return;
    // Cleared first, so that a nested Stop returns and nodes can't continue the flow while they
    // are being stopped.
    isRunning = isPaused = false;
    waiting.clear();
    insertAt = 0;
    // Taken out now, because a listener of OnFinished may start a new run that replaces the
    // setting.
    const Action<bool> onFinished = std::exchange(setting.onFinished, {});
    for (const auto& node : nodes.items) {
        // Comes before SetRunning, as nodes ask here whether they were interrupted. Each call has
        // its own guard, so one failure doesn't keep the others from stopping.
        Guard(this, [&] { node->OnGraphStopped(); });
        node->SetRunning(false);
    }
    current = {};
    Guard(this, [&] { OnRunEnded(); });
    Guard(this, [&] { OnFinished.Raise(success); });
    if (onFinished) Guard(this, [&] { onFinished(success); });
}

void Graph::SetPaused(bool paused) {
    if (!isRunning || isPaused == paused) return;
    isPaused = paused;
    // On resuming, this also enters the nodes that queued up during the pause.
    Perform([&] {
        for (const auto& node : nodes.items) node->OnGraphPaused(paused);
    });
}

void Graph::DestroyNow() {
    Stop(false);
    Asset::DestroyNow();
}

}  // namespace Engine
