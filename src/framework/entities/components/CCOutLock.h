#pragma once

#include "engine/events/Event.h"
#include "entities/components/CustomComponent.h"

namespace Tolvar::SDK {

/// Lets other systems lock an entity. A string key identifies which use of the entity is being checked.
class CCOutLock final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCOutLock>& type);
    static constexpr const char* DefaultKey = "lock";
    using Reason = Action<bool(const std::string&)>;

    /// Each listener receives the key and returns true to lock the entity for that use.
    Event<bool(const std::string&)> IsLocked;

    /// Returns whether the entity is locked for `key`. Always true until the player's profile has loaded.
    bool CheckLock(const std::string& key = DefaultKey) const;
};

/// Lock operations that accept any entity. An entity without a `CCOutLock` is never locked.
class CCOutLockController {
public:
    /// Returns whether `entity` is locked for `key`. As a side effect, it makes the entity refresh its displayed state.
    static bool IsLocked(EntityBase& entity, const std::string& key = CCOutLock::DefaultKey);
    static void AddLock(const EntityBase& entity, const CCOutLock::Reason& reason);
    static void RemoveLock(const EntityBase& entity, const CCOutLock::Reason& reason);
};

}  // namespace Tolvar::SDK
