/*
 * Lets outside listeners decide whether an entity is locked. AddLock and RemoveLock manage the
 * listeners on the entity's lock component, and IsLocked asks them anew on each call, so no result
 * is stored.
 */
#include "entities/components/CCOutLock.h"

#include "entities/components/CustomComponentsController.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void CCOutLock::Describe(TypeBuilder<CCOutLock>& type) { type.Name("CCOutLock").Base<CustomComponent>(); }

bool CCOutLock::CheckLock(const std::string& key) const {
    if (!Player::Current() || !Player::Current()->IsLoaded()) return true;
    // A key that is empty or consists of spaces falls back to `DefaultKey`. One listener that
    // returns true is enough to lock.
    return IsLocked.Any(key.find_first_not_of(' ') == std::string::npos ? DefaultKey : key);
}

bool CCOutLockController::IsLocked(EntityBase& entity, const std::string& key) {
    const auto lock = CustomComponentsController::GetCustomComponent<CCOutLock>(entity);
    const bool isLocked = lock && lock->CheckLock(key);
    entity.StateChange(entity.CurrentEntityState());
    return isLocked;
}

void CCOutLockController::AddLock(const EntityBase& entity, const CCOutLock::Reason& reason) {
    // Without a `CCOutLock` the reason is dropped, not kept for a component added later.
    if (const auto lock = CustomComponentsController::GetCustomComponent<CCOutLock>(entity)) lock->IsLocked.Add(reason);
}

void CCOutLockController::RemoveLock(const EntityBase& entity, const CCOutLock::Reason& reason) {
    if (const auto lock = CustomComponentsController::GetCustomComponent<CCOutLock>(entity)) {
        lock->IsLocked.Remove(reason);
    }
}

}  // namespace Tolvar::SDK
