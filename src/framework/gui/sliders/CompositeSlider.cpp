/*
 * Spreads one value over several sliders, each of which maps its own input range to its own output
 * range.
 */
#include "gui/sliders/CompositeSlider.h"

#include <algorithm>
#include <ranges>

namespace Tolvar::SDK {

void CompositeSlider::Describe(TypeBuilder<CompositeSlider>& type) {
    type.Name("CompositeSlider").Base<Slider>().Field("sliders", &CompositeSlider::sliders);
}

void CompositeSlider::SliderReference::Describe(TypeBuilder<SliderReference>& type) {
    type.Name("CompositeSlider.SliderReference")
        .Field("Target", &SliderReference::Target)
        .Field("In", &SliderReference::In)
        .Field("Out", &SliderReference::Out);
}

void CompositeSlider::SetValue(float newValue) {
    // Stored first, because Show reads this field and ignores its argument.
    valueFull = newValue;
    Slider::SetValue(newValue);
}

void CompositeSlider::Show(float) {
    for (const SliderReference& slider : sliders | std::views::reverse) {
        const float length = slider.In.Right - slider.In.Left;
        // For In 0.5 to 1 and Out 0 to 10, a value of 0.75 gives a share of 0.5 and an output of
        // 5. An empty range would divide by zero, so it yields Out.Left.
        const float share = length == 0 ? 0 : std::clamp((valueFull - slider.In.Left) / length, 0.0f, 1.0f);
        slider.Target->SetValue(slider.Out.Left + share * (slider.Out.Right - slider.Out.Left));
    }
}

}  // namespace Tolvar::SDK
