#pragma once

#include "core/facades/AdInfo.h"

namespace Tolvar::SDK {

namespace Ads {

/// Reports watched ads and their revenue to Statistics.
class AdEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
    static void SetRevenueEvent(const AdInfo& adInfo);
};

}  // namespace Ads

}  // namespace Tolvar::SDK
