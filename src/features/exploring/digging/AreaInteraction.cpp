/*
 * Lets an avatar open an area by walking up to it and working there first. The handle decides
 * whether the area can be bought and at what price. The animator pairs a routine, which does the
 * walk and the work, with an action that calls the handle's Interact unless the interaction was
 * cancelled. The two share `progress`: the routine creates it on arrival and the action removes
 * it, cancelled or not.
 */
#include "exploring/digging/AreaInteraction.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "core/runtime/Messages.h"
#include "engine/input/PressGuard.h"
#include "engine/text/Utf8.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "units/appearance/UnitAppearance.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void InteractionHandleArea::Describe(TypeBuilder<InteractionHandleArea>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandleArea").Base<InteractionHandle>();
}

// Refusing has side effects when there is a reason: a toast appears and the current taps end. An
// area without a reason can still be refused, silently, if it isn't enabled for opening.
bool InteractionHandleArea::CanInteract(Area& area) {
    const std::optional<std::string> reason = AreaManager::Controller()->GetAreaUnlockable(area);
    if (reason) {
        Messages::Show(*reason, 1);
        // The view moves to what is in the way, and the second press of a double click must not use that.
        PressGuard::EndTaps();
    }
    return !reason && area.EnabledForOpen();
}

InteractionPayment InteractionHandleArea::GetPaymentData(Area& area) {
    return {.price = area.Price(), .paymentObject = &area.GetObject(), .statTag = Area::paymentTag};
}

void InteractionAnimatorArea::Describe(TypeBuilder<InteractionAnimatorArea>& type) {
    type.Base<InteractionAnimator>()
        .Field("MinDuration", &InteractionAnimatorArea::minDuration)
        .Field("AnimationName", &InteractionAnimatorArea::animationName)
        .Field("CleanAnimation", &InteractionAnimatorArea::cleanAnimation);
}

Shared<InteractionAnimation> InteractionAnimatorArea::Animate(InteractionHandleArea& handle, Area& target) {
    const Ref<Area> area = &target;
    const auto action = [self = Ref(this), area, used = Ref(&handle), avatar = Owner](bool isCancelled) {
        // The exchange empties `progress` before the copy is destroyed, so a second run finds null
        // and does nothing. It is also null if the walk was cancelled before arrival.
        if (self && self->progress) std::exchange(self->progress, nullptr)->DestroyAnimated();
        if (isCancelled) {
            avatar->Stop();
        } else if (area) {
            used->Interact(*area);
        }
    };
    return MakeShared<InteractionAnimation>([this, area](EntityAvatarView& view) { return Work(&view, area); }, action);
}

// The view owns both this animator and the routine.
Routine<> InteractionAnimatorArea::Work(Ref<EntityAvatarView> view, Ref<Area> area) {
    AreaManager::ShowHighlight(nullptr);
    if (GameCamera::Instance()) GameCamera::Instance()->Show(area->GetObject());
    co_await view->WalkUpTo(area);
    // The walk takes time, and the area may have gone meanwhile.
    if (!area) co_return;

    progress = ZoneProgressAnimation::Instantiate(cleanAnimation, *area);
    // A name made only of spaces counts as blank too. The routine then ends after `minDuration`;
    // otherwise it goes on to wait for the animation, so `minDuration` is a lower limit.
    const bool isAnimated = !Utf8::Trim(animationName).empty();
    if (isAnimated) view->Appearance()->TriggerState(animationName);
    co_await Seconds(minDuration);
    if (!isAnimated) co_return;
    const RoutineRef<> playing = view->Appearance()->WaitForAnim();
    co_await playing;
    view->Appearance()->OnStop();
}

}  // namespace Tolvar::SDK
