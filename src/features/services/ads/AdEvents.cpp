/*
 * Turns the ad facades' events into Statistics events, one for each viewing that counts, each
 * total raised and each payment. SubscribeEvents connects only free functions and static methods,
 * so no object has to stay alive for the reports.
 */
#include "services/ads/AdEvents.h"

#include "core/facades/AdsTolvar.h"
#include "core/facades/InterstitialsTolvar.h"
#include "core/facades/Statistics.h"

namespace Tolvar::SDK {

namespace {

void ReportShownAd(const AdResult& result) {
    // A viewing that doesn't count sends nothing.
    if (result.isOK) Statistics::SetEvent(StatEvent::AD, {StatParameter(result.tag), StatParameter(result.network)});
}

// The total becomes part of the reported text, so a total of 5 is sent as "AD5".
void ReportAdTotal(int total) { Statistics::SetEvent(StatEvent::EVENT, {"AD" + std::to_string(total)}); }

}  // namespace

void Ads::AdEvents::SubscribeEvents() {
    AdsTolvar::OnVideoShown.Add<&ReportShownAd>();
    InterstitialsTolvar::OnInterShown.Add<&ReportShownAd>();
    AdsTolvar::OnTotalAdsWatched.Add<&ReportAdTotal>();
    AdsTolvar::OnVideoPaid.Add<&SetRevenueEvent>();
    InterstitialsTolvar::OnInterPaid.Add<&SetRevenueEvent>();
}

void Ads::AdEvents::SetRevenueEvent(const AdInfo& adInfo) {
    // Videos and interstitials share this handler, so the format and unit name have to tell their
    // payments apart.
    Statistics::SetEvent(StatEvent::REVENUE, {{"ad_platform", adInfo.Platform},
                                              {"ad_source", adInfo.Source},
                                              {"ad_format", adInfo.Format},
                                              {"ad_unit_name", adInfo.UnitName},
                                              StatParameterDouble("value", adInfo.Revenue),
                                              {"currency", adInfo.Currency}});
}

}  // namespace Tolvar::SDK
