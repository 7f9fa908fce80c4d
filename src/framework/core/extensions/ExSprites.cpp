#include "core/extensions/ExSprites.h"

#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

Rectangle ExSprites::UVs(Ref<Sprite> sprite, Vec2 inset) {
    if (!sprite || !sprite->Picture()) return {{0, 0}, {1, 1}};
    const Vec2 texture = sprite->Picture()->Picture().Area().size, edge{inset.x / texture.x, inset.y / texture.y};
    const Rectangle uv = sprite->Uv();
    return {uv.position + edge, uv.size - edge * 2};
}

}  // namespace Tolvar::SDK
