/*
 * Matches event names against a handle's two tag lists, and holds back calls for a service that is
 * still starting. A call that arrives during the start-up is copied into one buffer for events and
 * payments alike, so their order survives. ReleaseBuffer later plays the buffer back through the
 * same two entry points, which then send or drop each call by the service's state at that moment.
 */
#include "services/statistics/StatisticsHandle.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"

namespace Tolvar::SDK {

void StatisticsHandle::Describe(TypeBuilder<StatisticsHandle>& type) {
    type.Name("Tolvar.SDK.StatisticsHandle")
        .Base<Component>()
        .Field("supportedTags", &StatisticsHandle::supportedTags)
        .Field("supportedPurchaseTags", &StatisticsHandle::supportedPurchaseTags);
}

bool StatisticsHandle::IsTagSupported(std::string_view tag) const {
    // The comparison is exact, so case matters. A name that stands in both lists still gives a
    // single yes.
    return std::ranges::count(supportedTags, tag) + std::ranges::count(supportedPurchaseTags, tag) > 0;
}

std::vector<std::string> StatisticsHandle::GetAllSupportedTags() const {
    std::vector<std::string> tags = supportedTags;
    tags.insert(tags.end(), supportedPurchaseTags.begin(), supportedPurchaseTags.end());
    return tags;
}

void BufferedStatisticsHandle::Describe(TypeBuilder<BufferedStatisticsHandle>& type) {
    type.Name("Tolvar.SDK.BufferedStatisticsHandle").Base<StatisticsHandle>();
}

void BufferedStatisticsHandle::SetEvent(const std::string& event, int level, const StatParameters& parameters) {
    // If the service is neither starting nor ready, both tests fail and the call is dropped.
    if (IsServiceStarting()) eventBuffer.push_back({event, level, parameters});
    if (IsServiceReady()) Send(event, level, parameters);
}

void BufferedStatisticsHandle::SetEventPayment(const std::string& event, int level, const std::string& currency,
                                               float price) {
    if (IsServiceStarting()) eventBuffer.push_back({event, level, Paid{currency, price}});
    if (IsServiceReady()) SendPayment(event, level, currency, price);
}

void BufferedStatisticsHandle::ReleaseBuffer() {
    // The exchange empties the member before the loop, so a call that is buffered again during the
    // replay goes into a new list instead of growing the one being walked.
    for (const Call& call : std::exchange(eventBuffer, {})) {
        Guard(this, [&] {
            if (const Paid* paid = std::get_if<Paid>(&call.details)) {
                SetEventPayment(call.event, call.level, paid->currency, paid->price);
            } else {
                SetEvent(call.event, call.level, std::get<StatParameters>(call.details));
            }
        });
    }
}

}  // namespace Tolvar::SDK
