/*
 * Completes the initialisation of the app events service in a posted call, and records events as
 * text.
 */
#include "services/sdk/AppEventsSdk.h"

#include "engine/frame/Application.h"

namespace Tolvar::SDK {

void AppEventsStandIn::Initialize(std::function<void()> onDone) {
    // The lambda shares ownership of the flag, so it can set it even after this object is gone.
    Application::Post([onDone, flag = isInitialized, succeeds = !failsToInitialize] {
        *flag = succeeds;
        onDone();
    });
}

void AppEventsStandIn::LogAppEvent(const std::string& name, std::optional<float> valueToSum, const SdkValues& values) {
    Record("LogAppEvent {}{}{}", name, valueToSum ? fmt::format(" {}", *valueToSum) : "", Listed(values));
}

}  // namespace Tolvar::SDK
