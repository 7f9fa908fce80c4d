/*
 * Keeps actions until their conditions hold. CallInQueue sorts an action in by priority and
 * subscribes to its conditions; when one of them reports a change, CheckQueue starts a routine
 * that passes over the queue 0.05 seconds later. RunReady then takes out the actions that are
 * ready and runs them. A delay is a condition too, which observes the clock's tick.
 */
#include <algorithm>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

void Delay::Condition::CallConditionModified() const {
    if (current) current->CheckQueue();
}

Delay::Conditions& Delay::Defaults() {
    static auto* defaults = new Conditions;
    return *defaults;
}

void Delay::CallInQueue(const OwnerKey& owner, Action<> action, Priority priority) {
    CallInQueue(owner, std::move(action), Defaults(), priority);
}

void Delay::CallInQueue(const OwnerKey& owner, Action<> action, Conditions conditions, Priority priority) {
    // Actions without an owner don't replace each other.
    if (!owner.IsEmpty()) RemoveFromQueue(owner);
    // Actions of equal priority keep the order in which they were queued: with priorities 1, 0, 0,
    // -1 a new 0 goes to index 3.
    const auto next = std::ranges::find_if(queue, [&](const QueueElem& other) { return other.priority < priority; });
    const QueueElem& added =
        *queue.insert(next, {owner, std::move(action), std::move(conditions), priority, ++lastNumber});
    // Goes through a copy, because `added` refers into `queue` and would dangle if a Subscribe
    // changed the queue.
    for (const Shared<Condition>& condition : Conditions(added.conditions)) {
        // Counts the uses of a shared condition, so that it is subscribed to once, by its first
        // action.
        if (conditionUsages[condition]++ == 0) condition->Subscribe();
    }
    // The conditions may hold already, and then no change would be reported.
    CheckQueue();
}

void Delay::CallInQueueLate(Action<> action, const OwnerKey& owner, int deltaSeconds,
                            std::optional<Conditions> conditions, Priority priority) {
    const Deadline end = deltaSeconds < 1 ? Deadline() : Deadline::In(deltaSeconds);
    CallInQueueAt(end, std::move(action), owner, std::move(conditions), priority);
}

void Delay::CallInQueueAt(const Deadline& end, Action<> action, const OwnerKey& owner,
                          std::optional<Conditions> conditions, Priority priority) {
    if (!current) {
        if (!isQuitting) Log::Error("Delay not loaded Yet");
        return;
    }
    // 30 seconds without a list leave the clock as the single condition, while 0 seconds take the
    // defaults. This must come before the deadline is added, which needs a list to go to.
    if (!conditions) conditions = end.IsSet() ? Conditions() : Defaults();
    if (end.IsSet()) conditions->push_back(MakeShared<DelayCondition>(end));
    current->CallInQueue(owner, std::move(action), *std::move(conditions), priority);
}

bool Delay::RemoveQueue(const OwnerKey& owner) { return current && current->RemoveFromQueue(owner); }

bool Delay::IsQueued(const OwnerKey& owner) const {
    return std::ranges::any_of(queue, [&](const QueueElem& element) { return element.owner == owner; });
}

bool Delay::IsWaitingForCall() const {
    return std::ranges::any_of(queue, [](const QueueElem& element) { return !CheckQueueValid(element.conditions); });
}

bool Delay::RemoveFromQueue(const OwnerKey& owner) {
    const auto found = std::ranges::find(queue, owner, &QueueElem::owner);
    return found != queue.end() && RemoveFromQueue(static_cast<int>(found - queue.begin()));
}

bool Delay::RemoveFromQueue(int index) {
    if (index < 0 || index >= std::ssize(queue)) return false;
    // Moved out first, because Release needs the conditions after the element is erased.
    const QueueElem removed = std::move(queue[static_cast<size_t>(index)]);
    queue.erase(queue.begin() + index);
    Release(removed.conditions);
    return true;
}

void Delay::Release(const Conditions& conditions) {
    for (const Shared<Condition>& condition : conditions) {
        const auto usage = conditionUsages.find(condition);
        // The subscription ends with the last use: a count of 2 drops to 1 and keeps it, the next
        // release removes it. The entry is erased before Unsubscribe, so the iterator isn't used
        // after foreign code has run.
        if (usage == conditionUsages.end() || --usage->second > 0) continue;
        conditionUsages.erase(usage);
        condition->Unsubscribe();
    }
}

void Delay::ClearQueue() {
    while (!queue.empty()) RemoveFromQueue(static_cast<int>(queue.size()) - 1);
    // Lets CheckQueue start a new routine later.
    checkerRoutine = {};
}

bool Delay::CheckQueueValid(const Conditions& conditions) {
    return std::ranges::all_of(conditions, [](const Shared<Condition>& condition) { return condition->IsValid(); });
}

void Delay::CheckQueue() {
    // Changes that come while a check is pending share its pass.
    if (!checkerRoutine.IsRunning()) checkerRoutine = Start(CheckSoon());
}

Routine<> Delay::CheckSoon() {
    co_await Seconds(0.05);
    checkerRoutine = {};  // changes made by an action schedule a new pass
    RunReady();
}

// Conditions are checked right before each action, because the previous one may have opened a window. Newly queued
// actions wait for the next pass, so that an action that queues itself can't loop for ever.
void Delay::RunReady() {
    // If this is 7, an action queued during the pass gets number 8 and is skipped below.
    const uint64_t last = lastNumber;
    for (size_t i = 0; i < queue.size();) {
        bool isReady = false;
        if (queue[i].number <= last) Guard(this, [&] { isReady = CheckQueueValid(queue[i].conditions); });
        if (!isReady) {
            ++i;
            continue;
        }
        // Copied and removed before it runs, so that an action can queue itself again under the
        // same owner without losing the new entry.
        const Action<> action = queue[i].action;
        RemoveFromQueue(static_cast<int>(i));
        // Handed to Call, the action runs in a later OnUpdate instead of within this pass.
        if (delayWithCall) {
            Call(action);
        } else if (action.IsLiving()) {
            Guard(this, action);
        }
        i = 0;  // it may have changed the queue in any way
    }
}

bool DelayCondition::IsValid() const { return startTime.IsOver(); }

void DelayCondition::Subscribe() { Clocks::OnTick.Add<&DelayCondition::Check>(this); }

void DelayCondition::Unsubscribe() { Clocks::OnTick.Remove<&DelayCondition::Check>(this); }

void DelayCondition::Check() const {
    // Ticks before the deadline cause no pass over the queue.
    if (IsValid()) CallConditionModified();
}

}  // namespace Tolvar::SDK
