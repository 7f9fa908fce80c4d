/*
 * Treats the displayed value as the seconds left and fills the bar by the share that has passed.
 */
#include "gui/sliders/UITimeSlider.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "gui/sliders/Slider.h"

namespace Tolvar::SDK {

void UITimeSlider::Describe(TypeBuilder<UITimeSlider>& type) { type.Name("UITimeSlider").Base<UIValueSlider>(); }

void UITimeSlider::SetValue(double seconds) {
    // With 15 of 60 seconds left, the bar is at 45 / 60 = 0.75.
    if (slider) slider->SetValue(maxValue > 0 ? static_cast<float>((maxValue - seconds) / maxValue) : 1);
    if (count) count->SetText(Language::SecToTime(seconds));
}

}  // namespace Tolvar::SDK
