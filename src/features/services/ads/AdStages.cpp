/*
 * Implements tutorial steps that control skipping videos and wait for one to be available. The
 * allowance is a SkipAllowance in the state of the root's run, which Allow and Disallow both look
 * up, so a later step can withdraw what an earlier one gave.
 */
#include "services/ads/AdStages.h"

#include "core/facades/AdsTolvar.h"
#include "progression/stages/ITutorialStageController.h"
#include "progression/stages/StageRun.h"

namespace Tolvar::SDK {

namespace {

/// Lives as long as the run of the tutorial that gave it.
struct SkipAllowance {
    bool isGiven = false;
    Subscriptions hook;
};

}  // namespace

void TutorialActionSkipAds::Describe(TypeBuilder<TutorialActionSkipAds>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/SkipAds")
        .Field("IsSkipped", &TutorialActionSkipAds::IsSkipped)
        .Field("AllowedTag", &TutorialActionSkipAds::AllowedTag);
}

std::string TutorialActionSkipAds::Autoname() const {
    if (!IsSkipped) return ": Disable";
    return ": " + (AllowedTag.empty() ? "Any" : AllowedTag);
}

void TutorialActionSkipAds::Begin() {
    // Without a root nothing changes, but the step still completes, so the tutorial can't get
    // stuck here.
    if (ITutorialStageController* root = Root()) IsSkipped ? Allow(*root, AllowedTag) : Disallow(*root);
    Complete();
}

void TutorialActionSkipAds::Allow(ITutorialStageController& root, const std::string& tag) {
    SkipAllowance& allowance = root.Run().State<SkipAllowance>();
    // The exchange returns the old flag. After Allow with "a", a call with "b" returns here and
    // only "a" can be skipped, until Disallow resets the flag.
    if (std::exchange(allowance.isGiven, true)) return;
    // The tag is copied because the handler outlives this call. It only ever sets isAllowed to
    // true, so it can't revoke what another subscriber granted.
    const auto skipIt = [tag](bool& isAllowed, const std::string& actionID) {
        if (tag.empty() || tag == actionID) isAllowed = true;
    };
    allowance.hook.Add(AdsTolvar::AllowSkipVideos, &root.AsComponent(), skipIt);
}

void TutorialActionSkipAds::Disallow(ITutorialStageController& root) {
    SkipAllowance& allowance = root.Run().State<SkipAllowance>();
    // Flag and subscription must be reset together, or a later Allow would return early without a
    // handler.
    allowance.isGiven = false;
    allowance.hook.Clear();
}

void TutorialConditionVideoLoaded::Describe(TypeBuilder<TutorialConditionVideoLoaded>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/VideoLoaded")
        .Field("adTag", &TutorialConditionVideoLoaded::adTag);
}

void TutorialConditionVideoLoaded::Begin() {
    CompleteWhen(AdsTolvar::OnVideoReady, [this] { return AdsTolvar::RewardVideoReady(adTag); });
}

}  // namespace Tolvar::SDK
