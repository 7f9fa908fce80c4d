/*
 * Activates the analytics service behind MetricsSdk if the settings admit the store currency, then
 * passes pauses, logged exceptions, events and payments to it. AppMetricaTolvar activates in
 * OnCreate or waits for DecideByCurrency, and either way the outcome is stored in a static status
 * and announced by OnActivationOver. StatisticsHandleAppMetrica waits for that event before it
 * releases its buffer. Because the status is static, it outlives the object that set it and lasts
 * until Reset.
 */
#include "services/statistics/AppMetricaTolvar.h"

#include "core/config/BundleManager.h"
#include "engine/frame/Application.h"
#include "engine/text/NumberText.h"
#include "services/sdk/MetricsSdk.h"
#include "services/statistics/EventValues.h"

namespace Tolvar::SDK {

namespace {

// Settings listed in the DataManager win over the shared instance. The result is never null, so
// `settings` is used without a check.
Ref<AppMetricaSettings> FindMetricsSettings() {
    if (const Ref<AppMetricaSettings> listed = DataManager::Get<AppMetricaSettings>()) return listed;
    return &Settings<AppMetricaSettings>::Instance();
}

}  // namespace

// With constinit the event is initialized at compile time, so it is ready whatever the order in
// which other static objects are set up.
constinit StaticEvent<bool> AppMetricaTolvar::OnActivationOver;

void BundleDataAppMetrica::Describe(TypeBuilder<BundleDataAppMetrica>& type) {
    type.Name("BundleDataAppMetrica").Base<BundleData>().Field("apiKey", &BundleDataAppMetrica::apiKey);
}

void AppMetricaSettings::Describe(TypeBuilder<AppMetricaSettings>& type) {
    type.Name("Tolvar.SDK.AppMetricaSettings")
        .Base<Asset>()
        .Field("exceptionsReporting", &AppMetricaSettings::exceptionsReporting)
        .Field("sessionTimeoutSec", &AppMetricaSettings::sessionTimeoutSec)
        .Field("locationTracking", &AppMetricaSettings::locationTracking)
        .Field("logs", &AppMetricaSettings::logs)
        .Field("handleFirstActivationAsUpdate", &AppMetricaSettings::handleFirstActivationAsUpdate)
        .Field("statisticsSending", &AppMetricaSettings::statisticsSending)
        .Field("currencyListMode", &AppMetricaSettings::currencyListMode)
        .Field("currencyList", &AppMetricaSettings::currencyList);
}

void AppMetricaTolvar::Describe(TypeBuilder<AppMetricaTolvar>& type) {
    type.Name("Tolvar.SDK.AppMetricaTolvar").Base<GatedService>();
}

void AppMetricaTolvar::OnCreate() {
    settings = FindMetricsSettings();
    subscriptions.Add<&AppMetricaTolvar::HandlePause>(Application::OnPause, this);
    // Activate runs to its end inside this call, so OnActivationOver may be raised before OnCreate
    // returns.
    settings->IsAvailable("") ? Activate() : AwaitCurrency();
}

void AppMetricaTolvar::DecideByCurrency(const std::string& code) {
    if (settings->IsAvailable(code)) return Activate();
    // A refusal counts only while nothing is decided. A currency refused after activation neither
    // disables the service nor raises the event again.
    if (status != AppMetricaStatus::None) return;
    status = AppMetricaStatus::Disabled;
    OnActivationOver.Raise(false);
}

void AppMetricaTolvar::SetProfileId(const std::string& id) { MetricsSdk::Get().SetUserProfileId(id); }

void AppMetricaTolvar::Activate() {
    // Only the first call gets past this until Reset, so the service isn't activated twice and the
    // event isn't raised twice.
    if (status != AppMetricaStatus::None) return;
    status = AppMetricaStatus::Activating;
    const Ref<BundleDataAppMetrica> keys = BundleManager::GetData<BundleDataAppMetrica>();
    MetricsSdk::Get().Activate({.apiKey = keys ? keys->apiKey : "",
                                .sessionTimeoutSec = settings->SessionTimeoutSec(),
                                .logs = settings->Logs(),
                                .handleFirstActivationAsUpdate = settings->HandleFirstActivationAsUpdate(),
                                .statisticsSending = settings->StatisticsSending(),
                                .locationTracking = settings->LocationTracking()});
    MetricsSdk::Get().ResumeSession();
    if (settings->ExceptionsReporting()) subscriptions.Add<&AppMetricaTolvar::HandleLog>(Log::OnMessage, this);
    // The status must change before the event is raised, because listeners that release their
    // buffers in response ask IsActivationSuccessful.
    status = AppMetricaStatus::Activated;
    OnActivationOver.Raise(true);
    AwaitProfileId();
}

void AppMetricaTolvar::HandlePause(bool isPaused) {
    // A repeated state is ignored, so a first "not paused" sends nothing, as the field starts as
    // false.
    if (IsActivationFailed() || isPaused == actualPauseStatus) return;
    // The state is remembered even while the decision is pending, though it is passed on only
    // after activation.
    actualPauseStatus = isPaused;
    if (IsActivationSuccessful()) isPaused ? MetricsSdk::Get().PauseSession() : MetricsSdk::Get().ResumeSession();
}

void AppMetricaTolvar::HandleLog(const LogMessage& message) {
    // Messages other than exceptions are dropped. The status is checked as well, because Reset can
    // set it back while this subscription lasts.
    if (message.kind == LogMessage::Kind::Exception && IsActivationSuccessful())
        MetricsSdk::Get().ReportError(message.text, "");
}

void StatisticsHandleAppMetrica::Describe(TypeBuilder<StatisticsHandleAppMetrica>& type) {
    type.Name("Tolvar.SDK.StatisticsHandleAppMetrica").Base<BufferedStatisticsHandle>();
}

void StatisticsHandleAppMetrica::OnCreate() {
    // The service may have been activated earlier in this scene, after the dispatcher had passed on its first events.
    if (!IsServiceStarting()) return ReleaseBuffer();
    // The event comes after a refusal as well as after a success, so the waiting ends either way.
    AppMetricaTolvar::OnActivationOver.Add(this, [this] { ReleaseBuffer(); });
}

void StatisticsHandleAppMetrica::Send(const std::string& event, int level, const StatParameters& parameters) {
    SdkValues values;
    // The level goes in ahead of the parameters, and SdkValues keeps that order.
    values.emplace_back("level", level);
    EventValues::AddTexts(values, parameters);
    MetricsSdk::Get().ReportEvent(event, values);
}

// A payment is reported twice: as revenue, and as an ordinary event with the level, currency and
// price. If the price's text can't be parsed, the revenue is 0, but the event still carries the
// price as given.
void StatisticsHandleAppMetrica::SendPayment(const std::string& event, int level, const std::string& currency,
                                             float price) {
    // Converting through text keeps 0.99 from becoming 0.9900000095.
    MetricsSdk::Get().ReportRevenue(ParseDouble(NumberText(price)).value_or(0), currency);
    MetricsSdk::Get().ReportEvent(event, {{"level", level}, {"currency", currency}, {"price", price}});
}

}  // namespace Tolvar::SDK
