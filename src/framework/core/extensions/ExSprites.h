#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK::ExSprites {

/// The visible part of a sprite in texture coordinates, smaller by so many pixels on every side: half a pixel keeps
/// neighbours in the atlas out of the picture. Without a sprite, a whole texture.
Rectangle UVs(Ref<Sprite> sprite, Vec2 inset = {});

}  // namespace Tolvar::SDK::ExSprites
