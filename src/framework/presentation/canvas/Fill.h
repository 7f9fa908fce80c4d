#pragma once

#include "core/Core.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Goes on with the outermost pixels of the image beside it until all of the canvas is covered, whatever the shape of
/// the screen.
class Fill final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Fill>& type);

    void OnUpdate() override;
    void EditMesh(GraphicMesh& mesh) override;

private:
    /// None outside of a canvas.
    Ref<Rect> Border() const;

    Ref<Rect> border;  // what is to be covered; none: the canvas
    Ref<Image> ownerImage;
    /// How far the object may move before the mesh is built anew. So that nothing uncovered shows until then, 75 times
    /// as much is covered on every side of the border.
    float borders = 100;

    // At the last build.
    Vec3 currentPos;
    Rectangle borderArea;
};

}  // namespace Tolvar::SDK
