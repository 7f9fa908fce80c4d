#include "network/social/AchievementConditionFriend.h"

#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

void AchievementConditionFriend::Describe(TypeBuilder<AchievementConditionFriend>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/Friend")
        .Constant("Description", "Подружиться с кем-либо для выполнения условия достижения.");
}

void AchievementConditionFriend::Begin() {
    const auto count = [] { return static_cast<int>(ProfileDispatcher::Friends.size()); };
    if (count() > 0 && count() != Steps) return CompleteWith(count());
    Steps = count();
    // An answer announces the friends one by one, so the count may grow several times.
    Listen(ProfileDispatcher::OnLoadProfile, [this, count] {
        if (count() > Steps) CompleteWith(count());
    });
}

}  // namespace Tolvar::SDK::Network
