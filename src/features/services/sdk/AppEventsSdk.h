#pragma once

#include <functional>
#include <optional>

#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// The client library of the social network's app events service.
class IAppEventsSdk {
public:
    virtual ~IAppEventsSdk() = default;

    virtual bool IsInitialized() const = 0;
    /// Calls `onDone` on the main thread in a later frame, whether or not the initialisation succeeded.
    virtual void Initialize(std::function<void()> onDone) = 0;
    virtual void ActivateApp() = 0;
    virtual void LogAppEvent(const std::string& name, std::optional<float> valueToSum, const SdkValues& values) = 0;
    virtual void LogPurchase(float amount, const std::string& currency) = 0;
};

class AppEventsStandIn final : public IAppEventsSdk, public SdkStandIn {
public:
    bool failsToInitialize = false;

    bool IsInitialized() const override { return *isInitialized; }
    void Initialize(std::function<void()> onDone) override;
    void ActivateApp() override { Record("ActivateApp"); }
    void LogAppEvent(const std::string& name, std::optional<float> valueToSum, const SdkValues& values) override;
    void LogPurchase(float amount, const std::string& currency) override {
        Record("LogPurchase {} {}", amount, currency);
    }

private:
    std::shared_ptr<bool> isInitialized = std::make_shared<bool>(false);  // shared with the pending answer
};

using AppEventsSdk = Sdk<IAppEventsSdk, AppEventsStandIn>;

}  // namespace Tolvar::SDK
