/*
 * Declares a progress condition whose saved state is the number of watched videos, while the
 * target comes from content.
 */
#pragma once

#include "core/facades/AdInfo.h"
#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

/// Becomes true once the player has watched `watchAdsCount` rewarded videos.
class ConditionViewAds final : public ConditionProgressable {
public:
    static void Describe(TypeBuilder<ConditionViewAds>& type);

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    // Clears the count alone; the target, the shown progress and the subscription are brought in
    // line by OnInit.
    void ResetCondition() override { watchedCount = 0; }
    std::vector<std::string> GetLocalizationParams() const override { return {std::to_string(watchAdsCount)}; }

private:
    void OnInit() override;
    void OnDeInit() override;
    void OnVideoShown(const AdResult& result);
    void UpdateProgress();

    int watchAdsCount = 0, watchedCount = 0;
};

}  // namespace Tolvar::SDK
