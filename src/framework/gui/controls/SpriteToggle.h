#pragma once

#include "gui/lists/GUIItem.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

/// A picture for on and one for off: the dots that count pages. With one picture alone, off is half transparent.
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
