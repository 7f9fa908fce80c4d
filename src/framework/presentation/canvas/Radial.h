#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Reshapes the graphic on the same object into a strip, by default an arc, within the same bounds.
class Radial final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Radial>& type);

    /// Returns the direction from the centre at the fraction `radPos` of the arc.
    Vec2 GetOffset(float radPos) const;

    void EditMesh(GraphicMesh& mesh) override;

private:
    void MakeArc();

    int segments = 5;
    int extraSizeSegments = 0;         // extra segments at each end, which repeat the image's edge
    bool rectangleEdges = false;       // out to the edge of the bounds instead of a circle in them
    float angleStart = 0, angle = 45;  // degrees, counter-clockwise from the right
    float offset = 0;                  // the inner radius, as a fraction of the outer one
    float uvPower = 1;                 // above 1 the picture is stretched towards the start
    bool normalize = false;            // stretches the arc until it fills the bounds

    // Pairs of vertices across the strip, as fractions of the bounds and of the image. They form the arc unless the
    // content file supplies others.
    std::vector<Vec2> normalizedPos, normalizedUV;
};

}  // namespace Tolvar::SDK
