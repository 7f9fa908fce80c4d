/*
 * Shows the wear of a collectable and plays the tool animation when it is worked on.
 * EntityCollectableView switches its look to match the lives lost, each time a collect animation
 * completes. EntityCollectableAnimations answers the static OnCollectAnimation event with a
 * routine, provided it has a tool for the required item. That routine builds the tool, blocks
 * taps, waits for a custom animation or for Pulse, and then releases the block.
 */
#include "gathering/collectables/CollectableViews.h"

#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "entities/map/ComponentMapObject.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/tweeners/TweenScale.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void EntityCollectableView::Describe(TypeBuilder<EntityCollectableView>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectableView")
        .Base<Component>()
        .Field("Modes", &EntityCollectableView::modes);
}

void EntityCollectableView::Init(EntityBase& shown, const EntityData&) {
    entity = dynamic_cast<EntityCollectable*>(&shown);
    // Without modes, or when the entity isn't a collectable, the view stays as it is and never
    // subscribes.
    if (!modes || !entity) return;
    entity->OnCollecAnimationComplete.Add<&EntityCollectableView::ChangeMode>(this);
    // Called once by hand because a loaded collectable may already have lost lives, and the event
    // comes only after the next animation.
    ChangeMode();
}

void EntityCollectableView::ChangeMode() {
    // The mode is the number of lives lost, so 5 lives with 3 left select mode 2. The cap stops it
    // from growing past the number of modes.
    if (modes && entity) modes->SetMode(std::min(modes->Count(), entity->LivesMax() - entity->Lives()));
}

// EntityCollectableAnimations -----------------------------------------------------------------------------------------

void EntityCollectableAnimations::ItemAnimation::Describe(TypeBuilder<ItemAnimation>& type) {
    type.Field("Data", &ItemAnimation::Data).Field("Prefab", &ItemAnimation::Prefab);
}

void EntityCollectableAnimations::Describe(TypeBuilder<EntityCollectableAnimations>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectableAnimations")
        .Base<Component>()
        .Field("Animations", &EntityCollectableAnimations::animations)
        .Field("pulseSeconds", &EntityCollectableAnimations::pulseSeconds);
}

void EntityCollectableAnimations::OnCreate() {
    EntityCollectable::OnCollectAnimation.Add<&EntityCollectableAnimations::OnCollect>(this);
}

void EntityCollectableAnimations::OnDestroy() {
    // The event is static and outlives the component, so a handler left behind would be called on
    // a destroyed object.
    EntityCollectable::OnCollectAnimation.Remove<&EntityCollectableAnimations::OnCollect>(this);
}

EntityCollectable::CollectAnimation EntityCollectableAnimations::OnCollect(EntityCollectable& collectable) {
    const auto found = std::ranges::find_if(
        animations, [&](const ItemAnimation& each) { return each.Prefab && each.Data == collectable.ItemRequired(); });
    // An empty result tells the caller that this component has no animation for the item. If
    // several entries match, the first one wins.
    if (found == animations.end()) return {};
    // The routine starts later, so it captures its own references. The iterator found would not
    // survive a change to the list of animations.
    return {this, [this, collected = Ref(&collectable), prefab = found->Prefab] {
                return Animation(this, collected, prefab);
            }};
}

// This runs on the player, so it may outlive both the component and the collectable.
Routine<> EntityCollectableAnimations::Animation(Ref<EntityCollectableAnimations> self,
                                                 Ref<EntityCollectable> collectable, Ref<Template> prefab) {
    constexpr float TowardsCamera = 0.25f;
    // Without a camera the vector is zero, and the tool appears exactly at the collectable's
    // position.
    const Vec3 forward = GameCamera::Camera() ? GameCamera::Camera()->GetObject().ForwardAxis() : Vec3();
    const Ref<SceneObject> tool = &prefab->Build(&self->GetObject());
    tool->SetPosition(collectable->ViewObjectWorldPosition() - forward * TowardsCamera);
    tool->SetActive(true);

    const Ref<ComponentMapObjectData> map = collectable->GetData<ComponentMapObjectData>();
    // Taps are blocked under self as the key and with the highest priority, 255, so that blocks of
    // lower priority don't override it. The reset below must use the same key.
    map->IsClickableSet(self, false, UINT8_MAX);
    const Ref<EntityCollectableAnimation> custom = tool->Find<EntityCollectableAnimation>();
    const Ref<SceneObject> view = collectable->ViewGameObject();
    const RoutineRef<> playing =
        self->Start(custom ? custom->PlayAnimation(view) : Pulse(view, tool, self->pulseSeconds));
    co_await playing;
    // The collectable may have been destroyed during the wait, so the reference is checked again.
    if (map) map->IsClickableReset(self);
}

Routine<> EntityCollectableAnimations::Pulse(Ref<SceneObject> view, Ref<SceneObject> tool, float seconds) {
    constexpr size_t StageCount = 11;
    constexpr float SecondsWithoutAnimator = 5, SecondsOfShrinking = 0.4f, SecondsToRemoval = 0.45f;
    if (view) {
        // Eleven stages with each odd one at 0.95 make five dips, and since stages 0 and 10 are 1
        // the view ends at full size.
        std::vector<Vec3> stages(StageCount, Vec3{1, 1, 1});
        for (size_t i = 1; i < StageCount; i += 2) stages[i] = stages[i] * 0.95f;
        TweenScaleMulti::Begin(*view, seconds, view->LocalScale(), std::move(stages));
    }
    if (const Ref<StateAnimator> animator = tool->FindBelow<StateAnimator>()) {
        // Gives the animator of the newly activated tool one frame to enter its state before the
        // state is read.
        co_await Frame();
        const StateAnimator::StateInfo state = animator->Current();
        // Waits for the rest of the state, but no less than the pulse. A state of 2 seconds with a
        // share of 0.25 has 1.5 left, so a pulse of 1 second waits 1.5.
        co_await Seconds(std::max(seconds, state.length * (1 - state.share)));
    } else {
        co_await Seconds(SecondsWithoutAnimator);
    }
    TweenScaleMulti::Begin(*tool, SecondsOfShrinking, tool->LocalScale(), {{1, 1, 1}, {}});
    // Removal comes 0.05 seconds after the shrinking ends. Neither is awaited, so the collectable
    // becomes tappable again while the tool is still fading out.
    tool->Destroy(SecondsToRemoval);
}

}  // namespace Tolvar::SDK
