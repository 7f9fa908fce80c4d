#pragma once

#include "world/bubbles/BubbleGroup.h"

namespace Engine {
class Image;
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

enum class SpriteMode : int;

/// A bubble with an icon, which stays upright when the bubble tilts.
class BubbleIcon : public Bubble {
public:
    static void Describe(TypeBuilder<BubbleIcon>& type);

    /// Sets the icon and shows the bubble. The default `mode` draws the sprite normally.
    BubbleIcon& Set(const Ref<Sprite>& picture, SpriteMode mode = {});
    Ref<Sprite> GetSprite() const;

    void SetRotation(float rotation) override;

protected:
    // Either or both may be set.
    Ref<SpriteView> icon;
    Ref<Image> iconGui;
};

/// A bubble that shows progress by filling its icon.
class BubbleFill final : public BubbleIcon {
public:
    static void Describe(TypeBuilder<BubbleFill>& type);

    /// Sets the progress, from 0 to 1, and shows the bubble.
    void SetProgress(float progress);
};

class ExBubbleIcon {
public:
    /// Adds a bubble with this icon to `group`. Returns null if there is no prefab for `type`.
    static Ref<BubbleIcon> Icon(BubbleGroup& group, const Ref<Sprite>& picture, BubbleType type = BubbleType::Icon);
};

}  // namespace Tolvar::SDK
