/*
 * Places a tappable marker above a map object and routes its taps. SetIndicator adds the bubble to
 * a group keyed by the quest logic, and hiding removes the group under the same key. A click goes
 * through OnTap to the assigned action, or to the camera move if there is none.
 */
#include "progression/quests/ObjectiveBubble.h"

#include "progression/quests/QuestLogic.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void ObjectiveBubble::Describe(TypeBuilder<ObjectiveBubble>& type) {
    type.Name("Tolvar.SDK.Events.ObjectiveBubble").Base<Bubble>().Field("root", &ObjectiveBubble::root);
}

void ObjectiveBubble::OnEnable() {
    Bubble::OnEnable();
    // Looks for the nearest ancestor with a size, unless `root` is already set. If there is none,
    // the object of the owner's owner is used.
    for (SceneObject* above = GetObject().Parent(); !root && above != nullptr; above = above->Parent()) {
        if (above->Find<ISizeDefine>()) root = above;
    }
    if (!root && Owner() && Owner()->Owner()) root = &Owner()->Owner()->GetObject();
}

void ObjectiveBubble::OnDestroy() {
    onTapAction = {};
    Bubble::OnDestroy();
}

void ObjectiveBubble::OnTap() {
    if (!onTapAction) return OnTapDefault(*this);
    const Action<ObjectiveBubble&> action = onTapAction;  // It may replace itself.
    // An action that is no longer living is dropped, without falling back to OnTapDefault.
    if (action.IsLiving()) action(*this);
}

void ObjectiveBubble::OnPointerClick(PointerEvent& event) {
    event.isUsed = true;
    OnTap();
}

void ObjectiveBubble::OnTapDefault(ObjectiveBubble& bubble) {
    if (bubble.root && GameCamera::Instance()) GameCamera::Instance()->Show(*bubble.root);
}

void ObjectiveBubbleUtilities::SetIndicator(QuestLogic& logic, const Ref<SceneObject>& target, bool isShown,
                                            Action<ObjectiveBubble&> onTap) {
    if (!target) return;
    const Ref<ISizeDefine> sized = target->Find<ISizeDefine>();
    // A target with a size gets its bubble raised by its height: a height of 3 gives the offset
    // {0, 3, 0}.
    const Ref<BubbleNode> node =
        sized ? Bubbles::GetBubbleNode(*target, {0, sized->Size().y, 0}) : Bubbles::GetBubbleNode(*target);
    if (!node) return;
    if (!isShown) {
        node->GroupRemove(&logic);
    } else if (const Ref<ObjectiveBubble> bubble = node->GroupAdd(&logic).AddPrefab<ObjectiveBubble>()) {
        if (!onTap) onTap = Action<ObjectiveBubble&>(&logic, [&logic](ObjectiveBubble&) { logic.Show(); });
        bubble->SetTapAction(std::move(onTap));
    }
}

}  // namespace Tolvar::SDK
