/*
 * Counts successful rewarded videos towards a target and saves the count. The event of the ads
 * facade drives it: each counted result raises the counter, refreshes the progress and may
 * complete the condition.
 */
#include "services/ads/ConditionViewAds.h"

#include "core/data/JSONHelper.h"
#include "core/facades/AdsTolvar.h"

namespace Tolvar::SDK {

void ConditionViewAds::Describe(TypeBuilder<ConditionViewAds>& type) {
    type.Name("TolvarSDK.RewardableContracts.ConditionViewAds")
        .Base<ConditionProgressable>()
        .Field("watchAdsCount", &ConditionViewAds::watchAdsCount);
}

void ConditionViewAds::OnInit() {
    // Unsubscribes first, so that a repeated OnInit can't count one video twice.
    OnDeInit();
    // A target of 0, or a restored count that already reaches the target, needs no subscription:
    // UpdateProgress completes the condition at once.
    if (watchedCount < watchAdsCount) AdsTolvar::OnVideoShown.Add<&ConditionViewAds::OnVideoShown>(this);
    UpdateProgress();
}

void ConditionViewAds::OnDeInit() { AdsTolvar::OnVideoShown.Remove<&ConditionViewAds::OnVideoShown>(this); }

void ConditionViewAds::OnVideoShown(const AdResult& result) {
    if (IsTrue() || !result.isOK) return;
    ++watchedCount;
    UpdateProgress();
}

void ConditionViewAds::UpdateProgress() {
    SetTargetValue(static_cast<float>(watchAdsCount));
    SetCurrentValue(static_cast<float>(watchedCount));
    if (watchedCount >= watchAdsCount) SetTrue(true);
}

Shared<JsonObject> ConditionViewAds::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("watched_ads", watchedCount);
    return saved;
}

void ConditionViewAds::Deserialize(const Shared<JsonObject>& saved) {
    watchedCount = JSONHelper::Get(saved, "watched_ads", 0);
}

}  // namespace Tolvar::SDK
