#pragma once

#include "progression/achievements/AchievementCondition.h"

namespace Tolvar::SDK {

/// Counts a step for each road cell that the player buys.
class AchievementConditionRoadBuy final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionRoadBuy>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
