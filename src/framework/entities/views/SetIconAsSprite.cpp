/*
 * Puts the icon of an entity's record into a sprite view, and can mirror it; without a target
 * image, both do nothing.
 */
#include "entities/views/SetIconAsSprite.h"

#include "engine/drawing/SpriteView.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

void SetIconAsSprite::Describe(TypeBuilder<SetIconAsSprite>& type) {
    type.Name("Tolvar.SDK.SetIconAsSprite").Base<Component>().Field("targetImage", &SetIconAsSprite::targetImage);
}

void SetIconAsSprite::Init(EntityBase&, const EntityData& data) { SetImage(data.Icon()); }

void SetIconAsSprite::SetImage(const Ref<Sprite>& sprite) {
    if (targetImage) targetImage->SetSprite(sprite);
}

void SetIconAsSprite::SetFlip(bool isFlipped) {
    // Mirrors by a negative x scale. The whole local scale is replaced, so any other scale is
    // lost.
    if (targetImage) targetImage->GetObject().SetLocalScale({isFlipped ? -1.0f : 1.0f, 1, 1});
}

}  // namespace Tolvar::SDK
