/*
 * Registers the fields of the ad unit records under the names that content uses, so that a
 * bundle's three lists of placements and its banner switch can be filled from data.
 */
#include "services/ads/BundleDataAds.h"

namespace Tolvar::SDK {

void AdPlacementData::Describe(TypeBuilder<AdPlacementData>& type) {
    type.Field("wrapperType", &AdPlacementData::wrapperType)
        .Field("companyID", &AdPlacementData::companyID)
        .Field("placementID", &AdPlacementData::placementID);
}

void BundleDataAds::Describe(TypeBuilder<BundleDataAds>& type) {
    type.Base<BundleData>()
        .Field("VideoAdPlacements", &BundleDataAds::VideoAdPlacements)
        .Field("InterstitialAdPlacements", &BundleDataAds::InterstitialAdPlacements)
        .Field("BannerAdPlacements", &BundleDataAds::BannerAdPlacements)
        .Field("UseBanners", &BundleDataAds::UseBanners);
}

}  // namespace Tolvar::SDK
