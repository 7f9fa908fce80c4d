/*
 * Asks how much of the given content is still to be downloaded, and becomes true when nothing is.
 * Each check is a routine on SmartCoroutine; one that leaves the condition false queues the next
 * through Delay, with the condition itself as the owner.
 */
#include "core/runtime/ConditionDeliverable.h"

#include "core/runtime/Delay.h"
#include "core/runtime/SmartCoroutine.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/Delivery.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

void ConditionDeliverable::Describe(TypeBuilder<ConditionDeliverable>& type) {
    type.Name("Tolvar.SDK.ConditionDeliverable")
        .Base<Condition>()
        .Field("retryDelay", &ConditionDeliverable::retryDelay)
        .Field("assetLabels", &ConditionDeliverable::assetLabels)
        .Field("assetReferences", &ConditionDeliverable::assetReferences);
}

void ConditionDeliverable::OnDeInit() {
    // Stops a check in progress as well as a queued retry, since neither runs on this object.
    check.Stop();
    Delay::RemoveQueue(this);
}

void ConditionDeliverable::StartCheck() {
    check.Stop();
    check = SmartCoroutine::Start(Check());
}

Routine<> ConditionDeliverable::Check() {
    const Shared<Delivery> asked = Delivery::LookUp(assetLabels.empty() ? assetReferences : assetLabels);
    co_await asked;
    if (asked->GetStatus() == Delivery::Status::Failed) {
        Log::Warning("ConditionDeliverable: {}", asked->Error());
        if (Catalogue::Error().empty()) co_return;  // the catalogue is complete, so the key will never match
    } else {
        SetTrue(asked->DownloadSize() == 0);
    }
    // With a `retryDelay` below 1 the retry waits for Delay::Defaults instead of the clock.
    if (!IsTrue()) Delay::CallInQueueLate(Bind<&ConditionDeliverable::StartCheck>(this), this, retryDelay);
}

}  // namespace Tolvar::SDK
