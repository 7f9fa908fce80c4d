/*
 * Rechecks the condition whenever a profile is loaded, and counts it as fulfilled once the current
 * profile has an active game profile, whose id is then not 0.
 */
#include "network/profiles/UnlockConditionGameProfile.h"

#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

bool UnlockConditionGameProfile::Init(Ref<Tracked> newOwner) {
    UnlockConditionPlayer::Init(newOwner);
    // Removing first keeps a repeated Init from subscribing twice.
    ProfileDispatcher::OnLoadProfile.Remove<&UnlockConditionGameProfile::TryUnlock>(this);
    ProfileDispatcher::OnLoadProfile.Add<&UnlockConditionGameProfile::TryUnlock>(this);
    Lock();
    return IsUnlocked();
}

void UnlockConditionGameProfile::Unsubscribe() {
    ProfileDispatcher::OnLoadProfile.Remove<&UnlockConditionGameProfile::TryUnlock>(this);
    UnlockConditionPlayer::Unsubscribe();
}

bool UnlockConditionGameProfile::CheckUnlocked(bool) { return ProfileDispatcher::GetCurrent()->activeProfileID != 0; }

}  // namespace Tolvar::SDK::Network
