#pragma once

#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// Displays the icon of the entity's record in a `SpriteView`.
class SetIconAsSprite final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<SetIconAsSprite>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void SetImage(const Ref<Sprite>& sprite);
    void SetFlip(bool isFlipped);

private:
    Ref<SpriteView> targetImage;
};

}  // namespace Tolvar::SDK
