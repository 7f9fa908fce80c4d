/*
 * Swaps a graphic's material for its variant in another sprite mode, and later restores the saved
 * material and colour.
 */
#include "gui/controls/Glow.h"

#include "engine/canvas/Graphic.h"

namespace Tolvar::SDK {

bool Glow::Begin(Ref<Graphic> picture, SpriteMode mode) {
    // A second Begin must not save the lit material as the graphic's own.
    if (isOn) return true;
    const Ref<Material> own = picture->GetMaterial(), lit = Materials::Swap(own, SpriteMode::Normal, mode);
    if (lit == own) return false;
    graphic = picture;
    material = own;
    color = picture->GetColor();
    picture->SetMaterial(lit);
    return isOn = true;
}

void Glow::End() {
    if (!std::exchange(isOn, false) || !graphic) return;
    graphic->SetMaterial(material);
    graphic->SetColor(color);
}

}  // namespace Tolvar::SDK
