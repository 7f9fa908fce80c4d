#include "services/sdk/AttributionSdk.h"

#include "engine/frame/Application.h"
#include "engine/values/Json.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {

void AttributionStandIn::Initialize(const std::string& devKey, const std::string& appId,
                                    Ref<IAttributionListener> newListener) {
    listener = std::move(newListener);
    Record("Initialize {} {}", devKey, appId);
}

SdkValues AttributionStandIn::ParseCallback(const std::string& text) const {
    Shared<ValueMap> parsed;
    try {
        parsed = ValueMap::FromJson(text);
    } catch (const JsonError&) {
        return {};
    }
    SdkValues entries;
    if (!parsed) return entries;
    for (const auto& [name, value] : *parsed) {
        // Lists and maps are written back as JSON, so {"a":{"b":1}} yields one entry "a" that
        // holds the inner object's JSON text.
        const bool isNested = value.List() != nullptr || value.Map() != nullptr;
        entries.emplace_back(name.ToString(), isNested ? Json::Write(value) : value.To<std::string>());
    }
    return entries;
}

void AttributionStandIn::LogAdRevenue(const AdRevenue& ad) {
    Record("LogAdRevenue {} {} {} {}{}", ad.network, Value(ad.mediation).To<std::string>(), ad.revenue, ad.currency,
           Listed(ad.extras));
}

void AttributionStandIn::Send(void (IAttributionListener::*callback)(const std::string&), std::string text) {
    // The listener is captured now, so a later Initialize doesn't redirect a text already posted.
    // Without a listener the text is dropped.
    Application::Post([receiver = listener, callback, text] {
        if (receiver) (receiver.Get()->*callback)(text);
    });
}

}  // namespace Tolvar::SDK
