#pragma once

#include "core/data/TypeSerialized.h"
#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

class WindowBase;

/// True while a window of a given class or one of its subclasses is open.
class ConditionWindowOpened final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionWindowOpened>& type);

    bool IsMatchingWindow(const WindowBase& window) const;

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    void Check();

    TypeSerialized windowType = nullptr;
};

}  // namespace Tolvar::SDK
