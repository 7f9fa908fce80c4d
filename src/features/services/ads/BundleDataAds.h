#pragma once

#include <string>
#include <vector>

#include "core/config/Bundle.h"
#include "core/data/TypeSerialized.h"

namespace Tolvar::SDK {

/// One ad unit of one network.
struct AdPlacementData {
    static void Describe(TypeBuilder<AdPlacementData>& type);

    /// The subclass of AdNetwork that serves the unit.
    TypeSerialized wrapperType = nullptr;
    /// The key with which that network is initialised.
    std::string companyID;
    /// The network's identifier of the unit.
    std::string placementID;
};

/// The ad units of one build.
class BundleDataAds final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataAds>& type);

    std::vector<AdPlacementData> VideoAdPlacements, InterstitialAdPlacements, BannerAdPlacements;
    /// Banner wrappers do nothing unless this is set.
    bool UseBanners = false;
};

namespace ExBundleDataAds {
inline Ref<BundleDataAds> Ads(const Bundle& bundle) { return bundle.GetData<BundleDataAds>(); }
}  // namespace ExBundleDataAds

}  // namespace Tolvar::SDK
