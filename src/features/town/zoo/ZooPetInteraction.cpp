/*
 * Connects the avatar with zoo pets. CanInteract opens the care window for a pet within reach,
 * while a change of a pet's metric makes the avatar play a script for it.
 * InteractionAnimatorCompanion builds such a script from two parts: a routine for the walk and the
 * photo, and an action that makes the pet clickable again. Init and DeInit must stay paired, as
 * they add and remove the same event handler.
 */
#include "town/zoo/ZooPetInteraction.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "core/runtime/Delay.h"
#include "entities/map/ComponentMapObject.h"
#include "town/zoo/UICustomCompanion.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

namespace {

/// Keeps `script` alive while it plays.
Routine<> PlayPetScript(Shared<InteractionAnimation> script, Ref<EntityAvatarView> view) {
    co_await script->GetAnimationRoutine(view);
}

// The parameters are taken by value because a coroutine can outlive the arguments of its caller,
// and references could dangle after the first wait.
Routine<> PhotographPet(Ref<EntityAvatarView> view, Ref<EntityZooCompanion> pet, std::string animation) {
    constexpr uint8_t HighestPriority = 255;
    // The pet stays blocked for clicks under the avatar's name until the action in Animate resets
    // it for the same avatar.
    if (pet && pet->map()) pet->map()->IsClickableSet(view->Owner(), false, HighestPriority);
    co_await view->WalkUpTo(pet);
    const Ref<UnitAppearance> appearance = view->Appearance();
    if (!animation.empty()) appearance->TriggerState(animation);
    // The trigger gets a frame to take effect before the remaining time of the current animation
    // is read.
    co_await Frame();
    co_await Seconds(appearance->CurrentAnimationTimeLeft());
    appearance->OnStop();
    appearance->TriggerState("Happy");
}

}  // namespace

void InteractionHandleZooCompanion::Describe(TypeBuilder<InteractionHandleZooCompanion>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandleZooCompanion").Base<InteractionHandle>();
}

void InteractionHandleZooCompanion::Init() {
    EntityZooCompanion::OnMetricChanged.Add<&InteractionHandleZooCompanion::OnMetricChanged>(this);
}

void InteractionHandleZooCompanion::DeInit() {
    EntityZooCompanion::OnMetricChanged.Remove<&InteractionHandleZooCompanion::OnMetricChanged>(this);
}

bool InteractionHandleZooCompanion::CanInteract(EntityZooCompanion& pet) {
    return CanReach(Ref(&pet)) && EntityWindowBase::OpenFor<UICustomCompanion>(Ref(&pet));
}

void InteractionHandleZooCompanion::OnMetricChanged(EntityZooCompanion& pet) {
    const Ref<EntityAvatarView> view = Owner->AvatarView();
    const Ref<InteractionHandle> handle = Owner->GetInteractionHandle(Ref(&pet));
    if (!view || !handle) return;
    if (const auto script = view->Interact(*handle, Ref(&pet))) Delay::Coroutine(PlayPetScript(script, view));
}

void InteractionAnimatorCompanion::Describe(TypeBuilder<InteractionAnimatorCompanion>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionAnimatorCompanion")
        .Base<InteractionAnimator>()
        .Field("Animation", &InteractionAnimatorCompanion::animation);
}

Shared<InteractionAnimation> InteractionAnimatorCompanion::Animate(InteractionHandle&, EntityZooCompanion& pet) {
    const Ref target(&pet);
    const auto before = [target, state = animation](EntityAvatarView& view) {
        return PhotographPet(&view, target, state);
    };
    const auto action = [target, avatar = Owner](bool) {
        // The pet may have gone during the walk, so it and its map object are tested before the
        // block is lifted.
        if (target && target->map()) target->map()->IsClickableReset(avatar);
    };
    return MakeShared<InteractionAnimation>(before, action);
}

}  // namespace Tolvar::SDK
