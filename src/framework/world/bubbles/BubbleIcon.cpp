/*
 * Puts a sprite into a bubble, whether it is drawn in the world, on a canvas or both, and keeps it
 * upright while the bubble tilts. Setting a picture or a progress also shows the bubble. When only
 * one picture can be used, the world sprite takes precedence over the canvas image.
 */
#include "world/bubbles/BubbleIcon.h"

#include "core/extensions/Materials.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/SpriteView.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void BubbleIcon::Describe(TypeBuilder<BubbleIcon>& type) {
    type.Base<Bubble>().Field("icon", &BubbleIcon::icon).Field("iconGui", &BubbleIcon::iconGui);
}

BubbleIcon& BubbleIcon::Set(const Ref<Sprite>& picture, SpriteMode mode) {
    if (icon) {
        icon->SetSprite(picture);
        icon->SetMaterial(Materials::Swap(icon->GetMaterial(), mode));
    }
    if (iconGui) {
        iconGui->SetSprite(picture);
        iconGui->SetMaterial(Materials::Swap(iconGui->GetMaterial(), mode));
    }
    Show();
    return *this;
}

Ref<Sprite> BubbleIcon::GetSprite() const {
    if (icon) return icon->GetSprite();
    return iconGui ? iconGui->GetSprite() : nullptr;
}

void BubbleIcon::SetRotation(float degrees) {
    Bubble::SetRotation(degrees);
    GetObject().SetLocalRotation(Quaternion::Euler({0, 0, -degrees}));
    const Ref<Component> picture = icon ? Ref<Component>(icon) : Ref<Component>(iconGui);
    // A picture on the bubble's own object is skipped, because turning it back would undo the
    // tilt. On a child, a tilt of 20 gives -20 + 20 = 0.
    if (picture && &picture->GetObject() != &GetObject()) {
        picture->GetObject().SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
    }
}

void BubbleFill::Describe(TypeBuilder<BubbleFill>& type) { type.Base<BubbleIcon>(); }

void BubbleFill::SetProgress(float progress) {
    if (iconGui) iconGui->SetFillAmount(progress);
    // The world sprite has its width set to the progress itself, so it is 0.25 wide at 0.25.
    if (icon) icon->SetSize({progress, icon->Size().y});
    Show();
}

Ref<BubbleIcon> ExBubbleIcon::Icon(BubbleGroup& group, const Ref<Sprite>& picture, BubbleType type) {
    const Ref<BubbleIcon> bubble = group.AddPrefab<BubbleIcon>(type);
    if (bubble) bubble->Set(picture);
    return bubble;
}

}  // namespace Tolvar::SDK
