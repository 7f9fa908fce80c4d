#pragma once

#include <vector>

#include "core/extensions/Pairs.h"
#include "gui/sliders/Slider.h"

namespace Tolvar::SDK {

/// Drives several sliders, each over its own part of the value range, so that they fill one after another.
class CompositeSlider final : public Slider {
public:
    static void Describe(TypeBuilder<CompositeSlider>& type);

    /// Returns the value as it was set, without clamping to [0, 1].
    float Value() const override { return valueFull; }
    void SetValue(float newValue) override;

    struct SliderReference {
        Ref<Slider> Target;
        FloatPair In{0, 1}, Out{0, 1};

        static void Describe(TypeBuilder<SliderReference>& type);
    };

protected:
    void Show(float share) override;

private:
    std::vector<SliderReference> sliders;
    float valueFull = 0;
};

}  // namespace Tolvar::SDK
