/*
 * Recolours the linked particle effects and shrinks their owner as the camera zooms in.
 */
#include "itemgui/flights/ColoringParticle.h"

#include "engine/drawing/Camera.h"
#include "engine/particles/Particles.h"

namespace Tolvar::SDK {

void ColoringParticle::Describe(TypeBuilder<ColoringParticle>& type) {
    type.Name("ColoringParticle")
        .Base<Component>()
        .Field("particles", &ColoringParticle::particles)
        .Operation("SetColor", &ColoringParticle::SetColor);
}

void ColoringParticle::SetColor(Color color) {
    constexpr float FarView = 5;  // The camera's half-height, in cells, at which the effect has full size.
    // The alpha of `color` is ignored; 1 and 0.75 replace it.
    for (const Ref<Particles>& effect : particles) effect->SetStartColors(color.WithAlpha(1), color.WithAlpha(0.75f));
    if (const Ref<Camera> camera = Camera::Main()) {
        // A camera size of 2.5 gives 0.6, and 5 or more gives 1. Without a camera the scale stays
        // unchanged.
        const float size = Lerp(0.2f, 1, Clamp01(camera->Size() / FarView));
        GetObject().SetLocalScale({size, size, size});
    }
}

}  // namespace Tolvar::SDK
