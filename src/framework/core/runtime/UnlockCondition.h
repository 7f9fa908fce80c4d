#pragma once

#include <concepts>
#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// Decides whether content is available and can tell the player why it isn't. Callers query it with IsUnlocked.
class IUnlockCondition : public Counted {
public:
    /// Returns true if it is already unlocked; otherwise subscribes to whatever can unlock it.
    virtual bool Init(Ref<Tracked> owner) = 0;
    virtual void Unsubscribe() = 0;
    virtual Event<>& OnUnlocked() = 0;
    virtual bool IsUnlocked(bool showLockMessage = false) = 0;
};

class IUnlockConditionList {
public:
    virtual ~IUnlockConditionList() = default;
    virtual std::vector<Shared<IUnlockCondition>> Conditions() const = 0;
};

class UnlockCondition : public IUnlockCondition {
public:
    static void Describe(TypeBuilder<UnlockCondition>& type);

    bool Init(Ref<Tracked> newOwner) override;
    /// Initialises the condition without an owner and records who did so.
    template<std::convertible_to<std::string> Text>
        requires(!std::is_null_pointer_v<Text>)
    bool Init(const Text& caller) {
        Caller = caller;
        return Init(Ref<Tracked>());
    }
    void Unsubscribe() override { owner = nullptr; }
    Event<>& OnUnlocked() override { return unlocked; }
    bool IsUnlocked(bool showLockMessage = false) override;

    /// Returns the player or entity that was passed to Init.
    Ref<Tracked> Owner() const { return owner; }
    /// The code that initialised the condition. It is only a debugging aid.
    std::string Caller = "Use InitWithDebug to get this info";

protected:
    /// A dynamic condition can lock again and is re-evaluated on every query. Others stay unlocked once they are.
    virtual bool IsDynamicCondition() const { return false; }
    /// Evaluates the condition. If it fails and `showLockMessage` is set, shows the reason in a toast.
    virtual bool CheckUnlocked(bool showLockMessage) = 0;
    /// Re-evaluates the condition. Subclasses call it when something that they observe has changed.
    void TryUnlock();
    void Lock() { isUnlocked = false; }

private:
    Event<> unlocked;
    Ref<Tracked> owner;
    bool isUnlocked = false;
};

namespace ExUnlockCondition {
/// Initialises the condition and, if it is an UnlockCondition, records `caller` in it.
bool InitWithDebug(IUnlockCondition& condition, Ref<Tracked> owner = {}, std::string caller = {});
}  // namespace ExUnlockCondition

}  // namespace Tolvar::SDK
