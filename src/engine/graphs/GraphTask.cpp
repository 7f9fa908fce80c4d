/*
 * Keeps the run-time state of actions and conditions. Execute starts or updates an action, and
 * hands out its result once after EndAction has set it. Enable and Disable act only on a change,
 * so repeated calls reach OnEnable or OnDisable once.
 */
#include "engine/graphs/GraphTask.h"

#include "engine/graphs/Graph.h"
#include "engine/time/Time.h"

namespace Engine {

void GraphTask::Describe(TypeBuilder<GraphTask>& type) { type.Field("agent", &GraphTask::agent); }

std::string GraphTask::Info() const { return std::string(Type::Of(*this).ShortName()); }

Ref<SceneObject> GraphTask::Agent() const {
    const Ref<SceneObject> own = agent.Get();
    // A bound `agent` that yields nothing stays empty; only an unbound one falls back to the
    // graph's agent.
    return own || agent.IsBound() || !graph ? own : graph->Agent();
}

TaskStatus ActionTask::Execute(Graph& owner) {
    if (status == TaskStatus::Resting) {
        graph = &owner;
        status = TaskStatus::Running;
        OnExecute();
    } else if (status == TaskStatus::Running) {
        OnUpdate();
    }
    return IsRunning() ? status : std::exchange(status, TaskStatus::Resting);
}

void ActionTask::EndAction(bool success) {
    if (!IsRunning()) return;
    // Set before OnStop, so that a nested EndAction returns at once.
    status = success ? TaskStatus::Success : TaskStatus::Failure;
    OnStop(false);
}

void ActionTask::Interrupt() {
    if (std::exchange(status, TaskStatus::Resting) == TaskStatus::Running) OnStop(true);
}

void ActionTask::SetPaused(bool isPaused) {
    if (IsRunning()) OnPaused(isPaused);
}

void ConditionTask::Describe(TypeBuilder<ConditionTask>& type) {
    type.Base<GraphTask>().Field("invert", &ConditionTask::invert);
}

void ConditionTask::Enable(Graph& owner) {
    graph = &owner;
    if (!std::exchange(isEnabled, true)) OnEnable();
}

void ConditionTask::Disable() {
    trueUntilFrame.reset();
    if (std::exchange(isEnabled, false)) OnDisable();
}

bool ConditionTask::Check() {
    // Taken out by the check, so one report serves one check. Reported in frame 10, it holds
    // through frame 11 and has expired in frame 12.
    const std::optional<uint64_t> until = std::exchange(trueUntilFrame, std::nullopt);
    return ((until && Time::FrameNumber() <= *until) || OnCheck()) != invert;
}

void ConditionTask::ReportTrueOnce() { trueUntilFrame = Time::FrameNumber() + 1; }

}  // namespace Engine
