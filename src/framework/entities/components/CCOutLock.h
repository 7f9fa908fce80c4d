#pragma once

#include "engine/events/Event.h"
#include "entities/components/CustomComponent.h"

namespace Tolvar::SDK {

/// Lets others lock an entity, for one purpose or another.
class CCOutLock final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCOutLock>& type);
    static constexpr const char* DefaultKey = "lock";
    using Reason = Action<bool(const std::string&)>;

    /// The reasons why it may be locked; each is asked with the purpose.
    Event<bool(const std::string&)> IsLocked;

    /// All is locked until the player's profile is loaded.
    bool CheckLock(const std::string& key = DefaultKey) const;
};

/// The same for any entity: one without a CCOutLock is never locked.
class CCOutLockController {
public:
    /// Lets the entity show its state anew.
    static bool IsLocked(EntityBase& entity, const std::string& key = CCOutLock::DefaultKey);
    static void AddLock(const EntityBase& entity, const CCOutLock::Reason& reason);
    static void RemoveLock(const EntityBase& entity, const CCOutLock::Reason& reason);
};

}  // namespace Tolvar::SDK
