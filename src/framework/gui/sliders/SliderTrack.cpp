/*
 * Converts the pointer's position on this object's rectangle into a share, applies it to the
 * slider and reports the value that the slider then returns.
 */
#include "gui/sliders/SliderTrack.h"

#include <algorithm>

#include "engine/canvas/Rect.h"
#include "gui/sliders/Slider.h"

namespace Tolvar::SDK {

void SliderTrack::Describe(TypeBuilder<SliderTrack>& type) {
    type.Name("SliderTrack").Base<Component>().Companion<Rect>().Field("slider", &SliderTrack::slider);
}

void SliderTrack::SetValue(float share) const { slider->SetValue(share); }

void SliderTrack::OnDrag(PointerEvent& event) {
    const Rectangle& track = Rect::Of(&GetObject())->Area();
    if (track.size.x <= 0) return;
    // With the left edge at -100 and a width of 200, x = 50 gives 150 / 200 = 0.75.
    const float share = (event.PositionOn(GetObject()).x - track.position.x) / track.size.x;
    SetValue(std::clamp(share, 0.0f, 1.0f));
    OnMoved.Raise(slider->Value());
}

}  // namespace Tolvar::SDK
