#pragma once

#include "progression/achievements/AchievementCondition.h"

namespace Tolvar::SDK::Network {

/// Sets an achievement's count to the number of friends.
class AchievementConditionFriend final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionFriend>& type);
    bool IsIncremental() const override { return false; }

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK::Network
