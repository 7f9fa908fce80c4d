/*
 * Announces the types of ads, plugins and statistics to the type registry and hands their start
 * and reset functions to the engine's hooks. RegisterServicesTypes() is the single entry point,
 * and it registers the progression types before its own. The hook calls pass functions on without
 * running them here.
 */
#include "services/Types.h"

#include "engine/frame/Hooks.h"
#include "progression/Types.h"
#include "services/ads/AdEvents.h"
#include "services/ads/AdStages.h"
#include "services/ads/AppLovinMAX.h"
#include "services/ads/BannersTolvar.h"
#include "services/ads/ConditionViewAds.h"
#include "services/ads/InterstitialReward.h"
#include "services/ads/InterstitialsManager.h"
#include "services/ads/UIVideoClip.h"
#include "services/ads/VideoAdsManager.h"
#include "services/plugins/FirebaseController.h"
#include "services/plugins/MobileNotificationManager.h"
#include "services/plugins/NotificationScheduler.h"
#include "services/plugins/PluginManager.h"
#include "services/plugins/RemoteConfigData.h"
#include "services/sdk/AppEventsSdk.h"
#include "services/sdk/MetricsSdk.h"
#include "services/statistics/AppMetricaTolvar.h"
#include "services/statistics/AppsFlyerTolvar.h"
#include "services/statistics/GDC.h"
#include "services/statistics/RemoteLog.h"
#include "services/statistics/StatisticsDispatcher.h"
#include "services/statistics/StatisticsHandleFacebook.h"
#include "services/statistics/StatisticsHandleFirebase.h"
#include "services/statistics/StatisticsHandleTolvar.h"
#include "services/statistics/StatisticsTagsSynchronizer.h"

namespace Tolvar::SDK {

void RegisterServicesTypes() {
    RegisterProgressionTypes();
    // Registration and reset are separate lists. FirebaseController and RemoteConfigData, for
    // example, stand in both, while PluginManager is only registered and RemoteLog only has hooks.
    // A new type with static state therefore needs a line in each.
    Type::Register<AdNetworkManager>();
    Type::Register<AppLovinBanners>();
    Type::Register<AppLovinInterstitialsTolvar>();
    Type::Register<AppLovinMAX>();
    Type::Register<AppLovinVideosTolvar>();
    Type::Register<AppMetricaSettings>();
    Type::Register<AppMetricaTolvar>();
    Type::Register<AppsFlyerTolvar>();
    Type::Register<BannersTolvar>();
    Type::Register<BundleDataAds>();
    Type::Register<BundleDataAppMetrica>();
    Type::Register<BundleDataAppsFLyer>();
    Type::Register<BundleDataFacebook>();
    Type::Register<ClassTurner>();
    Type::Register<ConditionViewAds>();
    Type::Register<FirebaseBundlesData>();
    Type::Register<FirebaseController>();
    Type::Register<GDC>();
    Type::Register<IAPReview>();
    Type::Register<InterstitialReward>();
    Type::Register<InterstitialsManager>();
    Type::Register<NotificationScheduler>();
    Type::Register<Plugin>();
    Type::Register<PluginManager>();
    Type::Register<RemoteConfigData>();
    Type::Register<StatisticsDispatcher>();
    Type::Register<StatisticsHandleAppMetrica>();
    Type::Register<StatisticsHandleAppsflyer>();
    Type::Register<StatisticsHandleFacebook>();
    Type::Register<StatisticsHandleFirebase>();
    Type::Register<StatisticsHandleTolvar>();
    Type::Register<StatisticsTagsSynchronizer>();
    Type::Register<TutorialActionSkipAds>();
    Type::Register<TutorialConditionVideoLoaded>();
    Type::Register<UIBannerSpace>();
    Type::Register<UIVideoClip>();
    Type::Register<VideoAdsManager>();

    // These two functions set up subscriptions and are left until the first scene, instead of
    // running during registration.
    Hooks::AfterFirstScene(RemoteLog::SubscribeHandle);
    Hooks::AfterFirstScene(Ads::AdEvents::SubscribeEvents);

    // Static state outlives the objects that use it, so it has to be cleared explicitly.
    // AdLoadingQueue::Reset, for instance, drops the waiting ads and its routine handle. Without
    // its line here, entries from before a reset would remain in the queue.
    Hooks::Reset(AnalyticsSdk::Reset);
    Hooks::Reset(AppEventsSdk::Reset);
    Hooks::Reset(AttributionSdk::Reset);
    Hooks::Reset(MediationSdk::Reset);
    Hooks::Reset(MetricsSdk::Reset);
    Hooks::Reset(NotificationsSdk::Reset);
    Hooks::Reset(AdLoadingQueue::Reset);
    Hooks::Reset(MobileNotificationManager::Reset);
    Hooks::Reset(AppMetricaTolvar::Reset);
    Hooks::Reset(FirebaseController::Reset);
    Hooks::Reset(RemoteConfigData::Reset);
    Hooks::Reset(RemoteLog::Reset);
    Hooks::Reset(StatisticsHandleTolvar::Reset);
}

}  // namespace Tolvar::SDK
