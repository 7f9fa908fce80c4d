#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "core/runtime/Deadline.h"
#include "core/runtime/DelayPriority.h"
#include "engine/events/Event.h"
#include "engine/objects/OwnerKey.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The scheduler. It passes work to the main thread, delays it by game time, or queues it until conditions hold. There
/// is one instance, in the persistent scene, and it updates before all other components.
class Delay final : public Component {
public:
    static void Describe(TypeBuilder<Delay>& type);
    /// Start-up hook, before the first scene.
    static void Init() { isQuitting = false; }
    static void Reset();

    // Hand-offs and timed calls --------------------------------------------------------------------------------------

    /// Runs `call` at the start of the next frame, newest first. Only the std::function overload may be used from other
    /// threads, which must not touch objects.
    static void Call(std::function<void()> call);
    static void Call(Action<> action);
    /// Runs `action` one frame after `seconds` of game time have passed. It replaces a pending call with the same key.
    static void CallIn(Action<> action, double seconds, const OwnerKey& key = {});
    static bool CancelCallIn(const OwnerKey& key);
    static bool GotCallIn(const OwnerKey& key);

    /// Runs a routine on the scheduler, independent of any other object. If there is no scheduler yet, the handle is
    /// empty and nothing runs; SmartCoroutine works even then.
    template<class T>
    static RoutineRef<T> Coroutine(Routine<T> routine) {
        return current ? current->Start(std::move(routine)) : RoutineRef<T>();
    }
    static void StopCoroutineNow(RoutineRef<>& routine);

    static Ref<Delay> Queue() { return current; }

    /// Returns whether the game is in the background, based on both focus and pause notifications. OnPaused is raised
    /// once per change.
    static bool isPaused() { return inBackground; }
    static void SetPaused(bool paused);
    static StaticEvent<bool> OnPaused;

    // The queue ------------------------------------------------------------------------------------------------------

    using Priority = DelayPriority;

    /// A precondition of queued actions. One instance may be shared by many actions.
    class Condition : public Counted {
    public:
        /// Called in every pass over the queue, so it must be cheap and free of side effects.
        virtual bool IsValid() const = 0;
        /// Starts observing. Implementations call CallConditionModified when the condition may have become true.
        virtual void Subscribe() = 0;
        virtual void Unsubscribe() = 0;

        void CallConditionModified() const;
    };
    using Conditions = std::vector<Shared<Condition>>;

    /// Returns the conditions for actions queued without their own. The game fills the list before the first scene.
    static Conditions& Defaults();

    /// Runs `action` as soon as all conditions hold, by default those of Defaults. It replaces a queued action with the
    /// same owner.
    void CallInQueue(const OwnerKey& owner, Action<> action, Conditions conditions, Priority priority = {});
    void CallInQueue(const OwnerKey& owner, Action<> action, Priority priority = {});

    /// Queues `action` to run after at least `deltaSeconds`. Without explicit conditions, a delayed action waits only
    /// for the clock, and an undelayed one for the default conditions. An explicitly empty list, `Conditions()`, adds
    /// no condition.
    static void CallInQueueLate(Action<> action, const OwnerKey& owner = {}, int deltaSeconds = 0,
                                std::optional<Conditions> conditions = {}, Priority priority = {});
    /// Like CallInQueueLate, but runs `action` when `end` is over. One that isn't set counts as no delay.
    static void CallInQueueAt(const Deadline& end, Action<> action, const OwnerKey& owner = {},
                              std::optional<Conditions> conditions = {}, Priority priority = {});
    static bool RemoveQueue(const OwnerKey& owner);

    bool IsQueued(const OwnerKey& owner) const;
    bool IsEmpty() const { return queue.empty(); }
    /// Returns whether some action still has to wait.
    bool IsWaitingForCall() const;
    bool RemoveFromQueue(const OwnerKey& owner);
    bool RemoveFromQueue(int index);
    static bool CheckQueueValid(const Conditions& conditions);
    static bool CheckQueueValid() { return CheckQueueValid(Defaults()); }
    /// Schedules a pass that runs the queued actions whose conditions hold.
    void CheckQueue();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct QueueElem {
        OwnerKey owner;
        Action<> action;
        Conditions conditions;
        Priority priority;
        uint64_t number;
    };

    Routine<> CallAfter(Action<> action, double seconds, OwnerKey key);
    Routine<> CheckSoon();
    void RunReady();
    void Release(const Conditions& conditions);
    void ClearQueue();
    static void NoteQuit() { isQuitting = true; }

    static Ref<Delay> current;
    static constinit bool isQuitting, inBackground;

    bool delayWithCall = false;
    std::vector<QueueElem> queue;
    uint64_t lastNumber = 0;
    std::unordered_map<Shared<Condition>, int> conditionUsages;
    RoutineRef<> checkerRoutine;
};

/// A condition that holds once a deadline is over.
class DelayCondition final : public Delay::Condition {
public:
    explicit DelayCondition(const Deadline& end) : startTime(end) {}

    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void Check() const;

    Deadline startTime;
};

}  // namespace Tolvar::SDK
