/*
 * Turns rewards into flying effects: a whole list at once that drops from its widgets, or one item
 * as a pooled particle copy that reports its hits to the caller.
 */
#include "itemgui/lootboxes/RewardFlights.h"

#include "engine/canvas/Canvas.h"
#include "gui/lists/GUIList.h"
#include "itemgui/flights/AttractedParticles.h"

namespace Tolvar::SDK {

void RewardFlights::Drop(const ItemList& items, const GUIList& widgets, double factor) {
    const auto stack = MakeShared<PlayerItems::EffectStack>();
    // Runs backwards, so the first reward ends up at the back of the stack; a null item adds no
    // entry.
    for (int i = static_cast<int>(items.size()) - 1; i >= 0; --i) {
        const Shared<Item>& item = items[static_cast<size_t>(i)];
        SceneObject* source = widgets[i] ? &widgets[i]->GetObject() : nullptr;
        if (item) stack->push_back({item->ID(), item->Count() * factor, source, DisplayType::Drop, false});
    }
    PlayerItems::EffectDelayExecute(stack);
}

Ref<AttractedParticles> RewardFlights::Send(const Ref<AttractedParticles>& effect, const Item& item, Vec3 start,
                                            SceneObject& widget, const Action<bool>& onHit) {
    if (effect) {
        SceneObject& copy = Pool::FindOrMake("particles")
                                .TakeCopyOf(effect->GetObject(), {.parent = &GUIManager::Canvas()->GetObject()});
        copy.SetPosition(start);
        const Ref<AttractedParticles> flight = copy.Find<AttractedParticles>();
        if (flight->Play(item.Data(), item.Count(), nullptr, &widget, {.onHit = onHit}) > 0) return flight;
    }
    // Callers count on a final hit to finish an item, so it is reported here too, before Send
    // returns.
    onHit(true);
    return nullptr;
}

}  // namespace Tolvar::SDK
