/*
 * Checks what the statistics handles for four outside SDKs send on for an event, and when. A test
 * swaps an SDK for a double that records its calls as text, builds a dispatcher around one handle,
 * reports through Statistics and compares the recorded calls in order. Taking the calls empties
 * the record. Before their SDK is up, the analytics and metrics handles hold events back, while
 * the app events handle loses them.
 */
#include "core/config/BundleManager.h"
#include "items/goods/StoreCatalogue.h"
#include "services/sdk/AnalyticsSdk.h"
#include "services/sdk/AppEventsSdk.h"
#include "services/sdk/MetricsSdk.h"
#include "services/statistics/AppMetricaTolvar.h"
#include "services/statistics/AppsFlyerTolvar.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

using Calls = std::vector<std::string>;

class ServiceHandles : public testing::Test, public TestServices {
protected:
    /// Creates a dispatcher with a handle of the class `handle`, followed by `others`.
    SceneObject& Begin(const std::string& handle, const std::string& others = {}, const std::string& fields = {}) {
        // A non-empty "fields" lands before the tags and must end in a comma. "others" gets its
        // leading comma here and must not bring one.
        return CreateDispatcher(R"({"type": ")" + handle + "\", " + fields +
                                R"("supportedTags": ["E", "EVENT", "LEVEL", "LOGIN", "REVENUE", "DIRECT_DEEP_LINK"]})" +
                                (others.empty() ? "" : "," + others));
    }
    static void ReportRevenue(StatParameter value, const std::string& platform = "AppLovin") {
        Statistics::SetEvent(
            StatEvent::REVENUE,
            {StatParameter("ad_platform", platform), StatParameter("ad_source", "net"), value, {"currency", "USD"}});
    }
    /// The attribution service takes the package id as the application's id, so it needs one.
    static void NameTheBuild() { BundleManager::CurrentBundle()->BundleName = "town"; }
};

TEST_F(ServiceHandles, AnalyticsBuffersUntilReadyAndNamesParameters) {
    AnalyticsStandIn& sdk = RecordCallsOf<AnalyticsSdk>();
    Begin("StatisticsHandleFirebase", "", R"("separateLevelEvents": true,)");
    // Neither report reaches the SDK before the controller exists. Both then follow the user
    // properties in the order they were made.
    Statistics::SetEvent(StatEvent::EVENT, {"AD5"});
    Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, "USD", 1.5f);
    EXPECT_EQ(sdk.TakeCalls(), Calls{});
    Create(R"({"type": "FirebaseController"})");
    EXPECT_EQ(sdk.TakeCalls(), (Calls{"SetCollectionEnabled true", "SetUserProperty build_variant High",
                                      "SetUserProperty astc_support False", "LogEvent AD5",
                                      "LogEvent purchase currency='USD' value=1.5 level=7"}));

    struct Case {
        const char* event;
        StatParameters parameters;
        Calls calls;
    };
    // Unnamed parameters of E become e_value, e_source and then e_parameter_0, and the player's
    // level comes last. LEVEL adds level_got_7, as separateLevelEvents is on. LOGIN adds DAY_3 for
    // day 3 but nothing for day 31, and REVENUE goes out as ad_impression without a level. EVENT
    // takes its name from its first parameter, as with AD5 above, so without one it logs an error
    // and sends nothing.
    for (const Case& c : std::vector<Case>{
             {"E",
              {"a", StatParameterLong(2), "c"},
              {"LogEvent E e_value='a' e_source=2 e_parameter_0='c' e_level='7'"}},
             {"LEVEL", {"7"}, {"LogEvent LEVEL level_value='7' level_level='7'", "LogEvent level_got_7"}},
             {"LOGIN", {StatParameter("day", "3")}, {"LogEvent LOGIN login_day='3' login_level='7'", "LogEvent DAY_3"}},
             {"LOGIN", {StatParameter("day", "31")}, {"LogEvent LOGIN login_day='31' login_level='7'"}},
             {"REVENUE", {StatParameterDouble("value", 0.5)}, {"LogEvent ad_impression value=0.5"}},
             {"EVENT", {}, {}}}) {
        Statistics::SetEvent(c.event, c.parameters);
        EXPECT_EQ(sdk.TakeCalls(), c.calls) << c.event;
    }
    EXPECT_THAT(TakeLog(), testing::HasSubstr("requires at least one parameter"));
    Statistics::SetEventPayment("other", "gem", 2);
    EXPECT_EQ(sdk.TakeCalls(), Calls{"LogEvent other content_type='gem' price=2"});
}

