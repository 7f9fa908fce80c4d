/*
 * Adapts a producer to a queue with several slots and several bubbles. It counts as idle while
 * another job fits, and collected items fly from the bubble that shows their icon, after a short
 * wait.
 */
#include "engine/drawing/Sprite.h"
#include "engine/routines/Wait.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/registry/PlayerEntities.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

constexpr double SecondsUntilShown = 0.4;  // Gives the bubbles time to appear.

}  // namespace

bool EntityBusiness::IsIdle() const {
    // Two jobs in three slots still count as idle, and unclaimed drops don't matter. `Jobs()` is
    // used only when a job exists, so a missing queue is never dereferenced.
    return !IsWorking() || std::cmp_less(Jobs()->GetJobs().size(), Jobs()->GetQueueSlots());
}

void EntityBusiness::ShowCollected(const Shared<PlayerItems::EffectStack>& stack) {
    // The routine takes the stack by value, so its share stays alive after this call returns.
    Controller()->Start(ShowAtBubbles(stack));
}

// Flies each item from the bubble that displays it.
Routine<> EntityBusiness::ShowAtBubbles(Shared<PlayerItems::EffectStack> stack) {
    // Keeps the entity alive across the wait, in case it is removed meanwhile.
    const Shared self(this);
    co_await Seconds(SecondsUntilShown);
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*this)) {
        const std::vector<Ref<BubbleIcon>> bubbles = node->GetObject().FindAllBelow<BubbleIcon>();
        for (PlayerItems::OnItemUpdateStack& change : *stack) {
            const Ref<ItemData>& item = Item::Get(change.ID);
            if (!item) continue;
            const auto same = std::ranges::find(bubbles, item->Icon(), &BubbleIcon::GetSprite);
            // An item without a bubble of its own starts from the node that holds them all.
            change.Object = same != bubbles.end() ? &(*same)->GetObject() : &node->GetObject();
        }
    }
    // Runs even when there is no bubble node, so that the delayed effects are not lost.
    PlayerItems::EffectDelayExecute(stack);
}

}  // namespace Tolvar::SDK
