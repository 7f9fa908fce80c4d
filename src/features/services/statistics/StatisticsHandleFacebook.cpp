/*
 * Turns events into calls of the app events SDK. At the start the app is activated at once if the
 * SDK is initialized, or else through the callback given to its initialization. Revenue events
 * take a path of their own as ad impressions, and payments become purchases.
 */
#include "services/statistics/StatisticsHandleFacebook.h"

#include <algorithm>

#include "core/facades/StatEvent.h"
#include "services/sdk/AppEventsSdk.h"
#include "services/statistics/EventValues.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* EventAdImpression = "ad_impression";

void ActivateAppIfInitialized() {
    // The state is checked again when the callback runs, and without an initialized SDK the
    // activation is skipped.
    if (AppEventsSdk::Get().IsInitialized()) AppEventsSdk::Get().ActivateApp();
}

void LogAdImpression(const StatParameters& parameters) {
    const auto revenue = std::ranges::find(parameters, "value", &StatParameter::Name);
    // The sum must be of kind Double. A value of another kind drops the whole impression, as a
    // missing value or currency does.
    if (revenue == parameters.end() || revenue->GetKind() != StatParameter::Kind::Double) return;
    if (std::ranges::count(parameters, "currency", &StatParameter::Name) == 0) return;
    SdkValues values;
    for (const StatParameter& parameter : parameters) {
        if (parameter.Name != "value" && parameter.Name != "currency")
            EventValues::AddUnique(values, parameter.Name, parameter.Value);
    }
    AppEventsSdk::Get().LogAppEvent(EventAdImpression, static_cast<float>(revenue->AsDouble()), values);
}

}  // namespace

void StatisticsHandleFacebook::Describe(TypeBuilder<StatisticsHandleFacebook>& type) {
    type.Name("Tolvar.SDK.StatisticsHandleFacebook").Base<StatisticsHandle>();
}

void StatisticsHandleFacebook::OnStart() {
    IAppEventsSdk& sdk = AppEventsSdk::Get();
    sdk.IsInitialized() ? sdk.ActivateApp() : sdk.Initialize(ActivateAppIfInitialized);
}

void StatisticsHandleFacebook::SetEvent(const std::string& event, int, const StatParameters& parameters) {
    if (event == StatEvent::REVENUE) return LogAdImpression(parameters);
    SdkValues values;
    // Walking backwards lets the last of several equal keys win, because a key already taken is
    // skipped. Keys a, b, a with the values 1, 2, 3 give a=3, b=2, so the values also go out in
    // reverse order.
    for (size_t i = parameters.size(); i-- > 0;) {
        std::string key = EventValues::NameAt(parameters, i);
        if (!EventValues::Has(values, key)) values.emplace_back(std::move(key), EventValues::Typed(parameters[i]));
    }
    AppEventsSdk::Get().LogAppEvent(event, std::nullopt, values);
}

void StatisticsHandleFacebook::SetEventPayment(const std::string&, int, const std::string& currency, float price) {
    // A payment that comes before the SDK is initialized is dropped, as this handle has no buffer.
    if (AppEventsSdk::Get().IsInitialized()) AppEventsSdk::Get().LogPurchase(price, currency);
}

}  // namespace Tolvar::SDK
