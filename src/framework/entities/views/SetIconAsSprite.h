#pragma once

#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// Shows the icon of its entity's record.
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
