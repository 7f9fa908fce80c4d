#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Slider;

/// Lets the player drag a slider, from the left edge (0) to the right edge (1) of this object's rectangle.
class SliderTrack final : public Component, public IPointerPress, public IPointerDrag {
public:
    static void Describe(TypeBuilder<SliderTrack>& type);

    /// Raised with the new value when the player moves the slider.
    Event<float> OnMoved;
    void SetValue(float share) const;

    void OnPointerDown(PointerEvent& event) override { OnDrag(event); }
    void OnPointerUp(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;

private:
    Ref<Slider> slider;
};

}  // namespace Tolvar::SDK
