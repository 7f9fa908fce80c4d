#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// Decides whether a piece of content is available and can tell the player why not. It is asked, not observed.
class IUnlockCondition : public Counted {
public:
    /// Whether it is unlocked already; else it listens from here on for what can unlock it.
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

    /// Who it was initialised for: a player, an entity.
    Ref<Tracked> Owner() const { return owner; }

protected:
    /// One that may lock again is asked afresh each time; the others keep a yes for good.
    virtual bool IsDynamicCondition() const { return false; }
    /// With the flag set, a no is explained in a toast.
    virtual bool CheckUnlocked(bool showLockMessage) = 0;
    /// Heirs call it when something that they listen to has changed.
    void TryUnlock();
    void Lock() { isUnlocked = false; }

private:
    Event<> unlocked;
    Ref<Tracked> owner;
    bool isUnlocked = false;
};

}  // namespace Tolvar::SDK
