#pragma once

#include "gui/lists/GUIItem.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

/// Shows one sprite for on and another for off, as in page dots. With only one sprite, off is drawn half transparent.
class SpriteToggle final : public GUIItem {
public:
    static void Describe(TypeBuilder<SpriteToggle>& type);

    bool Active() const { return isActive; }
    void SetActive(bool newActive);

private:
    Ref<Sprite> activeSprite, passiveSprite;
    Ref<Image> image;
    bool isActive = true;
};

}  // namespace Tolvar::SDK
