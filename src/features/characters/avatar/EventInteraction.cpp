/*
 * Lets an avatar start map events and keeps it occupied until they end. Animate builds a script of
 * three steps: the approach that the event's graph may ask for, the activation through the handle,
 * and the wait for the event's end. CanCancel decides whether the script may be broken off, and a
 * cancel stops the event as well as the avatar. ClickEventActivator leads taps on a MapCollider
 * into the same system of interactions.
 */
#include "characters/avatar/EventInteraction.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/events/MapEventNodes.h"
#include "engine/graphs/GraphOwner.h"
#include "units/walking/Unit.h"
#include "world/map/MapCollider.h"

namespace Tolvar::SDK {

Ref<MapEvent> EventInteractionHandle::AppearanceConverter(const InteractionTarget& target) {
    const Ref<IEventAppearance> appearance = ComponentFinder::FindComponent<IEventAppearance>(target);
    return appearance ? appearance->Owner : nullptr;
}

// An event that the avatar is already walking to is refused, or a second tap would queue it and play it twice.
bool EventInteractionHandle::CanInteract(MapEvent& event) {
    return Owner && Owner->ViewObject() && event.CanBeActivated() && Owner->ActiveInteractionTarget() != &event;
}

void EventInteractionHandle::Interact(MapEvent& event) { event.Activate(Owner->ViewGameObject()); }

Shared<InteractionAnimation> EventInteractionAnimator::Animate(EventInteractionHandle& handle, MapEvent& target) {
    // The steps run over many frames, in which the event may disappear. They therefore share this
    // reference and test it before use.
    const Ref<MapEvent> event = &target;
    const auto script = MakeShared<InteractionAnimation>(
        [event](EntityAvatarView& view) { return GetSoftApproachRoutine(event, &view); },
        [event, used = Ref(&handle)](bool isCancelled) {
            if (!isCancelled && event) used->Interact(*event);
        },
        [event](EntityAvatarView&) { return WaitForEnd(event); });
    script->TryCancel.Add(script.Get(), [event] { return CanCancel(event); });
    script->OnStop.Add(script.Get(), [event, avatar = Owner](bool isCancelled) {
        // After a normal end the event is over already, so only a cancel has something to stop.
        if (!isCancelled) return;
        if (event) event->Stop(false);
        avatar->Stop();
    });
    return script;
}

Ref<Approach> EventInteractionAnimator::FindApproachNode(const Graph& graph) {
    const std::vector<Ref<Approach>> nodes = graph.FindNodes<Approach>();
    // Only the first node counts. If it doesn't allow a soft approach, a later one that does is
    // ignored.
    return !nodes.empty() && nodes.front()->UseSoftApproach ? nodes.front() : nullptr;
}

Routine<> EventInteractionAnimator::GetSoftApproachRoutine(Ref<MapEvent> event, Ref<EntityAvatarView> view) {
    if (event->Method() != MapEvent::ActivationMethod::Tap || !event->ActivePage()->Graph()) co_return;
    const Ref<Approach> approach = FindApproachNode(*event->ActivePage()->Graph());
    if (!approach) co_return;
    co_await Frame();
    // The event may have gone during the frame before.
    if (event) co_await approach->Invoke(&event->GetObject(), view->Unit());
}

Routine<> EventInteractionAnimator::WaitForEnd(Ref<MapEvent> event) {
    while (event && event->IsActive()) co_await Frame();
}

bool EventInteractionAnimator::CanCancel(const Ref<MapEvent>& event) {
    // An event that hasn't started yet, or is over, doesn't stand in the way of a cancel.
    if (!event || !event->IsActive()) return true;
    const std::vector<Ref<Cancelable>> marks = event->FlowController()->Instance()->FindNodes<Cancelable>();
    // An event without such nodes can't be cancelled while it runs. With two of them it can be,
    // until either one is reached.
    return !marks.empty() && std::ranges::none_of(marks, [](const Ref<Cancelable>& mark) { return mark->IsReached(); });
}

void ClickEventActivator::OnStart() { Find<MapCollider>()->OnClick.Add<&ClickEventActivator::Interact>(this); }

void ClickEventActivator::Interact() { EntityAvatarManager::InteractWith(&GetObject()); }

}  // namespace Tolvar::SDK
