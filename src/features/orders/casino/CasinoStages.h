#pragma once

#include "progression/achievements/AchievementCondition.h"

namespace Tolvar::SDK {

/// Fixes the prize of the next spin. The wheel must have a CasinoWeightedRewardGenerator.
class TutorialPresetRouletteReward final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialPresetRouletteReward>& type);

    /// The position of the prize in the generator's list. Any other number clears the preset.
    int rewardIndex = -1;
    /// Only labels the stage.
    std::string dropReward;

    std::string Autoname() const override { return "PresetReward: " + (dropReward.empty() ? "None" : dropReward); }

private:
    void Begin() override;
};

/// Counts the prizes taken from the wheel.
class AchievementConditionCasinoReward final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionCasinoReward>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
