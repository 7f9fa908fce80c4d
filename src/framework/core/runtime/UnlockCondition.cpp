#include "core/runtime/UnlockCondition.h"

namespace Tolvar::SDK {

void UnlockCondition::Describe(TypeBuilder<UnlockCondition>&) {}

bool UnlockCondition::Init(Ref<Tracked> newOwner) {
    owner = newOwner;
    return isUnlocked = true;
}

bool UnlockCondition::IsUnlocked(bool showLockMessage) {
    if (!isUnlocked || IsDynamicCondition()) isUnlocked = CheckUnlocked(showLockMessage);
    return isUnlocked;
}

void UnlockCondition::TryUnlock() {
    if (IsUnlocked()) unlocked.Raise();
}

}  // namespace Tolvar::SDK
