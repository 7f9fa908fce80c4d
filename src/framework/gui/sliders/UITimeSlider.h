#pragma once

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

/// Shows the remaining time of a countdown. The bar fills as time passes.
class UITimeSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UITimeSlider>& type);

protected:
    void SetValue(double seconds) override;
};

}  // namespace Tolvar::SDK