TEST_F(ServiceHandles, AnalyticsDropsEverythingIfItsStartFails) {
    AnalyticsStandIn& sdk = RecordCallsOf<AnalyticsSdk>();
    sdk.dependencies = IAnalyticsSdk::DependencyStatus::UnavailableUpdating;
    Begin("StatisticsHandleFirebase");
    Statistics::SetEvent("E");
    Create(R"({"type": "FirebaseController"})");
    // One event came before the failed start and one comes after it. Neither is sent, so a failed
    // start must not replay the buffer.
    Statistics::SetEvent("E");
    EXPECT_EQ(sdk.TakeCalls(), Calls{});
    EXPECT_EQ(TakeLog(), "Could not resolve all Firebase dependencies: UnavailableUpdating");
}

TEST_F(ServiceHandles, AppEventsGetImpressionsAndPurchasesOnceInitialised) {
    AppEventsStandIn& sdk = RecordCallsOf<AppEventsSdk>();
    Begin("StatisticsHandleFacebook");
    // The SDK is initialised in the step that follows. This purchase comes too soon and is not
    // replayed, so only the amount 2 shows up below.
    Statistics::SetEventPayment("early", "USD", 1);
    Step();
    Statistics::SetEventPayment("late", "USD", 2);
    Statistics::SetEvent("E", {StatParameter("first"), StatParameterLong("value", 2)});
    // The two reports differ only in whether the value is text or a double, and just one
    // ad_impression is expected from them.
    ReportRevenue(StatParameter("value", "0.5"));
    ReportRevenue(StatParameterDouble("value", 0.5));
    EXPECT_EQ(sdk.TakeCalls(), (Calls{"ActivateApp", "LogPurchase 2 USD", "LogAppEvent E value=2",
                                      "LogAppEvent ad_impression 0.5 ad_platform='AppLovin' ad_source='net'"}));
}

TEST_F(ServiceHandles, AttributionForwardsEventsRevenueAndLinks) {
    AttributionStandIn& sdk = RecordCallsOf<AttributionSdk>();
    // The name and the profile id must be set before the object starts, as both appear in its
    // first calls.
    NameTheBuild();
    Get().ProfileId = 42;
    Begin("StatisticsHandleAppsflyer",
          R"({"type": "AppsFlyerTolvar", "setCustomerUserId": true, "setDeepLinkEvents": true})");
    EXPECT_EQ(sdk.TakeCalls(), (Calls{"SetCustomerUserId 42", "SetDebug false", "Initialize dev town", "Start",
                                      "StartAdRevenue", "SetAdRevenueDebug false"}));

    Statistics::SetEvent("E", {StatParameter("a"), StatParameter("b")});
    // The handle adds af_level itself, so an event that brings its own clashes with it. The clash
    // is logged and the event is not sent.
    Statistics::SetEvent("E", {StatParameter("af_level", "1")});
    EXPECT_THAT(TakeLog(), testing::HasSubstr("two parameters named af_level"));
    ReportRevenue(StatParameter("value", "0.5"));
    // The platform's case matters: "applovin" goes out as Custom, not AppLovinMax. A value that is
    // no number counts as 0.
    ReportRevenue(StatParameter("value", "x"), "applovin");
    Statistics::SetEventPayment("pack", "USD", 0.99f);
    EXPECT_EQ(sdk.TakeCalls(), (Calls{"SendEvent E af_level='7' PARAM1='b' PARAM0='a'",
                                      "LogAdRevenue net AppLovinMax 0.5 USD ad_unit='' ad_type=''",
                                      "LogAdRevenue net Custom 0 USD ad_unit='' ad_type=''", "SetCurrencyCode USD",
                                      "SendEvent af_add_payment_info af_level='7' af_param_1='pack' af_price='0.99'"}));

    sdk.SendAppOpen(R"({"ad":5})");
    sdk.SendAppOpen("{");
    Step();
    EXPECT_EQ(sdk.TakeCalls(),
              (Calls{R"(WriteLog onAppOpenAttribution {"ad":5})", "SendEvent DIRECT_DEEP_LINK af_level='7' ad='5'",
                     "WriteLog onAppOpenAttribution {", "SendEvent DIRECT_DEEP_LINK af_level='7'"}));
}

