/*
 * Shows or hides an object as its map event changes pages, and works out where units stand to
 * interact with it. Init subscribes to page changes and applies the current page, and each change
 * then goes through IsVisible to the animation or straight to the object's active state. DeInit
 * undoes the subscription. The pop animation scales the object and deactivates it only after it
 * has shrunk.
 */
#include "characters/events/EventAppearance.h"

#include "engine/animation/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void EventAppearance::Describe(TypeBuilder<EventAppearance>& type) {
    type.Name("Tolvar.SDK.Events.EventAppearance")
        .Base<Component>()
        .Field("pageMask", &EventAppearance::pageMask)
        .Field("visibleWhenNoPagesActive", &EventAppearance::visibleWhenNoPagesActive)
        .Field("animation", &EventAppearance::animation)
        .Field("interactionDistance", &EventAppearance::interactionDistance)
        .Field("forwardDirection", &EventAppearance::forwardDirection)
        .Field("interactionAngle", &EventAppearance::interactionAngle);
}

void EventAppearance::Init(MapEvent& event) {
    event.OnPageChanged.Add<&EventAppearance::UpdateVisibility>(this);
    if (animation) {
        // The owner must be set before UpdateVisibility below, as the pop animation reaches its
        // object through it.
        animation->Owner = this;
        animation->Init();
    }
    UpdateVisibility(event.ActivePage());
}

void EventAppearance::DeInit(MapEvent& event) {
    if (animation) animation->DeInit();
    event.OnPageChanged.Remove<&EventAppearance::UpdateVisibility>(this);
}

void EventAppearance::OnDestroy() {
    // The owner is cleared first, and without one there is nothing to undo.
    if (const Ref<MapEvent> event = std::exchange(Owner, {})) DeInit(*event);
}

bool EventAppearance::IsVisible(const Ref<EventPage>& page) const {
    if (!CanBeHidden()) return true;
    if (!page) return visibleWhenNoPagesActive;
    const int index = Owner->IndexOf(page);
    // A mask of 5 has bits 0 and 2, so the object shows on pages 0 and 2. The default of -1 has
    // all bits set.
    return index >= 0 && HasPageBit(pageMask, index);
}

void EventAppearance::UpdateVisibility(Ref<EventPage> page) {
    if (animation) {
        animation->SetVisible(IsVisible(page));
    } else {
        GetObject().SetActive(IsVisible(page));
    }
}

Vec3 EventAppearance::ForwardDirection() const {
    constexpr float Shortest = 1e-5f;
    const Vec3 forward = GetObject().ForwardAxis(), flat{forward.x, 0, forward.z};
    // Avoids dividing by almost zero. A forward axis of (0.6, 0.8, 0) becomes (1, 0, 0).
    return flat.Length() > Shortest ? flat / flat.Length() : Vec3();
}

Vec3 EventAppearance::InteractionPoint() const { return GetObject().Position() + Offset(); }

void EventAppearancePop::SetVisible(bool isVisible) {
    SceneObject& object = Owner->GetObject();
    if (!isVisible && !object.IsActive()) return;
    // Hiding needs an active object too, so that the shrinking can be seen.
    object.SetActive(true);
    Owner->Restart(routine, Pop(&object, isVisible));
    if (!routine.IsRunning()) object.SetActive(isVisible);  // Nothing can be animated below an inactive parent.
}

Routine<> EventAppearancePop::Pop(Ref<SceneObject> object, bool isVisible) {
    constexpr float SharePerSecond = 2;
    for (float share = 0; share < 1;) {
        // The cap makes the last step land on exactly 1. Frames of 0.2 seconds give 0.4, 0.8 and
        // 1.
        share = std::min(share + SharePerSecond * static_cast<float>(Time::Delta()), 1.0f);
        const float size = isVisible ? Eased(Ease::easeOutBack, share) : Eased(Ease::easeInQuart, 1 - share);
        object->SetLocalScale({size, size, size});
        co_await Frame();
    }
    object->SetLocalScale(isVisible ? Vec3{1, 1, 1} : Vec3());
    object->SetActive(isVisible);
}

}  // namespace Tolvar::SDK
