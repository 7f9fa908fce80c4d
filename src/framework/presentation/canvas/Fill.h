#pragma once

#include "core/Core.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Extends the edge pixels of the image on the same object to cover the whole canvas at any aspect ratio.
class Fill final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Fill>& type);

    void OnUpdate() override;
    void EditMesh(GraphicMesh& mesh) override;

private:
    /// None outside of a canvas.
    Ref<Rect> Border() const;

    Ref<Rect> border;  // the rectangle to cover; defaults to the canvas
    Ref<Image> ownerImage;
    /// How far the object may move before the mesh is rebuilt. The mesh extends 75 times this distance beyond each side
    /// of the border, so that no gap shows in the meantime.
    float borders = 100;

    // The position and area at the last build.
    Vec3 currentPos;
    Rectangle borderArea;
};

}  // namespace Tolvar::SDK
