#pragma once

#include <vector>

#include "engine/drawing/Mesh.h"
#include "engine/gpu/Pixels.h"
#include "engine/tiles/Cells.h"

namespace Engine {

/// Tools for pictures with one pixel for each cell, from which shaders draw soft shapes such as fog and water.
class CellMask {
public:
    /// Blurs a picture with binomial weights that reach `radius` cells. Its edges continue beyond it.
    static std::vector<float> Blur(const std::vector<float>& picture, Cell3 size, int radius);

    /// Fills `mesh` with squares on the ground that cover every place within a cell of a pixel of `mask` whose red or
    /// green exceeds that of `least`. What a shader draws from the mask then costs nothing elsewhere.
    ///
    /// The mask begins at `corner` in the world, and its edges continue far beyond it.
    static void Cover(Mesh& mesh, const Gpu::Pixels& mask, Vec3 corner, Color8 least);
};

}  // namespace Engine
