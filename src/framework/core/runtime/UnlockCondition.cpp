/*
 * Caches the result of an unlock check and raises an event when a re-check passes.
 */
#include "core/runtime/UnlockCondition.h"

namespace Tolvar::SDK {

void UnlockCondition::Describe(TypeBuilder<UnlockCondition>&) {}

bool UnlockCondition::Init(Ref<Tracked> newOwner) {
    owner = newOwner;
    return isUnlocked = true;
}

bool UnlockCondition::IsUnlocked(bool showLockMessage) {
    // While locked, each query checks again. Once unlocked, only a dynamic condition does; others
    // keep the cached result until Lock clears it.
    if (!isUnlocked || IsDynamicCondition()) isUnlocked = CheckUnlocked(showLockMessage);
    return isUnlocked;
}

void UnlockCondition::TryUnlock() {
    if (IsUnlocked()) unlocked.Raise();
}

bool ExUnlockCondition::InitWithDebug(IUnlockCondition& condition, Ref<Tracked> owner, std::string caller) {
    if (auto* known = dynamic_cast<UnlockCondition*>(&condition)) known->Caller = std::move(caller);
    return condition.Init(owner);
}

}  // namespace Tolvar::SDK
