/*
 * Freezes a list item's animators when it is enabled, and lets them run after a wait computed from
 * the item's index.
 */
#include "gui/lists/GUIItemAnimDelay.h"

#include "engine/animation/StateAnimator.h"
#include "engine/scene/SceneObject.h"
#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

void GUIItemAnimDelay::Describe(TypeBuilder<GUIItemAnimDelay>& type) {
    type.Name("GUIItemAnimDelay")
        .Base<Component>()
        .Field("Owner", &GUIItemAnimDelay::owner)
        .Field("Multiplier", &GUIItemAnimDelay::multiplier)
        .Field("Animators", &GUIItemAnimDelay::animators);
}

Routine<> GUIItemAnimDelay::HoldBack() {
    // Must come before the first wait, or the animations would already advance while the index is
    // still unknown.
    SetSpeed(0);
    co_await Frame();  // wait for the list to set the item's index
    const Ref<GUIItem> item = owner ? owner : GetObject().FindAbove<GUIItem>();
    // With a multiplier of 1, index 3 waits 0.36 - 0.09 = 0.27 seconds; index 0, also used when no
    // item is found, adds no delay.
    co_await Seconds(multiplier * GetDelayForIndex(item ? item->index : 0));
    SetSpeed(1);
}

void GUIItemAnimDelay::SetSpeed(float speed) const {
    for (const Ref<StateAnimator>& animator : animators) {
        if (animator) animator->SetSpeed(speed);
    }
}

}  // namespace Tolvar::SDK
