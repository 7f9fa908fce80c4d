#pragma once

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

/// Shows the seconds that are left of something. The bar gets full as they pass.
class UITimeSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UITimeSlider>& type);

protected:
    void SetValue(double seconds) override;
};

}  // namespace Tolvar::SDK
