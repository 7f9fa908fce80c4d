/*
 * Passes events and payments to the analytics SDK once FirebaseController has finished its
 * initialization. Until then the base class buffers the calls, and HandleInitialized releases
 * them. Send unwraps the generic event, and LogEvent then names the parameters and adds the
 * separate login and level events.
 */
#include "services/statistics/StatisticsHandleFirebase.h"

#include "core/config/CurrentBundle.h"
#include "core/facades/StatEvent.h"
#include "engine/log/Log.h"
#include "engine/text/Format.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "services/plugins/FirebaseController.h"
#include "services/statistics/EventValues.h"

namespace Tolvar::SDK {

namespace {

/// The last digit of a build's revision encodes its texture quality.
const char* BuildVariant(char digit) {
    // A revision that ends in 2 gives High, and one that ends in 7 or in a letter gives Unknown.
    return digit == '2' ? "High" : digit == '1' ? "Low" : digit == '0' ? "Cut" : "Unknown";
}

}  // namespace

void StatisticsHandleFirebase::Describe(TypeBuilder<StatisticsHandleFirebase>& type) {
    type.Name("Tolvar.SDK.StatisticsHandleFirebase")
        .Base<BufferedStatisticsHandle>()
        .Field("separateLevelEvents", &StatisticsHandleFirebase::separateLevelEvents)
        .Field("logLevelsTill", &StatisticsHandleFirebase::logLevelsTill)
        .Field("levelFormat", &StatisticsHandleFirebase::levelFormat)
        .Field("separateLoginEvents", &StatisticsHandleFirebase::separateLoginEvents)
        .Field("logLoginsTill", &StatisticsHandleFirebase::logLoginsTill)
        .Field("loginFormat", &StatisticsHandleFirebase::loginFormat);
}

// When the initialization is over without success, this and IsServiceReady are both false, which
// makes the base class drop the calls.
bool StatisticsHandleFirebase::IsServiceStarting() const { return !FirebaseController::IsInitializationOver(); }
bool StatisticsHandleFirebase::IsServiceReady() const { return FirebaseController::IsInitializationSuccessful(); }

void StatisticsHandleFirebase::OnStart() {
    // The initialization may be over before this handle starts. Waiting for the event would then
    // leave the calls in the buffer.
    if (!IsServiceStarting()) return HandleInitialized();
    FirebaseController::OnInitialized.Add<&StatisticsHandleFirebase::HandleInitialized>(this);
}

void StatisticsHandleFirebase::HandleInitialized() {
    // On the direct path from OnStart there is no subscription to remove. A revision of one
    // character or none sets neither property, but the buffer is released all the same.
    FirebaseController::OnInitialized.Remove<&StatisticsHandleFirebase::HandleInitialized>(this);
    if (const std::string revision = CurrentBundle::revision(); IsServiceReady() && revision.size() > 1) {
        AnalyticsSdk::Get().SetUserProperty("build_variant", BuildVariant(revision.back()));
        // The engine has no compressed texture formats, so the answer is the same on every device.
        AnalyticsSdk::Get().SetUserProperty("astc_support", "False");
    }
    // This comes last, so that the replayed events are logged after the user properties are set.
    ReleaseBuffer();
}

void StatisticsHandleFirebase::Send(const std::string& event, int level, const StatParameters& parameters) {
    if (event != StatEvent::EVENT) return LogEvent(event, level, parameters);
    if (parameters.empty()) {
        return Log::Error(
            "StatEvent.EVENT is used to send parameter as an independent event! It requires at least one parameter!");
    }
    // The first parameter's value becomes the event's name and the others stay its parameters.
    // EVENT with the values shop and 5 is logged as shop with the one parameter 5.
    LogEvent(parameters.front().Value, level, StatParameters(parameters.begin() + 1, parameters.end()));
}

void StatisticsHandleFirebase::LogEvent(const std::string& event, int level, const StatParameters& parameters) const {
    IAnalyticsSdk& sdk = AnalyticsSdk::Get();
    // An event without parameters goes out bare: it gets no level, and no separate login or level
    // event follows.
    if (parameters.empty()) return sdk.LogEvent(event, {});

    SdkValues values;
    // Ad impressions keep their parameter names without a prefix, and get no level.
    if (event == StatEvent::REVENUE) {
        for (const StatParameter& parameter : parameters)
            values.emplace_back(parameter.Name, EventValues::Typed(parameter));
        return sdk.LogEvent(IAnalyticsSdk::EventAdImpression, values);
    }

    // Each key carries the event's name in lower case, so the key day of an event Login becomes
    // login_day.
    const std::string prefix = Utf8::ToLower(event) + '_';
    for (size_t i = 0; i < parameters.size(); ++i)
        values.emplace_back(prefix + EventValues::NameAt(parameters, i), EventValues::Typed(parameters[i]));
    values.emplace_back(prefix + "level", std::to_string(level));
    sdk.LogEvent(event, values);

    // LogDay gets the original parameters, because it looks for the plain name day and the keys in
    // values have the prefix.
    if (separateLoginEvents && event == StatEvent::LOGIN) LogDay(parameters);
    // The name already contains the level, which is both the first and the last value.
    if (separateLevelEvents && level <= logLevelsTill && event == StatEvent::LEVEL)
        sdk.LogEvent(Format(levelFormat, {level}), SdkValues(values.begin() + 1, values.end() - 1));
}

void StatisticsHandleFirebase::LogDay(const StatParameters& parameters) const {
    // The last parameter named day that has a value decides. If it isn't an integer or lies above
    // the limit, nothing is logged and earlier ones aren't tried. With the default settings, 7
    // logs DAY_7 and 31 logs nothing.
    for (size_t i = parameters.size(); i-- > 0;) {
        if (parameters[i].Name != "day" || !parameters[i].HasValue()) continue;
        const std::optional<int> day = ParseInteger<int>(Utf8::Trim(parameters[i].Value));
        if (day && *day <= logLoginsTill) AnalyticsSdk::Get().LogEvent(Format(loginFormat, {*day}), {});
        return;
    }
}

void StatisticsHandleFirebase::SendPayment(const std::string& event, int level, const std::string& currency,
                                           float price) {
    SdkValues values;
    const bool isPurchase = event == StatPurchaseEvent::inapp_valid;
    // Purchases and ad rewards share the same parameters, but only a purchase is renamed to the
    // SDK's own event. For other payments the currency argument goes out as the content type, and
    // the level is left out.
    if (isPurchase || event == StatPurchaseEvent::ad_reward) {
        values = {{IAnalyticsSdk::ParameterCurrency, currency},
                  {IAnalyticsSdk::ParameterValue, price},
                  {IAnalyticsSdk::ParameterLevel, level}};
    } else {
        values = {{IAnalyticsSdk::ParameterContentType, currency}, {IAnalyticsSdk::ParameterPrice, price}};
    }
    AnalyticsSdk::Get().LogEvent(isPurchase ? IAnalyticsSdk::EventPurchase : event, values);
}

}  // namespace Tolvar::SDK
