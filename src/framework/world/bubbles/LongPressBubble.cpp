/*
 * Shows the progress of a long press: the first report creates the bubble, later ones only update
 * it, and the end removes its group.
 */
#include "world/bubbles/LongPressBubble.h"

#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void LongPressBubble::Describe(TypeBuilder<LongPressBubble>& type) {
    type.Base<Component>()
        .Field("progressBubble", &LongPressBubble::progressBubble)
        .Field("bubblePriority", &LongPressBubble::bubblePriority);
}

void LongPressBubble::OnCreate() {
    Map::OnLongPressProgress.Add<&LongPressBubble::Show>(this);
    Map::OnLongPressEnd.Add<&LongPressBubble::End>(this);
}

void LongPressBubble::Show(SceneObject& pressed, float progress) {
    if (!shown) {
        const Ref<BubbleNode> node = Bubbles::GetBubbleNode(pressed);
        // Without a bubble node, `shown` stays null and the next report tries again.
        if (node) shown = node->GroupAdd("longpress", bubblePriority).AddPrefab(progressBubble);
    }
    if (shown) shown->SetProgress(progress);
}

void LongPressBubble::End() {
    if (shown) shown->Owner()->RemoveGroup();
    // The next press then gets a new bubble over its own object.
    shown = nullptr;
}

}  // namespace Tolvar::SDK
