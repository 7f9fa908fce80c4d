#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Bends the graphic on the same object along a wave, like a text on a ribbon.
class Radios final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Radios>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    float radios = 15;   // how far up and down, in units
    float addX = -0.4f;  // the phase of the wave at the right end, in radians
};

}  // namespace Tolvar::SDK
