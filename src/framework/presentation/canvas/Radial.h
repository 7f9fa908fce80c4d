#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Shows the graphic beside it as a strip of some other shape within the same bounds, such as an arc.
class Radial final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Radial>& type);

    /// The direction from the middle at a share of the arc.
    Vec2 GetOffset(float radPos) const;

    void EditMesh(GraphicMesh& mesh) override;

private:
    void MakeArc();

    int segments = 5;
    int extraSizeSegments = 0;         // more of them beyond each end, which go on with the picture's edge
    bool rectangleEdges = false;       // out to the edge of the bounds instead of a circle in them
    float angleStart = 0, angle = 45;  // degrees, counter-clockwise from the right
    float offset = 0;                  // where the arc begins, as a share of the way from the middle
    float uvPower = 1;                 // above 1 the picture is stretched towards the start
    bool normalize = false;            // stretches the arc until it fills the bounds

    // Two by two across the strip, as shares of the bounds and of the picture. The arc, unless a file has another one.
    std::vector<Vec2> normalizedPos, normalizedUV;
};

}  // namespace Tolvar::SDK
