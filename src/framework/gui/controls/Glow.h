#pragma once

#include "core/extensions/Materials.h"

namespace Engine {
class Graphic;
}

namespace Tolvar::SDK {

/// Draws a picture in another mode for a while, and gives it its own look back.
class Glow {
public:
    /// False, and nothing changes, when its material has no twin for the mode: the colours of one mean nothing in
    /// another.
    bool Begin(Ref<Graphic> picture, SpriteMode mode);
    void End();
    bool IsOn() const { return isOn; }
    /// What the colour is without it.
    Color OwnColor() const { return color; }

private:
    Ref<Graphic> graphic;
    Ref<Material> material;
    Color color;
    bool isOn = false;
};

}  // namespace Tolvar::SDK
