#pragma once

#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

class WindowBase;

/// Holds while a window of a class, or of an heir, is open.
class ConditionWindowOpened final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionWindowOpened>& type);

    bool IsMatchingWindow(const WindowBase& window) const;

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    void Check();

    const Type* windowType = nullptr;
};

}  // namespace Tolvar::SDK
