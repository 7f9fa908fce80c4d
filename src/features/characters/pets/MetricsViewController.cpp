/*
 * Keeps a pet's decorations and animation in step with its needs, and turns finger contact with a
 * touch zone into a swipe. A swipe makes a round trip: Swipe() calls the state's MakeSwipe, and
 * the change comes back through OnStateChanged to OnMetricStateChanged, which picks the animation.
 * Decorations store no need data; SwitchVisibleItems works out their look from IsActive() and the
 * state's item counters.
 */
#include "characters/pets/MetricsViewController.h"

#include <algorithm>

#include "core/runtime/Effects.h"
#include "engine/drawing/Sprite.h"
#include "engine/physics/Shape.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

void MetricsViewController::MetricsAnimation::Describe(TypeBuilder<MetricsAnimation>& type) {
    type.Field("name", &MetricsAnimation::name).Field("animation", &MetricsAnimation::animation);
}

void MetricsViewController::SwipeTarget::Describe(TypeBuilder<SwipeTarget>& type) {
    type.Field("collider", &SwipeTarget::collider);
}

void MetricsViewController::VisibleItem::Describe(TypeBuilder<VisibleItem>& type) {
    type.Field("item", &VisibleItem::item)
        .Field("activeObjects", &VisibleItem::activeObjects)
        .Field("inactiveObjects", &VisibleItem::inactiveObjects)
        .Field("usePuff", &VisibleItem::usePuff)
        .Field("puffNameEnabled", &VisibleItem::puffNameEnabled)
        .Field("puffNameDisabled", &VisibleItem::puffNameDisabled);
}

// Visibility is set on every call, but a puff needs a change of `isActive`. That flag starts as
// false, so a first call with true puffs and a first call with false only sets the objects.
void MetricsViewController::VisibleItem::SetActive(bool isFull) {
    const bool puffs = std::exchange(isActive, isFull) != isFull && usePuff;
    const auto apply = [puffs](const std::vector<Ref<SceneObject>>& objects, bool isShown, const std::string& effect) {
        for (const Ref<SceneObject>& object : objects) {
            object->SetActive(isShown);
            if (puffs && !effect.empty()) Effects::Play(object->Position(), effect);
        }
    };
    apply(activeObjects, isFull, puffNameEnabled);
    apply(inactiveObjects, !isFull, puffNameDisabled);
}

void MetricsViewController::Describe(TypeBuilder<MetricsViewController>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.MetricsViewController")
        .Base<CompanionViewController<MetricsState>>()
        .Field("animations", &MetricsViewController::animations)
        .Field("visibleItems", &MetricsViewController::visibleItems)
        .Field("targets", &MetricsViewController::targets)
        .Field("caressIcon", &MetricsViewController::caressIcon)
        .Field("townUnit", &MetricsViewController::townUnit);
}

void MetricsViewController::Init(EntityBase& entity, const EntityData& data) {
    CompanionViewController::Init(entity, data);
    // With the controller inactive, this makes the decorations look full without reading the
    // counters.
    if (!IsActive() && State() && owner->IsRepaired()) SwitchVisibleItems();
}

void MetricsViewController::Activate() {
    CompanionViewController::Activate();
    ListenToState(MetricsState::OnStateChanged, [this](const MetricSettings& need) { OnMetricStateChanged(need); });
    // The needs may have changed before this controller began to listen, so the handler runs once
    // for each of them.
    for (const Shared<MetricSettings>& need : State()->Metrics()) OnMetricStateChanged(*need);
    if (caressIcon) InitBubble("care", BubbleType::Drop, caressIcon);
}

// Filling the last need ends the state before that change is reported, so the decorations are updated here.
void MetricsViewController::Deactivate() {
    CompanionViewController::Deactivate();
    if (owner && owner->ViewGameObject() == &GetObject() && GetObject().IsActiveInScene()) SwitchVisibleItems();
}

void MetricsViewController::SwitchVisibleItems() {
    for (VisibleItem& decoration : visibleItems) {
        // The order of the tests matters: the state is read only while the controller is active. A
        // decoration without an item then looks empty.
        decoration.SetActive(!IsActive() || (decoration.item && State()->ItemPresent(decoration.item->ID())));
    }
}

void MetricsViewController::OnMetricStateChanged(const MetricSettings& need) {
    // Swipes don't touch the item counters, so the decorations can't change with a swipe need.
    if (!need.IsSwipeType()) SwitchVisibleItems();
    const auto found = std::ranges::find(animations, need.Kind(), &MetricsAnimation::name);
    if (found == animations.end()) return;
    MoveStop();
    PlayAnimation(found->animation);
}

void MetricsViewController::Swipe(const Ref<SceneObject>& touched) {
    for (SwipeTarget& target : targets) {
        if (!target.collider || touched != &target.collider->GetObject()) {
            // Leaving a zone arms it again. Ten frames on one zone make one swipe; zone, null,
            // zone makes two.
            target.Leave();
        } else if (target.TrySwipe() && IsActive()) {
            // TrySwipe runs before IsActive() is tested, so a zone entered while inactive stays
            // used up until the finger leaves it.
            State()->MakeSwipe();
        }
    }
}

void MetricsViewController::MoveStop() const {
    if (townUnit && townUnit->IsMoving()) townUnit->Stop();
}

}  // namespace Tolvar::SDK
