/*
 * Shows the state by swapping sprites if there is a passive one, and otherwise through alpha
 * alone, 1 for on and 0.5 for off, leaving the rest of the image's colour as it was.
 */
#include "gui/controls/SpriteToggle.h"

#include "engine/canvas/Image.h"

namespace Tolvar::SDK {

void SpriteToggle::Describe(TypeBuilder<SpriteToggle>& type) {
    type.Name("SpriteToggle")
        .Base<GUIItem>()
        .Field("activeSprite", &SpriteToggle::activeSprite)
        .Field("passiveSprite", &SpriteToggle::passiveSprite)
        .Field("image", &SpriteToggle::image);
}

void SpriteToggle::SetActive(bool newActive) {
    isActive = newActive;
    if (passiveSprite) {
        image->SetSprite(isActive ? activeSprite : passiveSprite);
    } else {
        image->SetColor(image->GetColor().WithAlpha(isActive ? 1 : 0.5f));
    }
}

}  // namespace Tolvar::SDK
