/*
 * Plays the meeting of the avatar with a wild animal. When the entity creates its scene object, it
 * finds or adds an EntityCollectableAnimalView there and keeps it. The interaction animator hands
 * that view to TakePhoto, which drives the avatar through its appearance and the animal through
 * the bools and triggers of its state machine. The view, its animator and its appearance may each
 * be missing, in which case the steps that need them are skipped.
 */
#include "exploring/finds/EntityCollectableAnimal.h"

#include "characters/avatar/EntityAvatarView.h"
#include "engine/animation/StateAnimator.h"
#include "engine/types/TypeBuilder.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

namespace {

// The parameters are taken by value because the coroutine runs on after its caller has returned,
// when references could dangle.
Routine<> TakePhoto(Ref<EntityAvatarView> view, Ref<EntityCollectableAnimalView> animal, std::string state) {
    constexpr float EatingSeconds = 3;
    // Kept in a local, so that the steps after the wait can test the animator without going
    // through the view, which may be gone by then.
    const Ref<StateAnimator> animator = animal ? animal->Animator : nullptr;
    if (animal && animal->Appearance) animal->Appearance->TurnToward(view->GetObject().Position());
    if (!state.empty()) view->Appearance()->TriggerState(state);
    if (animator) {
        animator->SetBool("IsHungry", false);
        animator->Play("Feed");
        animator->SetBool("Feed", true);
    }
    // The wait doesn't depend on the animal: without an animator the avatar still spends the three
    // seconds and ends with "Happy".
    co_await Seconds(EatingSeconds);

    view->Appearance()->OnStop();
    view->Appearance()->TriggerState("Happy");
    if (!animator) co_return;
    animator->SetBool("IsReady", true);
    animator->SetTrigger("Collect");
    // Tested again, since the view may have disappeared during the wait.
    if (!animal || !animal->Appearance) co_return;
    const RoutineRef<> playing = animal->Appearance->WaitForAnim();
    co_await playing;
}

}  // namespace

void EntityCollectableAnimalView::Describe(TypeBuilder<EntityCollectableAnimalView>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectableAnimalView")
        .Base<Component>()
        .Field("Animator", &EntityCollectableAnimalView::Animator)
        .Field("Appearance", &EntityCollectableAnimalView::Appearance)
        .Operation("OnCollected", &EntityCollectableAnimalView::OnCollected);
}

void EntityCollectableAnimalView::Init(EntityBase& entity, const EntityData&) {
    // For an entity that isn't an EntityCollectable, the animator is left as it is.
    if (!Animator || dynamic_cast<EntityCollectable*>(&entity) == nullptr) return;
    Animator->SetBool("IsHungry", false);
    Animator->SetBool("IsReady", false);
    Animator->SetBool("Feed", true);
    Animator->SetTrigger("Idle");
}

void EntityCollectableAnimalView::OnCollected() {
    if (Animator) Animator->SetTrigger("Collect");
}

void EntityCollectableAnimal::Describe(TypeBuilder<EntityCollectableAnimal>& type) {
    type.Name("Tolvar.SDK.Entities.EntityCollectableAnimal").Base<EntityGarbage>();
}

Ref<SceneObject> EntityCollectableAnimal::ViewObjectInstantiate(const SDK::EntityData& shown) {
    const Ref<SceneObject> object = EntityGarbage::ViewObjectInstantiate(shown);
    // A view already on the object is used with its own settings. Otherwise one is added below and
    // filled from the children, where either search may find nothing. If no object was created,
    // the reference becomes null and no old view is kept.
    animalView = object ? object->Find<EntityCollectableAnimalView>() : nullptr;
    if (object && !animalView) {
        animalView = &object->Add<EntityCollectableAnimalView>();
        animalView->Animator = object->FindBelow<StateAnimator>(Search::All);
        animalView->Appearance = object->FindBelow<UnitAppearance>(Search::All);
    }
    return object;
}

void InteractionAnimatorAnimal::Describe(TypeBuilder<InteractionAnimatorAnimal>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionAnimatorAnimal")
        .Base<InteractionAnimator>()
        .Field("Animation", &InteractionAnimatorAnimal::animation);
}

Shared<InteractionAnimation> InteractionAnimatorAnimal::Animate(InteractionHandle& handle,
                                                                EntityCollectableAnimal& target) {
    // View and state are copied when the script is made, so the routine doesn't need this animator
    // or the target to get at them.
    return MakeEntityScript(handle, target, [animal = target.AnimalView(), state = animation](EntityAvatarView& view) {
        return TakePhoto(&view, animal, state);
    });
}

}  // namespace Tolvar::SDK
