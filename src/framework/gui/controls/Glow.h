#pragma once

#include "core/extensions/Materials.h"

namespace Engine {
class Graphic;
}

namespace Tolvar::SDK {

/// Temporarily draws a graphic in another sprite mode, and restores its appearance afterwards.
class Glow {
public:
    /// Returns false and changes nothing if the graphic's material has no variant for `mode`.
    bool Begin(Ref<Graphic> picture, SpriteMode mode);
    void End();
    bool IsOn() const { return isOn; }
    /// Returns the graphic's colour without the glow.
    Color OwnColor() const { return color; }

private:
    Ref<Graphic> graphic;
    Ref<Material> material;
    Color color;
    bool isOn = false;
};

}  // namespace Tolvar::SDK
