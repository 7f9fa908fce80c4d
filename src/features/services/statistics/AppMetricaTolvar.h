#pragma once

#include "core/config/Bundle.h"
#include "engine/assets/Asset.h"
#include "engine/log/Log.h"
#include "services/statistics/GatedService.h"
#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// The second analytics service's settings for one build.
class BundleDataAppMetrica final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataAppMetrica>& type);

    std::string apiKey;
};

/// The second analytics service's settings for all builds, listed in the DataManager.
class AppMetricaSettings final : public Asset {
public:
    static void Describe(TypeBuilder<AppMetricaSettings>& type);

    bool ExceptionsReporting() const { return exceptionsReporting; }
    unsigned SessionTimeoutSec() const { return sessionTimeoutSec; }
    bool LocationTracking() const { return locationTracking; }
    bool Logs() const { return logs; }
    bool HandleFirstActivationAsUpdate() const { return handleFirstActivationAsUpdate; }
    bool StatisticsSending() const { return statisticsSending; }
    /// Returns whether the service may run with the store currency `code`.
    bool IsAvailable(std::string_view code) const { return IsCurrencyAdmitted(currencyListMode, currencyList, code); }

private:
    bool exceptionsReporting = true, statisticsSending = true;
    bool locationTracking = false, logs = false, handleFirstActivationAsUpdate = false;
    unsigned sessionTimeoutSec = 10;
    CurrencyListMode currencyListMode = CurrencyListMode::WhiteList;
    std::vector<std::string> currencyList{"RUB"};
};

enum class AppMetricaStatus { None, Activating, Activated, Disabled };

/// Activates the second analytics service if the store's currency admits it, and reports sessions and exceptions to it.
class AppMetricaTolvar final : public GatedService {
public:
    static void Describe(TypeBuilder<AppMetricaTolvar>& type);
    static void Reset() { status = AppMetricaStatus::None; }

    /// Raised once, with true if the service was activated and false if it was refused.
    static StaticEvent<bool> OnActivationOver;

    static bool IsActivationSuccessful() { return status == AppMetricaStatus::Activated; }
    static bool IsActivationFailed() { return status == AppMetricaStatus::Disabled; }
    static bool IsActivationOver() { return IsActivationSuccessful() || IsActivationFailed(); }

    void OnCreate() override;

private:
    void DecideByCurrency(const std::string& code) override;
    void SetProfileId(const std::string& id) override;
    void Activate();
    void HandlePause(bool isPaused);
    void HandleLog(const LogMessage& message);

    static inline AppMetricaStatus status = AppMetricaStatus::None;

    Ref<AppMetricaSettings> settings;
    bool actualPauseStatus = false;
};

/// Forwards events and payments to the second analytics service. It needs an AppMetricaTolvar, or else it buffers for
/// ever.
class StatisticsHandleAppMetrica final : public BufferedStatisticsHandle {
public:
    static void Describe(TypeBuilder<StatisticsHandleAppMetrica>& type);

    std::string_view GetKey() const override { return "yam"; }

    void OnCreate() override;

private:
    bool IsServiceStarting() const override { return !AppMetricaTolvar::IsActivationOver(); }
    bool IsServiceReady() const override { return AppMetricaTolvar::IsActivationSuccessful(); }
    void Send(const std::string& event, int level, const StatParameters& parameters) override;
    void SendPayment(const std::string& event, int level, const std::string& currency, float price) override;
};

}  // namespace Tolvar::SDK
