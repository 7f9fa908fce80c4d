/*
 * Posts the answer to the dependency check, using the value `dependencies` had when asked.
 */
#include "services/sdk/AnalyticsSdk.h"

#include "engine/frame/Application.h"

namespace Tolvar::SDK {

void AnalyticsStandIn::CheckAndFixDependencies(std::function<void(DependencyStatus)> onAnswer) {
    Application::Post([onAnswer, answer = dependencies] { onAnswer(answer); });
}

}  // namespace Tolvar::SDK
