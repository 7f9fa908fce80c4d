#pragma once

#include "core/runtime/Condition.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK {

/// True when some content is on the device already. Until then it looks again from time to time.
class ConditionDeliverable final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionDeliverable>& type);

private:
    void OnInit() override { StartCheck(); }
    void OnDeInit() override;
    void StartCheck();
    Routine<> Check();

    int retryDelay = 30;                                    // in seconds
    std::vector<std::string> assetLabels, assetReferences;  // the latter count when there are no labels
    RoutineRef<> check;
};

}  // namespace Tolvar::SDK