TEST_F(ServiceHandles, AttributionStartsOnlyWithAnAdmittedCurrencyAndAnAppId) {
    Create(R"({"type": "AppsFlyerTolvar"})");
    EXPECT_EQ(TakeLog(), "AppID not set for appsFlyer ");
    NameTheBuild();

    struct Case {
        std::string mode, currency;
        bool starts;
    };
    // The JSON sets just the mode, so the default list applies, and it holds RUB. Lower-case "rub"
    // passes the white list, so case is ignored. The black list turns the answer round: RUB is
    // refused and USD admitted.
    for (const Case& c : {Case{"WhiteList", "rub", true}, Case{"WhiteList", "USD", false},
                          Case{"BlackList", "RUB", false}, Case{"BlackList", "USD", true}}) {
        SCOPED_TRACE(c.mode + ' ' + c.currency);
        SceneObject& object = Create(R"({"type": "AppsFlyerTolvar", "currencyListMode": ")" + c.mode + "\"}");
        EXPECT_FALSE(AppsFlyerTolvar::Enabled());
        StoreCatalogue::ReportLoaded(object, c.currency);
        EXPECT_EQ(AppsFlyerTolvar::Enabled(), c.starts);
        // Enabled is static, so the object has to go before the next case, which expects it to be
        // false again.
        object.DestroyNow();
    }
}

TEST_F(ServiceHandles, MetricsWaitForTheStoreAndFollowTheSession) {
    MetricsStandIn& sdk = RecordCallsOf<MetricsSdk>();
    Get().ProfileId = 42;
    SceneObject& object = Begin("StatisticsHandleAppMetrica", R"({"type": "AppMetricaTolvar"})");
    Statistics::SetEvent("E", {StatParameter("level", "1")});
    Statistics::SetEvent("E", {"a"});
    EXPECT_EQ(sdk.TakeCalls(), Calls{});
    StoreCatalogue::ReportLoaded(object, "RUB");
    EXPECT_THAT(TakeLog(), testing::HasSubstr("two parameters named level"));
    EXPECT_EQ(sdk.TakeCalls(),
              (Calls{"Activate key 10", "ResumeSession", "ReportEvent E level=7 PARAM0='a'", "SetUserProfileId 42"}));

    Statistics::SetEventPayment("pack", "RUB", 0.99f);
    // A repeated pause must not end the session twice: three notices give one PauseSession and one
    // ResumeSession.
    for (const bool isPaused : {true, true, false}) Application::TellPause(isPaused);
    Log::OnMessage.Raise({LogMessage::Kind::Error, "plain", {}});
    Log::OnMessage.Raise({LogMessage::Kind::Exception, "thrown", {}});
    EXPECT_EQ(sdk.TakeCalls(), (Calls{"ReportRevenue 0.99 RUB", "ReportEvent pack level=7 currency='RUB' price=0.99",
                                      "PauseSession", "ResumeSession", "ReportError thrown"}));
}

TEST_F(ServiceHandles, MetricsStayOffWithAnotherCurrency) {
    MetricsStandIn& sdk = RecordCallsOf<MetricsSdk>();
    SceneObject& object = Begin("StatisticsHandleAppMetrica", R"({"type": "AppMetricaTolvar"})");
    Statistics::SetEvent("E");
    // The default list mode does not admit USD, so activation fails and the events from before and
    // after it are both dropped.
    StoreCatalogue::ReportLoaded(object, "USD");
    Statistics::SetEvent("E");
    EXPECT_TRUE(AppMetricaTolvar::IsActivationFailed());
    EXPECT_EQ(sdk.TakeCalls(), Calls{});
}

TEST_F(ServiceHandles, MetricsWithABlackListDoNotWaitForTheStore) {
    // The mode comes from a settings asset, which has to be written before the component is
    // created. No currency is reported, yet activation succeeds.
    Write("DataManager.json", R"({"type": "DataManager", "allAssets": ["metrics"]})");
    Write("metrics.json", R"({"type": "AppMetricaSettings", "currencyListMode": "BlackList"})");
    Create(R"({"type": "AppMetricaTolvar"})");
    EXPECT_TRUE(AppMetricaTolvar::IsActivationSuccessful());
}

}  // namespace

}  // namespace Tolvar::SDK
