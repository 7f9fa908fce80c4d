#pragma once

#include <functional>
#include <unordered_map>
#include <vector>

#include "core/runtime/DelayPriority.h"
#include "engine/events/Event.h"
#include "engine/objects/OwnerKey.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The scheduler: hands work to the main thread, defers it by game time, and queues it until the game is in a state
/// where it may run. One component in the scene that stays loaded; its work comes before everybody else's.
class Delay final : public Component {
public:
    static void Describe(TypeBuilder<Delay>& type);
    /// Start-up hook, before the first scene.
    static void Init() { isQuitting = false; }
    static void Reset();

    // Hand-offs and timed calls --------------------------------------------------------------------------------------

    /// Runs it at the start of the next frame, the newest first. The only operation for other threads, which must not
    /// touch objects: an Action is for the main thread alone.
    static void Call(std::function<void()> call);
    static void Call(Action<> action);
    /// After so many seconds of game time, and one frame later still. A new call under a key replaces the old one.
    static void CallIn(Action<> action, double seconds, const OwnerKey& key = {});
    static bool CancelCallIn(const OwnerKey& key);
    static bool GotCallIn(const OwnerKey& key);

    /// Runs a routine on the scheduler: it belongs to no particular object. Empty when there is no scheduler.
    template<class T>
    static RoutineRef<T> Coroutine(Routine<T> routine) {
        return current ? current->Start(std::move(routine)) : RoutineRef<T>();
    }
    static void StopCoroutineNow(RoutineRef<>& routine);

    static Ref<Delay> Queue() { return current; }

    /// Whether the game is in the background. Focus and pause notices both tell; each change is raised once.
    static bool isPaused() { return inBackground; }
    static void SetPaused(bool paused);
    static StaticEvent<bool> OnPaused;

    // The queue ------------------------------------------------------------------------------------------------------

    using Priority = DelayPriority;

    /// What must hold before a queued action may run. One object may stand in many lists.
    class Condition : public Counted {
    public:
        /// Cheap and without side effects: asked in every pass.
        virtual bool IsValid() const = 0;
        /// From here on, tells by CallConditionModified that it may have become true.
        virtual void Subscribe() = 0;
        virtual void Unsubscribe() = 0;

        void CallConditionModified() const;
    };
    using Conditions = std::vector<Shared<Condition>>;

    /// What holds for actions queued without conditions of their own; the game fills it before the first scene.
    static Conditions& Defaults();

    /// Runs the action as soon as all conditions hold, by default the common ones. A new one of the same owner replaces
    /// the old one.
    void CallInQueue(const OwnerKey& owner, Action<> action, Conditions conditions, Priority priority = {});
    void CallInQueue(const OwnerKey& owner, Action<> action, Priority priority = {});

    /// Queues it to run no earlier than so many whole seconds from now. With a delay it waits for the clock alone
    /// unless conditions are given; without one, for the common conditions.
    static void CallInQueueLate(Action<> action, const OwnerKey& owner = {}, int deltaSeconds = 0,
                                Conditions conditions = {}, Priority priority = {});
    /// The same for a moment on the scale of Clocks::time.
    static void CallInQueueAt(int64_t time, Action<> action, const OwnerKey& owner = {}, Conditions conditions = {},
                              Priority priority = {});
    static bool RemoveQueue(const OwnerKey& owner);

    bool IsQueued(const OwnerKey& owner) const;
    bool IsEmpty() const { return queue.empty(); }
    /// Whether some action still has to wait.
    bool IsWaitingForCall() const;
    bool RemoveFromQueue(const OwnerKey& owner);
    bool RemoveFromQueue(int index);
    static bool CheckQueueValid(const Conditions& conditions);
    static bool CheckQueueValid() { return CheckQueueValid(Defaults()); }
    /// Looks in a moment which actions may run now.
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

/// Holds from a moment of the clock on.
class DelayCondition final : public Delay::Condition {
public:
    explicit DelayCondition(int64_t time) : startTime(time) {}

    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void Check() const;

    int64_t startTime;
};

}  // namespace Tolvar::SDK
