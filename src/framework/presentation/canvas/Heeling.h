#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Shears the graphic on the same object, with a separate factor for each half.
class Heeling final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Heeling>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    // The displacement of a vertex per unit of distance from the object's origin.
    Vec2 heelX;  // sideways: x for the right half, y for the left one
    Vec2 heelY;  // upwards: x for the upper half, y for the lower one
};

}  // namespace Tolvar::SDK
