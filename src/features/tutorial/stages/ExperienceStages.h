#pragma once

#include "progression/stages/TutorialStage.h"

// Stages about the player's level. By default they wait for the experience bar, so the scene must have one.

namespace Tolvar::SDK {

/// Gives experience. If the amount comes out as 0 or less, it gives nothing and doesn't wait.
class TutorialActionGiveExp final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionGiveExp>& type);

    /// `GiveExp` is the amount, the total to reach, or for ToPercentage a percentage of the next level's total.
    enum class Type { ExactValue, ToLevel, ToNextLevel, ToPercentage, ToExactValue };

    Type GiveType = Type::ToNextLevel;
    int Level = -1;
    int GiveExp = 0;
    bool WaitForAnim = true;

private:
    void Begin() override;
    double Amount() const;
};

/// Waits until the player has at least `Level`.
class TutorialConditionOnLevel final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionOnLevel>& type);

    int Level = 1;
    bool WaitForAnimation = true;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
