/*
 * Delays the display of item changes without touching the inventory. EffectDelayBegin opens a
 * stack that collects changes, EffectDelayEnd closes the innermost one, and EffectDelayExecute
 * plays its changes through the current player's inventory, at once or after a delay. The open
 * stacks are shared by all inventories, and a timer closes a stack that was left open.
 */
#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

constexpr double LongestDelay = 3;  // seconds

}  // namespace

std::vector<Shared<PlayerItems::EffectStack>> PlayerItems::tempStack;

void PlayerItems::EffectDelayBegin() {
    const auto stack = tempStack.emplace_back(MakeShared<EffectStack>());
    Delay::CallIn(Action(stack.Get(),
                         [forgotten = stack.Get()] {
                             // Searched by pointer, because stacks opened later may lie above this
                             // one. If EffectDelayEnd has already closed it, the timer does
                             // nothing.
                             const auto open = std::ranges::find(tempStack, forgotten, &Shared<EffectStack>::Get);
                             if (open == tempStack.end()) return;
                             const Shared<EffectStack> held = *open;
                             tempStack.erase(open);
                             EffectDelayExecute(held);
                         }),
                  LongestDelay);
}

Shared<PlayerItems::EffectStack> PlayerItems::EffectDelayEnd() {
    if (tempStack.empty()) return MakeShared<EffectStack>();
    const Shared<EffectStack> stack = tempStack.back();
    tempStack.pop_back();
    return stack;
}

void PlayerItems::EffectDelayExecute(const Shared<EffectStack>& stack, double delay) {
    const Ref<PlayerItems> items = Current();
    if (!items) return;
    if (delay > 0) {
        items->Start(items->ShowLater(stack, delay));
        return;
    }
    // Loops over a copy, so that listeners can't invalidate the loop by changing the stack.
    for (const OnItemUpdateStack& change : std::vector(*stack)) {
        items->EffectPlay(change.ID, change.Count, change.Object.Get(), change.Type, change.IsFirstItem);
    }
}

void PlayerItems::EffectDelayExecute(const ItemList& items, SceneObject* object, DisplayType display, double delay) {
    const auto stack = MakeShared<EffectStack>();
    for (auto item = items.rbegin(); item != items.rend(); ++item) {
        stack->push_back({(*item)->ID(), (*item)->Count(), object, display, false});
    }
    EffectDelayExecute(stack, delay);
}

// Takes the stack by value so that it lives across the wait. The current inventory is looked up
// again afterwards.
Routine<> PlayerItems::ShowLater(Shared<EffectStack> stack, double delay) {
    co_await Seconds(delay);
    EffectDelayExecute(stack);
}

void PlayerItems::EffectPlay(int id, double count, SceneObject* object, DisplayType display, bool isFirst) {
    const ItemChange change{*GetPlayer(), id, count, object, display, isFirst};
    ItemUpdatedEventEndGlobal.Raise(change);
    ItemUpdatedEventEnd.Raise(change);
}

// Discards pending effects, which can no longer be displayed.
void PlayerItems::OnDestroy() {
    // The stacks are shared, so an inventory that is destroyed while another one is current leaves
    // them alone.
    if (!Current() || Current() == this) tempStack.clear();
}

}  // namespace Tolvar::SDK
