#pragma once

#include <string>

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Lets the player have a video's reward even if no video is available, until the tutorial stops or withdraws it.
class TutorialActionSkipAds final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSkipAds>& type);

    /// Allows skipping the videos of `tag`, or all if it is empty. A root keeps its first allowance.
    static void Allow(ITutorialStageController& root, const std::string& tag);
    static void Disallow(ITutorialStageController& root);

    std::string Autoname() const override;

private:
    void Begin() override;

    bool IsSkipped = true;  // false withdraws the allowance
    std::string AllowedTag;
};

/// Waits until a rewarded video may be offered for `adTag`.
class TutorialConditionVideoLoaded final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionVideoLoaded>& type);

private:
    void Begin() override;

    std::string adTag;
};

}  // namespace Tolvar::SDK
