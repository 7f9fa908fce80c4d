#pragma once

#include <span>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

class Camera;
class Drawable;

/// What a camera sees, in the order of drawing. It is made anew only when something in the game has moved or changed.
class DrawList {
public:
    std::span<Drawable* const> For(const Camera& camera);

private:
    std::vector<Drawable*> drawables;
    uint64_t changes = ~0ull;
    Matrix4 sight;
};

}  // namespace Engine
