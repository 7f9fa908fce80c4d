#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Turns the picture inside the graphic beside it. The corners move along the ellipse within the sprite's own part of
/// the texture, so that no neighbour in the atlas ever shows.
class RotateUV final : public MeshEffect {
public:
    static void Describe(TypeBuilder<RotateUV>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    float angle = 0;  // degrees
};

}  // namespace Tolvar::SDK
