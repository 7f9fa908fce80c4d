#pragma once

#include "core/config/Bundle.h"
#include "services/sdk/AttributionSdk.h"
#include "services/statistics/GatedService.h"
#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// The attribution service's settings for one build.
class BundleDataAppsFLyer final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataAppsFLyer>& type);

    std::string devKey;
    std::string customAppId;  // for platforms other than Android and iOS

    std::string appID() const;
    void SetAppID(std::string id) { customAppId = std::move(id); }
};

/// Starts the attribution service if the store's currency admits it, and reports its callbacks as statistics events.
class AppsFlyerTolvar final : public GatedService, public IAttributionListener {
public:
    static void Describe(TypeBuilder<AppsFlyerTolvar>& type);

    /// Returns whether the service has been started by a component that is still alive.
    static bool Enabled() { return static_cast<bool>(running); }

    void OnConversionData(const std::string& text) override;
    void OnAppOpenAttribution(const std::string& text) override;

    void OnStart() override;

private:
    void DecideByCurrency(const std::string& code) override;
    void SetProfileId(const std::string& id) override;
    void StartService();
    void ReportLink(std::string_view event, const std::string& text) const;

    static inline Ref<AppsFlyerTolvar> running;

    bool getConversionData = true, setCustomerUserId = false, setDeepLinkEvents = false, isDebug = false;
    CurrencyListMode currencyListMode = CurrencyListMode::None;
    std::vector<std::string> currencyList{"RUB"};
};

/// Forwards events, ad revenue and payments to the attribution service. It drops them while the service is off.
class StatisticsHandleAppsflyer final : public StatisticsHandle {
public:
    static void Describe(TypeBuilder<StatisticsHandleAppsflyer>& type);

    std::string_view GetKey() const override { return "appsf"; }
    void SetEvent(const std::string& event, int level, const StatParameters& parameters) override;
    void SetEventPayment(const std::string& event, int level, const std::string& currency, float price) override;
};

}  // namespace Tolvar::SDK
