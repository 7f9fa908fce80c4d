#pragma once

#include "core/runtime/Condition.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK {

/// True once the given content is downloaded. Until then it checks again every `retryDelay` seconds.
class ConditionDeliverable final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionDeliverable>& type);

private:
    void OnInit() override { StartCheck(); }
    void OnDeInit() override;
    void StartCheck();
    Routine<> Check();

    int retryDelay = 30;                                    // in seconds
    std::vector<std::string> assetLabels, assetReferences;  // references are used only if there are no labels
    RoutineRef<> check;
};

}  // namespace Tolvar::SDK
