/*
 * Offers a collect animation for a single collectable. Init subscribes the view to an event shared
 * by the collectables, and the view answers it only for its own entity, with a routine that plays
 * a state and waits until its end. An empty `animationName` means that there is nothing to offer.
 */
#include "exploring/finds/EntityCollectableAnimatorView.h"

#include "engine/animation/StateAnimator.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

namespace {

Routine<> PlayStateToEnd(Ref<StateAnimator> animator, std::string state) {
    if (animator) animator->Play(state);
    // Gives Play a frame to take effect before the current state is read.
    co_await Frame();
    // Waits for the rest of the state only: at a share of 0.1 and a length of 2 seconds, that is
    // 1.8 seconds.
    if (animator) co_await Seconds((1 - animator->Current().share) * animator->Current().length);
}

}  // namespace

void EntityCollectableAnimatorView::Describe(TypeBuilder<EntityCollectableAnimatorView>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectableAnimatorView")
        .Base<Component>()
        .Field("animationName", &EntityCollectableAnimatorView::animationName)
        .Field("anim", &EntityCollectableAnimatorView::anim);
}

void EntityCollectableAnimatorView::OnCreate() {
    // Clearing the name here turns a missing animator or state into "no animation", so the later
    // code needs just one test.
    if (!anim || !anim->HasState(animationName, 0)) animationName.clear();
}

void EntityCollectableAnimatorView::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityCollectable*>(&entity);
    // Init may run again with another entity. Removing first avoids a double subscription, and
    // leaves none if the new entity isn't a collectable.
    EntityCollectable::OnCollectAnimation.Remove<&EntityCollectableAnimatorView::OnCollectAnimation>(this);
    if (owner) EntityCollectable::OnCollectAnimation.Add<&EntityCollectableAnimatorView::OnCollectAnimation>(this);
}

EntityCollectable::CollectAnimation EntityCollectableAnimatorView::OnCollectAnimation(EntityCollectable& collectable) {
    if (owner != &collectable || animationName.empty()) return {};
    return {this, [this] { return GetAnimation(); }};
}

Routine<> EntityCollectableAnimatorView::GetAnimation() const { return PlayStateToEnd(anim, animationName); }

}  // namespace Tolvar::SDK
