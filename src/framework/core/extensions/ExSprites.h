#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK::ExSprites {

/// Returns the sprite's texture coordinates, shrunk by `inset` pixels on each side; half a pixel prevents bleeding from
/// neighbours in the atlas. Without a sprite it returns the whole texture.
Rectangle UVs(Ref<Sprite> sprite, Vec2 inset = {});

}  // namespace Tolvar::SDK::ExSprites
