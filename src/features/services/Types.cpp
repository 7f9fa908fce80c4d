#include "services/Types.h"

#include "engine/frame/Hooks.h"
#include "items/Types.h"
#include "services/plugins/FirebaseController.h"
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
    RegisterItemTypes();
    Type::Register<AppMetricaSettings>();
    Type::Register<AppMetricaTolvar>();
    Type::Register<AppsFlyerTolvar>();
    Type::Register<BundleDataAppMetrica>();
    Type::Register<BundleDataAppsFLyer>();
    Type::Register<FirebaseBundlesData>();
    Type::Register<FirebaseController>();
    Type::Register<GDC>();
    Type::Register<RemoteConfigData>();
    Type::Register<StatisticsDispatcher>();
    Type::Register<StatisticsHandleAppMetrica>();
    Type::Register<StatisticsHandleAppsflyer>();
    Type::Register<StatisticsHandleFacebook>();
    Type::Register<StatisticsHandleFirebase>();
    Type::Register<StatisticsHandleTolvar>();
    Type::Register<StatisticsTagsSynchronizer>();

    Hooks::AfterFirstScene(RemoteLog::SubscribeHandle);
    Hooks::AfterFirstScene(GDC::CreateCheckObject);

    Hooks::Reset(AnalyticsSdk::Reset);
    Hooks::Reset(AppEventsSdk::Reset);
    Hooks::Reset(AttributionSdk::Reset);
    Hooks::Reset(MetricsSdk::Reset);
    Hooks::Reset(AppMetricaTolvar::Reset);
    Hooks::Reset(FirebaseController::Reset);
    Hooks::Reset(RemoteConfigData::Reset);
    Hooks::Reset(RemoteLog::Reset);
    Hooks::Reset(StatisticsHandleTolvar::Reset);
}

}  // namespace Tolvar::SDK
