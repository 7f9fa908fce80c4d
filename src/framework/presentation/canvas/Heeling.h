#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Slants the graphic beside it, each half by a measure of its own.
class Heeling final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Heeling>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    // How far a corner moves for each unit that it lies from the object's place.
    Vec2 heelX;  // sideways: x for the right half, y for the left one
    Vec2 heelY;  // upwards: x for the upper half, y for the lower one
};

}  // namespace Tolvar::SDK
