#pragma once

#include "characters/avatar/InteractionAnimator.h"
#include "characters/events/MapEvent.h"

namespace Tolvar::SDK {

class Approach;

/// Lets an avatar start map events. An appearance of an event stands for the event.
class EventInteractionHandle final : public InteractionHandleOf<MapEvent> {
public:
    EventInteractionHandle() { AddConverter(&AppearanceConverter); }

    bool CanInteract(MapEvent& event) override;
    void Interact(MapEvent& event) override;

private:
    static Ref<MapEvent> AppearanceConverter(const InteractionTarget& target);
};

/// Walks the avatar up to a tapped event if its graph asks for that, and keeps the avatar busy while the event runs.
class EventInteractionAnimator final : public InteractionAnimatorOf<EventInteractionHandle, MapEvent> {
public:
    /// Returns the graph's first Approach node if it allows a soft approach, otherwise null.
    static Ref<Approach> FindApproachNode(const Graph& graph);
    /// Returns the walk that comes before the event. It ends at once if there is none.
    static Routine<> GetSoftApproachRoutine(Ref<MapEvent> event, Ref<EntityAvatarView> view);

private:
    Shared<InteractionAnimation> Animate(EventInteractionHandle& handle, MapEvent& target) override;
    static Routine<> WaitForEnd(Ref<MapEvent> event);
    static bool CanCancel(const Ref<MapEvent>& event);
};

/// Asks an avatar to interact with this object when its MapCollider is tapped.
class ClickEventActivator final : public Component {
public:
    static void Describe(TypeBuilder<ClickEventActivator>& type) { type.Base<Component>(); }

    void Interact();
    void OnStart() override;
};

}  // namespace Tolvar::SDK
