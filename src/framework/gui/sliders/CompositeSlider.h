#pragma once

#include <vector>

#include "core/extensions/Pairs.h"
#include "gui/sliders/Slider.h"

namespace Tolvar::SDK {

/// Moves several sliders, each while its value is in a part of the whole: bars that fill one after the other.
class CompositeSlider final : public Slider {
public:
    static void Describe(TypeBuilder<CompositeSlider>& type);

    /// As it was given, also beyond 0 and 1.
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
