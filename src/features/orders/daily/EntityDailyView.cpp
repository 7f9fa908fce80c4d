/*
 * Shows a bubble over a daily bonus that can be collected, and makes the collected items drop from
 * a chosen point. Refresh derives the view mode and the bubble from the entity's present state, so
 * each event can simply call it. The effect delay begun on OnBeforeCollected is ended in
 * OnCollected, so the entity has to raise both events for each grant.
 */
#include "orders/daily/EntityDailyView.h"

#include "engine/chance/Random.h"
#include "engine/drawing/Sprite.h"
#include "entities/repair/ComponentRepairable.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK::DailyBonus {

void EntityDailyView::Describe(TypeBuilder<EntityDailyView>& type) {
    type.Base<Component>()
        .Field("itemDropPoint", &EntityDailyView::itemDropPoint)
        .Field("dropTimeout", &EntityDailyView::dropTimeout)
        .Field("viewModeSwitcher", &EntityDailyView::viewModeSwitcher)
        .Field("staticBubbleIcon", &EntityDailyView::staticBubbleIcon)
        .Field("staticBubbleSprite", &EntityDailyView::staticBubbleSprite);
}

void EntityDailyView::Init(EntityBase& entity, const EntityData&) {
    daily = dynamic_cast<EntityDaily*>(&entity);
    if (!daily) return;
    subscriptions.Add(daily->OnBeforeCollected, this, [] { PlayerItems::EffectDelayBegin(); });
    subscriptions.Add<&EntityDailyView::OnCollected>(daily->OnCollected, this);
    subscriptions.Add<&EntityDailyView::Refresh>(daily->OnStateChangedEvent, this);
    subscriptions.Add<&EntityDailyView::Refresh>(daily->OnDataUpdate, this);
    subscriptions.Add<&EntityDailyView::Refresh>(ComponentRepairable::OnRepaired, this);
    // The events report only later changes, so the first state is drawn here.
    Refresh();
}

void EntityDailyView::Refresh() {
    constexpr const char* GroupKey = "daily";
    // OnEnable calls this whether or not Init has found a daily bonus.
    if (!daily) return;
    if (viewModeSwitcher) {
        viewModeSwitcher->SetMode(daily->IsCollected ? RewardStatus::Collected : RewardStatus::NotCollected);
    }
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*daily);
    if (!node) return;
    const ItemList today = daily->TodayRewards();
    // Testing for an empty list here also ensures that Pick below has an item to choose from.
    if (daily->IsCollected || daily->IsBroken() || today.empty()) {
        node->GroupRemove(GroupKey);
    } else {
        ExBubbleIcon::Icon(node->GroupAdd(GroupKey),
                           staticBubbleIcon ? staticBubbleSprite : Random::Shared().Pick(today)->Icon(),
                           BubbleType::Drop);
    }
}

void EntityDailyView::OnCollected() {
    // The entity is already marked as collected, so this removes the bubble before the items start
    // to drop.
    Refresh();
    const Shared<PlayerItems::EffectStack> changes = PlayerItems::EffectDelayEnd();
    for (PlayerItems::OnItemUpdateStack& change : *changes) {
        // Without a drop point, the change keeps the object it came with.
        if (itemDropPoint) change.Object = itemDropPoint;
        change.Type = DisplayType::Drop;
    }
    PlayerItems::EffectDelayExecute(changes, dropTimeout);
}

}  // namespace Tolvar::SDK::DailyBonus
