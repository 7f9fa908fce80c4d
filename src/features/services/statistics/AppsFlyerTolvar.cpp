/*
 * Starts the attribution SDK once the store's currency admits it, and passes game statistics on to
 * it. OnStart reaches StartService either directly or through DecideByCurrency, and a completed
 * start sets the static `running`. The statistics handle tests that through Enabled before it
 * touches the SDK, so events that come earlier are dropped and not queued. Callbacks go the other
 * way: their text is parsed and re-enters the game's statistics as a deep link event.
 */
#include "services/statistics/AppsFlyerTolvar.h"

#include "core/config/BundleManager.h"
#include "core/facades/Statistics.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "items/goods/BundleDataBilling.h"
#include "services/statistics/EventValues.h"

namespace Tolvar::SDK {

namespace {

IAttributionSdk::AdRevenue ReadAdRevenue(const StatParameters& parameters) {
    // Scans to the end without a break, so the last parameter with a value wins: of value=1 and
    // value=2 it returns 2. A missing key gives a parameter with empty text.
    const auto last = [&](std::string_view key) {
        StatParameter found("");
        for (const StatParameter& parameter : parameters) {
            if (parameter.Name == key && parameter.HasValue()) found = parameter;
        }
        return found;
    };
    using enum IAttributionSdk::Mediation;
    return {.network = last("ad_source").Value,
            .mediation = last("ad_platform").Value == "AppLovin" ? AppLovinMax : Custom,
            .revenue = last("value").AsDouble(),
            .currency = last("currency").Value,
            .extras = {{"ad_unit", last("ad_unit_name").Value}, {"ad_type", last("ad_format").Value}}};
}

}  // namespace

void BundleDataAppsFLyer::Describe(TypeBuilder<BundleDataAppsFLyer>& type) {
    type.Name("BundleDataAppsFLyer")
        .Base<BundleData>()
        .Field("devKey", &BundleDataAppsFLyer::devKey)
        .Field("customAppId", &BundleDataAppsFLyer::customAppId);
}

// On iOS a MarketKey of 123 gives "id123". Without billing data the result is empty, which
// StartService takes as a missing id.
std::string BundleDataAppsFLyer::appID() const {
    if (IsAndroid()) return Owner->BundleName;
    if (!IsIOS()) return customAppId;
    const Ref<BundleDataBilling> billing = Owner->GetData<BundleDataBilling>();
    return billing ? "id" + billing->MarketKey : "";
}

void AppsFlyerTolvar::Describe(TypeBuilder<AppsFlyerTolvar>& type) {
    type.Name("Tolvar.SDK.AppsFlyerTolvar")
        .Base<GatedService>()
        .Field("getConversionData", &AppsFlyerTolvar::getConversionData)
        .Field("setCustomerUserId", &AppsFlyerTolvar::setCustomerUserId)
        .Field("setDeepLinkEvents", &AppsFlyerTolvar::setDeepLinkEvents)
        .Field("isDebug", &AppsFlyerTolvar::isDebug)
        .Field("currencyListMode", &AppsFlyerTolvar::currencyListMode)
        .Field("currencyList", &AppsFlyerTolvar::currencyList);
}

void AppsFlyerTolvar::OnStart() { currencyListMode == CurrencyListMode::None ? StartService() : AwaitCurrency(); }

// With the default list, BlackList keeps the service off for "rub" and WhiteList starts it for
// that code alone.
void AppsFlyerTolvar::DecideByCurrency(const std::string& code) {
    if (IsCurrencyAdmitted(currencyListMode, currencyList, code)) StartService();
}

void AppsFlyerTolvar::SetProfileId(const std::string& id) { AttributionSdk::Get().SetCustomerUserId(id); }

void AppsFlyerTolvar::StartService() {
    // If the player has already loaded, SetProfileId runs inside this call, so the id reaches the
    // SDK before Initialize. Otherwise it follows when the load ends.
    if (setCustomerUserId) AwaitProfileId();
    const Ref<BundleDataAppsFLyer> keys = BundleManager::GetData<BundleDataAppsFLyer>();
    if (!keys || keys->devKey.empty()) return Log::Error("DevKey not set for appsFlyer ");
    const std::string appId = keys->appID();
    if (appId.empty()) return Log::Error("AppID not set for appsFlyer ");

    IAttributionSdk& sdk = AttributionSdk::Get();
    sdk.SetDebug(isDebug);
    // Without getConversionData the SDK gets no listener, so setDeepLinkEvents has no effect
    // either.
    sdk.Initialize(keys->devKey, appId, getConversionData ? static_cast<IAttributionListener*>(this) : nullptr);
    Log::Info("Start Appsflyer {} for {}", sdk.Version(), appId);
    sdk.Start();
    sdk.StartAdRevenue();
    sdk.SetAdRevenueDebug(isDebug);
    // Set last, so that Enabled stays false after the early returns above and the handle sends
    // nothing.
    running = this;
}

void AppsFlyerTolvar::OnConversionData(const std::string& text) {
    AttributionSdk::Get().WriteLog("didReceiveConversionData", text);
    ReportLink(StatEvent::DeferredDeepLink, text);
}

void AppsFlyerTolvar::OnAppOpenAttribution(const std::string& text) {
    AttributionSdk::Get().WriteLog("onAppOpenAttribution", text);
    ReportLink(StatEvent::DirectDeepLink, text);
}

void AppsFlyerTolvar::ReportLink(std::string_view event, const std::string& text) const {
    if (!setDeepLinkEvents) return;
    // Each parsed pair becomes a named parameter, with its value as text.
    StatParameters parameters;
    for (const auto& [key, value] : AttributionSdk::Get().ParseCallback(text))
        parameters.emplace_back(key, std::string(value.Text()));
    Statistics::SetEvent(event, std::move(parameters));
}

void StatisticsHandleAppsflyer::Describe(TypeBuilder<StatisticsHandleAppsflyer>& type) {
    type.Name("Tolvar.SDK.StatisticsHandleAppsflyer").Base<StatisticsHandle>();
}

void StatisticsHandleAppsflyer::SetEvent(const std::string& event, int level, const StatParameters& parameters) {
    if (!AppsFlyerTolvar::Enabled()) return;
    IAttributionSdk& sdk = AttributionSdk::Get();
    // Revenue has an SDK call of its own. The level, and parameters that ReadAdRevenue doesn't
    // look up, are left out.
    if (event == StatEvent::REVENUE) return sdk.LogAdRevenue(ReadAdRevenue(parameters));
    SdkValues texts;
    texts.emplace_back("af_level", std::to_string(level));
    // Throws if a parameter is itself named "af_level" or two share a name. The event is then not
    // sent here, while the dispatcher goes on to its other handles.
    EventValues::AddTexts(texts, parameters);
    sdk.SendEvent(event, texts);
}

void StatisticsHandleAppsflyer::SetEventPayment(const std::string& event, int level, const std::string& currency,
                                                float price) {
    if (!AppsFlyerTolvar::Enabled()) return;
    // The values below hold no currency, so the SDK must have it before the event is sent.
    AttributionSdk::Get().SetCurrencyCode(currency);
    AttributionSdk::Get().SendEvent(
        "af_add_payment_info",
        {{"af_level", std::to_string(level)}, {"af_param_1", event}, {"af_price", NumberText(price).ToString()}});
}

}  // namespace Tolvar::SDK
