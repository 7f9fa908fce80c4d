/*
 * Keeps one bubble group on the casino's node in step with whether the player could get a spin
 * there right now. Init binds the view to its entity and connects three events, for changed items,
 * a ready video and a finished repair, to the same Check. Check works out the wanted state from
 * scratch and compares it with `bubble`, which is set only while this view's group is on the node,
 * so it can run any number of times and in any order.
 */
#include "orders/casino/EntityCasinoView.h"

#include "core/facades/AdsTolvar.h"
#include "engine/animation/StateAnimator.h"
#include "engine/drawing/Sprite.h"
#include "entities/repair/ComponentRepairable.h"
#include "orders/casino/EntityCasino.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void EntityCasinoView::Describe(TypeBuilder<EntityCasinoView>& type) {
    type.Base<Component>().Field("anim", &EntityCasinoView::anim);
}

void EntityCasinoView::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityCasino*>(&entity);
    // For any other kind of entity nothing is subscribed, and the view stays idle.
    if (!owner) return;
    subscriptions.Add<&EntityCasinoView::Check>(PlayerItems::OnGlobalItemsUpdate, this);
    subscriptions.Add<&EntityCasinoView::Check>(AdsTolvar::OnVideoReady, this);
    subscriptions.Add<&EntityCasinoView::Check>(ComponentRepairable::OnRepaired, this);
    // The events only report later changes, so the state at the start needs a check of its own.
    Check();
}

void EntityCasinoView::OnStart() {
    if (anim) anim->SetBool("on", true);
}

// The group comes and goes instead of the whole node being hidden, because the repair shows its bubbles there too.
void EntityCasinoView::Check() {
    constexpr const char* GroupKey = "FreeChip";
    const Ref<BubbleNode> node = owner ? Bubbles::GetBubbleNode(*owner) : nullptr;
    if (!node) return;
    const bool hasChip = PlayerItems::Current()->ItemCount(owner->ChipId()) > 0;
    if (owner->IsBroken() || (!hasChip && !AdsTolvar::RewardVideoReady(owner->AdTag()))) {
        // The exchange forgets the bubble and removes the group only if this view had added it, so
        // repeated checks do nothing.
        if (std::exchange(bubble, nullptr)) node->GroupRemove(GroupKey);
        return;
    }
    const Ref<Sprite> icon = hasChip ? owner->ChipIcon() : owner->AdsIcon();
    if (!bubble) {
        bubble = ExBubbleIcon::Icon(node->GroupAdd(GroupKey), icon, BubbleType::Drop);
    } else if (bubble->GetSprite() != icon) {
        // Reached when the reason changes while the bubble is up, as when the last chip is spent
        // but a video is ready.
        bubble->Set(icon);
    }
}

}  // namespace Tolvar::SDK
