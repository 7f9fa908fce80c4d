#pragma once

#include "world/bubbles/BubbleGroup.h"

namespace Engine {
class Image;
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

enum class SpriteMode : int;

/// Shows a picture, which stays upright while the bubble around it tilts.
class BubbleIcon : public Bubble {
public:
    static void Describe(TypeBuilder<BubbleIcon>& type);

    /// Shows the bubble, too. Without a mode the picture is drawn normally.
    BubbleIcon& Set(const Ref<Sprite>& picture, SpriteMode mode = {});
    Ref<Sprite> GetSprite() const;

    void SetRotation(float rotation) override;

protected:
    // One of them, or both.
    Ref<SpriteView> icon;
    Ref<Image> iconGui;
};

/// Fills its picture as something goes on.
class BubbleFill final : public BubbleIcon {
public:
    static void Describe(TypeBuilder<BubbleFill>& type);

    /// From 0 to 1. Shows the bubble, too.
    void SetProgress(float progress);
};

class ExBubbleIcon {
public:
    /// Puts a bubble with this picture into a group; none when designers made no such type.
    static Ref<BubbleIcon> Icon(BubbleGroup& group, const Ref<Sprite>& picture, BubbleType type = BubbleType::Icon);
};

}  // namespace Tolvar::SDK
