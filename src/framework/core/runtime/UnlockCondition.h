#pragma once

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
    void Unsubscribe() override { owner = nullptr; }
    Event<>& OnUnlocked() override { return unlocked; }
    bool IsUnlocked(bool showLockMessage = false) override;

    /// Returns the player or entity that was passed to Init.
    Ref<Tracked> Owner() const { return owner; }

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

}  // namespace Tolvar::SDK
