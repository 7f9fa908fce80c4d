#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Slider;

/// Lets a finger move a slider, from the left to the right end of its own rectangle.
class SliderTrack final : public Component, public IPointerPress, public IPointerDrag {
public:
    static void Describe(TypeBuilder<SliderTrack>& type);

    /// By a finger; with the share.
    Event<float> OnMoved;
    void SetValue(float share) const;

    void OnPointerDown(PointerEvent& event) override { OnDrag(event); }
    void OnPointerUp(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;

private:
    Ref<Slider> slider;
};

}  // namespace Tolvar::SDK
