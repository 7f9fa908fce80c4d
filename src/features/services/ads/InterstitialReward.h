#pragma once

#include <string>
#include <vector>

#include "core/facades/AdInfo.h"
#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// Thanks the player for each interstitial with a gift, and with a dialog whose button leads to the bank.
class InterstitialReward final : public Component {
public:
    static void Describe(TypeBuilder<InterstitialReward>& type);

    void OnStart() override;

private:
    void GiveGift(const AdResult& result);

    std::vector<ItemLight> rewardItems;
    std::string title = "inter_title", message = "inter_message", button = "inter_button";
};

}  // namespace Tolvar::SDK
