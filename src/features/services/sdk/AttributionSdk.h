#pragma once

#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// Receives the attribution service's callbacks, on the main thread.
class IAttributionListener {
public:
    virtual ~IAttributionListener() = default;

    virtual void OnConversionData(const std::string& text) = 0;
    virtual void OnConversionDataFailed(const std::string& /*error*/) {}
    virtual void OnAppOpenAttribution(const std::string& text) = 0;
    virtual void OnAppOpenAttributionFailed(const std::string& /*error*/) {}
};

/// The client library of the attribution service, which reports the campaign that led to an install.
class IAttributionSdk {
public:
    enum class Mediation { AppLovinMax, Custom };
    struct AdRevenue {
        std::string network;
        Mediation mediation;
        double revenue;
        std::string currency;
        SdkValues extras;
    };

    virtual ~IAttributionSdk() = default;

    virtual std::string Version() const = 0;
    virtual void SetDebug(bool isDebug) = 0;
    /// `listener` may be none.
    virtual void Initialize(const std::string& devKey, const std::string& appId,
                            Ref<IAttributionListener> listener) = 0;
    virtual void Start() = 0;
    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SetCurrencyCode(const std::string& code) = 0;
    virtual void SendEvent(const std::string& name, const SdkValues& texts) = 0;
    virtual void WriteLog(const std::string& tag, const std::string& text) = 0;
    /// Returns the entries of a callback's text as texts, or nothing if it is malformed.
    virtual SdkValues ParseCallback(const std::string& text) const = 0;

    virtual void StartAdRevenue() = 0;
    virtual void SetAdRevenueDebug(bool isDebug) = 0;
    virtual void LogAdRevenue(const AdRevenue& ad) = 0;
};

/// Its callback texts are JSON objects.
class AttributionStandIn final : public IAttributionSdk, public SdkStandIn {
public:
    /// These pass `text` to the listener in the next frame.
    void SendConversionData(std::string text) { Send(&IAttributionListener::OnConversionData, std::move(text)); }
    void SendAppOpen(std::string text) { Send(&IAttributionListener::OnAppOpenAttribution, std::move(text)); }

    std::string Version() const override { return "stand-in"; }
    void SetDebug(bool isDebug) override { Record("SetDebug {}", isDebug); }
    void Initialize(const std::string& devKey, const std::string& appId,
                    Ref<IAttributionListener> newListener) override;
    void Start() override { Record("Start"); }
    void SetCustomerUserId(const std::string& id) override { Record("SetCustomerUserId {}", id); }
    void SetCurrencyCode(const std::string& code) override { Record("SetCurrencyCode {}", code); }
    void SendEvent(const std::string& name, const SdkValues& texts) override {
        Record("SendEvent {}{}", name, Listed(texts));
    }
    void WriteLog(const std::string& tag, const std::string& text) override { Record("WriteLog {} {}", tag, text); }
    SdkValues ParseCallback(const std::string& text) const override;

    void StartAdRevenue() override { Record("StartAdRevenue"); }
    void SetAdRevenueDebug(bool isDebug) override { Record("SetAdRevenueDebug {}", isDebug); }
    void LogAdRevenue(const AdRevenue& ad) override;

private:
    void Send(void (IAttributionListener::*callback)(const std::string&), std::string text);

    Ref<IAttributionListener> listener;
};

using AttributionSdk = Sdk<IAttributionSdk, AttributionStandIn>;

}  // namespace Tolvar::SDK
