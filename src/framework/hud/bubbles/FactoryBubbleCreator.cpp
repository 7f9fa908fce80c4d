/*
 * Keeps the bubbles over producers in step with the items waiting to be collected. Init subscribes
 * ValidateBubbles to five producer events, and each call compares the ready items with the bubbles
 * on display, removes the surplus and adds what is missing. Clicking a bubble collects a drop of
 * its item. No separate record is kept: a bubble's name links it to its item.
 */
#include "hud/bubbles/FactoryBubbleCreator.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/production/EntityFarm.h"
#include "entities/production/EntityProducer.h"
#include "entities/production/EntityProduction.h"
#include "player/profile/Player.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* GroupKey = "ind";

Ref<EntityDrop> FindDrop(const EntityProducer& producer, int itemId) {
    for (const Shared<EntityDrop>& drop : producer.GetDrop()) {
        // Used-up drops are passed over, so a click on a bubble whose drop has gone finds nothing
        // and does nothing.
        if (drop->id == itemId && drop->Count > 0) return drop.Get();
    }
    return nullptr;
}

/// Returns the distinct items that are waiting to be collected.
std::vector<Ref<ItemData>> ReadyItems(const EntityProducer& producer) {
    std::vector<Ref<ItemData>> items;
    for (const Shared<EntityDrop>& drop : producer.GetDrop()) {
        const Ref<ItemData>& item = drop->AsItem();
        if (item && std::ranges::find(items, item) == items.end()) items.push_back(item);
    }
    return items;
}

// The bubble is removed by the next refresh.
void Collect(EntityProducer& producer, int itemId) {
    if (const Ref<EntityDrop> drop = FindDrop(producer, itemId)) producer.TryCollect(drop);
}

void ValidateBubbles(EntityProducer& producer) {
    constexpr float SecondsBetween = 0.1f;
    // Farms get no bubbles here, nor do producers that belong to anyone but the current player.
    if (dynamic_cast<EntityFarm*>(&producer) != nullptr || producer.Player() != Player::Current()) return;
    // The height is unknown while the view is being created. The producer raises the event again afterwards.
    if (!producer.Map() || !producer.Map()->GetMapObject()) return;
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(producer);
    if (!node) return;

    std::vector<Ref<ItemData>> items = ReadyItems(producer);
    if (const Ref<BubbleGroup> group = node->GroupFind(GroupKey)) {
        float delay = 0;
        for (const Ref<BubbleIcon>& bubble : group->GetBubbles<BubbleIcon>()) {
            // A bubble on its way out doesn't count as shown, so an item that is ready again gets
            // a new one.
            if (bubble->IsLeaving()) continue;
            const auto shown = std::ranges::find(items, bubble->Name(), &ItemData::Name);
            if (shown != items.end()) {
                // Whatever is left in `items` after the loop has no bubble yet. With A and B ready
                // and bubbles B and C shown, B is crossed off, C is removed and A is added below.
                items.erase(shown);
            } else {
                // Surplus bubbles leave one after another: three of them get delays of 0, 0.1 and
                // 0.2.
                bubble->Remove(delay);
                delay += SecondsBetween;
            }
        }
    }
    // The group is looked up or added inside the loop, so none is created when there is nothing to
    // add.
    for (const Ref<ItemData>& item : items) {
        const Ref<BubbleIcon> bubble =
            ExBubbleIcon::Icon(node->GroupFindOrAdd(GroupKey), item->Icon(), BubbleType::Drop);
        if (!bubble) continue;
        // The next refresh finds the bubble by this name. Without it, the bubble would be taken
        // for surplus and replaced.
        bubble->SetName(item->Name());
        // The click remembers the item id and not the drop, because the drops may have changed by
        // then; Collect looks up a current one.
        ExBubbleButton::AddOnClick(*bubble, Action(&producer, [&producer, id = item->ID()] { Collect(producer, id); }));
    }
}

}  // namespace

void FactoryBubbleCreator::Init() {
    // The handler works from the producer's present state, not from which event came, so one
    // function serves all five.
    EntityProducer::OnReady.Add<&ValidateBubbles>();
    EntityProducer::OnIdle.Add<&ValidateBubbles>();
    EntityProducer::OnCollect.Add<&ValidateBubbles>();
    EntityProducer::OnStart.Add<&ValidateBubbles>();
    EntityProducer::OnBonusEnd.Add<&ValidateBubbles>();
}

}  // namespace Tolvar::SDK
