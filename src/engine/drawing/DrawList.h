#pragma once

#include <span>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

class Camera;
class Drawable;

/// The drawables that a camera sees, in drawing order. The list is rebuilt only when something has moved or changed.
class DrawList {
public:
    std::span<Drawable* const> For(const Camera& camera);

private:
    std::vector<Drawable*> drawables;
    uint64_t changes = ~0ull;
    Matrix4 sight;
};

}  // namespace Engine
