/*
 * Gives feedback on the avatar's target: one component makes its sprites pulse, the other fills
 * the bindings of a discount badge. The pulse starts when an entity is selected, advances in
 * OnUpdate and ends when the owner hides, the camera scrolls or the component is disabled.
 * `cashRenders` holds what must be restored and, by being filled, also marks that a pulse is
 * running. The badge is worked out anew whenever its bubble raises OnInit.
 */
#include "exploring/digging/TargetFeedback.h"

#include "characters/avatar/InteractionBubbles.h"
#include "characters/avatar/UIEntityAvatar.h"
#include "core/extensions/Materials.h"
#include "engine/drawing/SpriteView.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "gathering/collectables/DiggerEntities.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

// UIDiggerBlinkHandler ------------------------------------------------------------------------------------------------

void UIDiggerBlinkHandler::Describe(TypeBuilder<UIDiggerBlinkHandler>& type) {
    type.Base<Component>()
        .Field("owner", &UIDiggerBlinkHandler::owner)
        .Field("step", &UIDiggerBlinkHandler::step)
        .Field("blankDiapason", &UIDiggerBlinkHandler::blankDiapason);
}

void UIDiggerBlinkHandler::OnEnable() {
    if (!owner) return;
    subscriptions.Add<&UIDiggerBlinkHandler::OnSelectEntity>(owner->OnSelectEntity, this);
    subscriptions.Add<&UIDiggerBlinkHandler::OnHide>(owner->OnHide, this);
    subscriptions.Add<&UIDiggerBlinkHandler::OnHide>(GameCamera::OnScrollBegin, this);
}

void UIDiggerBlinkHandler::OnDisable() {
    subscriptions.Clear();
    // The subscriptions are gone by now, so nothing else would restore the sprites while the
    // component is disabled.
    OnHide();
}

void UIDiggerBlinkHandler::OnSelectEntity(const InteractionTarget& target) {
    if (const Ref<EntityBase> entity = TargetAs<EntityBase>(target)) StartBlink(*entity);
}

void UIDiggerBlinkHandler::StartBlink(const EntityBase& entity) {
    // The last entity must be restored before new values are saved. If the same one is selected
    // twice, its altered material and colour would otherwise be recorded as the originals.
    OnHide();
    if (!entity.ViewObject()) return;
    for (const Ref<SpriteView>& sprite : entity.ViewGameObject()->FindAllBelow<SpriteView>()) {
        cashRenders.push_back({sprite, sprite->GetMaterial(), sprite->GetColor()});
        // The additive material would replace a sprite's own colour.
        if (sprite->GetColor() == White)
            sprite->SetMaterial(Materials::Swap(sprite->GetMaterial(), SpriteMode::Additive));
    }
    brightness = 0;
    blinkDir = true;
    // Applied at once, so that white sprites, which now have the additive material, start from
    // black and add no light.
    Brighten();
}

void UIDiggerBlinkHandler::Brighten() {
    for (const LitSprite& lit : cashRenders) {
        // A white sprite counts from black, as its colour is now what gets added; others count
        // from their own colour. At brightness 0.1, white becomes (0.1, 0.1, 0.1) and (0.5, 0.2,
        // 0.2) becomes (0.6, 0.3, 0.3). Alpha doesn't change.
        const Color base = lit.color == White ? Color{0, 0, 0, 1} : lit.color;
        if (lit.sprite) lit.sprite->SetColor({base.r + brightness, base.g + brightness, base.b + brightness, base.a});
    }
}

void UIDiggerBlinkHandler::OnUpdate() {
    if (cashRenders.empty()) return;
    // Clamping makes the value land exactly on a limit, where the direction turns. With the
    // defaults it rises from 0 to 0.25 in about 25 frames and falls again in as many.
    brightness = std::max(std::min(brightness + (blinkDir ? step : -step), blankDiapason.y), blankDiapason.x);
    if (brightness >= blankDiapason.y) blinkDir = false;
    if (brightness <= blankDiapason.x) blinkDir = true;
    Brighten();
}

void UIDiggerBlinkHandler::OnHide() {
    // The exchange empties the list, so a repeated call does nothing and OnUpdate stops changing
    // colours.
    for (const LitSprite& lit : std::exchange(cashRenders, {})) {
        if (!lit.sprite) continue;
        lit.sprite->SetMaterial(lit.material);
        lit.sprite->SetColor(lit.color);
    }
}

// BubbleInteractDiscount ----------------------------------------------------------------------------------------------

void BubbleInteractDiscount::Describe(TypeBuilder<BubbleInteractDiscount>& type) {
    type.Base<Component>()
        .Field("bubble", &BubbleInteractDiscount::bubble)
        .Property("DiscountText", &BubbleInteractDiscount::DiscountText)
        .Property("Mode", &BubbleInteractDiscount::Mode)
        .Property("Item", &BubbleInteractDiscount::Item);
}

void BubbleInteractDiscount::OnCreate() {
    if (!bubble) return Log::Error("[BubbleInteractDiscount]: BubbleInteract not linked");
    bubble->OnInit.Add<&BubbleInteractDiscount::TryShowDiscount>(this);
}

void BubbleInteractDiscount::TryShowDiscount() {
    // A missing bubble, a missing target and a target that isn't IDiscountable all give null and
    // hide the badge.
    const auto* const target = bubble ? dynamic_cast<const IDiscountable*>(bubble->Target.Get()) : nullptr;
    if (target == nullptr || !target->IsDiscount()) return Mode.SetValue(DiscountModes::Hidden);
    if (bubble->Price.Count() > 0) Item.SetValue(bubble->Price.Elements().front());
    // The format drops trailing zeros and rounds to six significant digits: 0.25 gives "25" and
    // 0.125 gives "12.5".
    DiscountText.SetValue(fmt::format("{:g}", target->Discount() * 100));
    Mode.SetValue(DiscountModes::Visible);
}

}  // namespace Tolvar::SDK
