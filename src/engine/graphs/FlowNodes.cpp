/*
 * Carries out the nodes that wait, set variables, call operations, and run actions or whole
 * graphs, and the comparison that tests can use. The graph calls Enter when the flow arrives. The
 * node then passes the flow on at once, or keeps itself running and gets Update calls until it is
 * done. Nodes that run an action or a graph hand the stop and pause of their own graph on to it,
 * and finish through Conclude, which picks the outputs.
 */
#include "engine/graphs/FlowNodes.h"

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "engine/types/Copier.h"

namespace Engine::Nodes {

void WaitSeconds::Describe(TypeBuilder<WaitSeconds>& type) {
    type.Base<GraphNode>().Field("seconds", &WaitSeconds::seconds);
}

void WaitSeconds::Enter() {
    // A flow that arrives during the wait starts it afresh. With 1 second and frames of 0.4, the
    // rest goes 0.6, 0.2, -0.2, so the third update continues. Even 0 seconds wait for the next
    // update.
    timeLeft = seconds.Get();
    KeepRunning();
}

void WaitSeconds::Update() {
    timeLeft -= Time::Delta();
    if (timeLeft <= 0) Continue();
}

void Finish::Describe(TypeBuilder<Finish>& type) { type.Base<GraphNode>().Field("success", &Finish::success); }

void TestingNode::Describe(TypeBuilder<TestingNode>& type) {
    type.Base<GraphNode>().Field("value", &TestingNode::value).Field("condition", &TestingNode::condition);
}

void TestingNode::OnGraphStarted() {
    // The condition stays enabled for the whole run, not just while the flow is at this node.
    if (condition) condition->Enable(GetGraph());
}

void TestingNode::OnGraphStopped() {
    if (condition) condition->Disable();
}

void SetVariable::Describe(TypeBuilder<SetVariable>& type) {
    type.Base<GraphNode>()
        .Field("variable", &SetVariable::variable)
        .Field("value", &SetVariable::value)
        .Field("add", &SetVariable::add);
}

void SetVariable::Enter() {
    variable.Set(add ? Value(variable.Get().To<double>() + value.Get().To<double>()) : value.Get());
    Continue();
}

void SetVariable::Check(const Graph&, FieldContext& context) const {
    const FieldContext::Step step(context, "variable");
    if (!variable.Source().starts_with('$')) context.Expect("a variable, as in $count");
}

void CallOperation::Describe(TypeBuilder<CallOperation>& type) {
    type.Base<GraphNode>()
        .Field("target", &CallOperation::target)
        .Field("operation", &CallOperation::operation)
        .Field("argument", &CallOperation::argument);
}

void CallOperation::Enter() {
    // An unbound, empty target means the agent. A bound one that yields nothing doesn't fall back
    // to it.
    const Ref<SceneObject> object = target.IsBound() || target.Get() ? target.Get() : Agent();
    if (const BoundOperation found = BoundOperation::Find(object.Get(), operation)) {
        found.Call(argument.Get());
    } else {
        Log::Error("The graph {} finds no operation \"{}\"", GetGraph().Name(), operation);
    }
    Continue();
}

void GraphAgent::Describe(TypeBuilder<GraphAgent>& type) {
    type.Base<GraphNode>().Property("Object", &GraphAgent::Agent);
}

void OutcomeNode::Describe(TypeBuilder<OutcomeNode>& type) {
    type.Base<GraphNode>().Property("Result", &OutcomeNode::result);
}

void OutcomeNode::Conclude(bool success) {
    result = success;
    const std::string_view outcome = success ? "Success" : "Failure";
    // With both linked, the outcome's nodes are queued before those of "Then". The caller must be
    // inside Perform: otherwise the first Continue could end the run before the second.
    if (IsLinked(outcome)) Continue(outcome);
    if (!IsLinked(outcome) || IsLinked("Then")) Continue("Then");
}

void TaskActionWithResult::Describe(TypeBuilder<TaskActionWithResult>& type) {
    type.Base<OutcomeNode>().Field("action", &TaskActionWithResult::action);
}

void TaskActionWithResult::Enter() {
    result = false;
    if (!action) return Conclude(true);
    if (IsRunning()) return;
    KeepRunning();
    // Executes at once, so an action that needs no time goes on in the same step.
    Update();
}

void TaskActionWithResult::Update() {
    // The action may stop the graph, which changes the ticket; its status then no longer counts.
    const uint64_t held = Ticket();
    const TaskStatus status = action->Execute(GetGraph());
    if (IsValid(held) && status != TaskStatus::Running) Conclude(status == TaskStatus::Success);
}

void TaskActionWithResult::OnGraphStopped() {
    if (action) action->Interrupt();
}

void TaskActionWithResult::OnGraphPaused(bool isPaused) {
    if (action) action->SetPaused(isPaused);
}

void RunGraph::Describe(TypeBuilder<RunGraph>& type) { type.Base<OutcomeNode>().Field("graph", &RunGraph::asset); }

void RunGraph::Enter() {
    if (IsRunning()) return;
    if (!asset) return Conclude(false);
    // Made once per run, and reused when the flow comes back.
    if (!instance) instance = CopyOf(*asset);
    // Must come before Ticket, whose value it changes, and before Start, which may already finish
    // the graph.
    KeepRunning();
    GraphStart start = GetGraph().StartOfSubGraph();
    start.onFinished = Action<bool>(this, [this, held = Ticket()](bool success) {
        if (IsValid(held)) Perform([&] { Conclude(success); });
    });
    instance->Start(std::move(start));
}

void RunGraph::Update() { instance->Update(); }

void RunGraph::OnGraphStopped() {
    if (!instance) return;
    // The node's ticket hasn't changed yet at this point, so the end would otherwise pass for a
    // result.
    instance->ForgetCompletion();
    instance->Stop(false);
}

void RunGraph::OnGraphPaused(bool isPaused) {
    if (instance) instance->SetPaused(isPaused);
}

void RunGraph::Check(const Graph&, FieldContext& context) const {
    if (!asset) context.Expect("a graph to run");
}

void CompareValues::Describe(TypeBuilder<CompareValues>& type) {
    type.Base<ConditionTask>()
        .Field("left", &CompareValues::left)
        .Field("is", &CompareValues::relation)
        .Field("right", &CompareValues::right);
}

bool CompareValues::OnCheck() {
    const Value a = left.Get(), b = right.Get();
    // Unequal values that aren't both numbers become unordered, for which NotEqual holds and the
    // other relations fail: "a" is neither less nor greater than "b".
    const std::partial_ordering order = a.IsNumber() && b.IsNumber() ? a.To<double>() <=> b.To<double>()
                                        : a == b                     ? std::partial_ordering::equivalent
                                                                     : std::partial_ordering::unordered;
    switch (relation) {
        case Relation::Equal:
            return order == 0;
        case Relation::NotEqual:
            return order != 0;
        case Relation::Less:
            return order < 0;
        case Relation::LessOrEqual:
            return order <= 0;
        case Relation::Greater:
            return order > 0;
        case Relation::GreaterOrEqual:
            return order >= 0;
    }
    return false;
}

}  // namespace Engine::Nodes
