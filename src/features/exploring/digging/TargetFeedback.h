#pragma once

#include <vector>

#include "characters/avatar/InteractionHandle.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BDValues.h"
#include "gui/lists/IBindableViewModel.h"

namespace Engine {
class Material;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class BubbleInteract;
class UIEntityAvatar;

/// Makes the entity that is offered to the avatar grow brighter and darker while its bubble is shown.
class UIDiggerBlinkHandler final : public Component {
public:
    static void Describe(TypeBuilder<UIDiggerBlinkHandler>& type);

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void OnSelectEntity(const InteractionTarget& target);
    void StartBlink(const EntityBase& entity);
    void Brighten();
    void OnHide();

    struct LitSprite {
        Ref<SpriteView> sprite;
        Ref<Material> material;
        Color color;
    };

    Ref<UIEntityAvatar> owner;
    float step = 0.01f;            // the change of brightness in each frame
    Vec2 blankDiapason{0, 0.25f};  // the least and the most brightness that is added

    std::vector<LitSprite> cashRenders;  // with the material and colour to restore
    float brightness = 0;
    bool blinkDir = false;  // true while the brightness rises
    Subscriptions subscriptions;
};

/// The model of a badge that shows the discount on the target of a BubbleInteract.
class BubbleInteractDiscount final : public Component, public IViewModel {
public:
    static void Describe(TypeBuilder<BubbleInteractDiscount>& type);

    enum class DiscountModes { Hidden, Visible };

    /// The discount in per cent, without a sign.
    BDString DiscountText;
    BDEnum<DiscountModes> Mode;
    /// The first item of the price.
    BDItem Item;

    void TryShowDiscount();

    void OnCreate() override;

private:
    Ref<BubbleInteract> bubble;
};

}  // namespace Tolvar::SDK
