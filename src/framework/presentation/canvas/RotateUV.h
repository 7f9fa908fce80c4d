#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Rotates the texture coordinates of the graphic on the same object. They stay on the ellipse inscribed in the
/// sprite's area, so neighbouring sprites in the atlas never show.
class RotateUV final : public MeshEffect {
public:
    static void Describe(TypeBuilder<RotateUV>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    float angle = 0;  // degrees
};

}  // namespace Tolvar::SDK
