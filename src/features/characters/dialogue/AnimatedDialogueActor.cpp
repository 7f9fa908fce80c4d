/*
 * Places a dialogue portrait on its rectangle and passes expressions and visibility to its
 * animator. SetPosition either applies a placement at once or starts Play, which feeds
 * intermediate placements to ApplyPosition until the transition ends. The fields for the
 * transition, its routine and its skip subscription belong together, and StopAnimation resets all
 * three before another move, at the end and on disabling.
 */
#include "characters/dialogue/AnimatedDialogueActor.h"

#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void AnimatedDialogueActor::Describe(TypeBuilder<AnimatedDialogueActor>& type) {
    type.Base<Component>()
        .Companion<Rect>()
        .Field("mainSprite", &AnimatedDialogueActor::mainSprite)
        .Field("_animator", &AnimatedDialogueActor::animator)
        .Field("_animations", &AnimatedDialogueActor::expressions)
        .Field("_dialogueColor", &AnimatedDialogueActor::dialogueColor);
}

Ref<StateAnimator> AnimatedDialogueActor::Animator() {
    if (!animator) animator = GetObject().FindBelow<StateAnimator>(Search::All);
    return animator;
}

void AnimatedDialogueActor::SetExpression(std::string_view expression) {
    if (Animator()) animator->Play(expression);
}

void AnimatedDialogueActor::SetVisible(bool visible) {
    // The flag is stored even without an animator, and OnEnable sends it again.
    isVisible = visible;
    if (Animator()) animator->SetBool("IsVisible", visible);
}

Shared<IDialogueActorPosition> AnimatedDialogueActor::Position() const {
    if (position) return position;
    const Rect& rect = *Find<Rect>();
    const Vec3 scale = GetObject().LocalScale();
    return MakeShared<ActorPosition>(
        ActorPlacement{rect.LowerAnchor(), rect.AnchoredPosition(), {scale.x, scale.y}, rect.Pivot()});
}

void AnimatedDialogueActor::SetPosition(const Shared<IDialogueActorPosition>& newPosition) {
    const Shared transition(dynamic_cast<IAnimatedDialogueActorPosition*>(newPosition.Get()));
    // Setting the same animated position again does not restart a running transition.
    if (transition && newPosition == position) {
        ApplyPosition(position->Values());
        if (!animation) transition->OnComplete.Raise();  // The actor is already there.
        return;
    }

    StopAnimation();
    // This must be read before `position` is replaced, or the move would start at its own target.
    const ActorPlacement start = Position()->Values();
    position = newPosition;
    if (!transition) {
        if (position) ApplyPosition(position->Values());
    } else if (!IsActiveAndEnabled()) {
        ApplyPosition(transition->Values());
    } else {
        animation = transition;
        skipping.Add(transition->OnSkip, this, [this](const ActorPlacement& end) {
            StopAnimation();
            ApplyPosition(end);
        });
        const RoutineRef<> started = Start(Play(transition, start));
        // The routine may finish inside Start. StopAnimation has then cleared `animation`, and
        // this result must not be stored over a newer one.
        if (animation == transition) animationRoutine = started;
    }
}

Routine<> AnimatedDialogueActor::Play(Shared<IAnimatedDialogueActorPosition> transition, ActorPlacement start) {
    co_await transition->GetAnimation(start, Bind<&AnimatedDialogueActor::ApplyPosition>(this));
    if (animation == transition) StopAnimation();  // Otherwise a listener of its end has started the next one.
}

void AnimatedDialogueActor::ApplyPosition(const ActorPlacement& values) {
    Rect& rect = *Find<Rect>();
    rect.SetPivot(values.Pivot);
    // One point goes to both anchors, as Position reads back only the lower one.
    rect.SetAnchors(values.Anchor, values.Anchor);
    rect.SetAnchoredPosition(values.Offset);
    GetObject().SetLocalScale({values.Scale.x, values.Scale.y, 1});
}

void AnimatedDialogueActor::SkipAnimation() {
    // The extra reference keeps the transition alive while the OnSkip handler clears the field.
    if (animation && animation->CanSkip) Shared(animation)->Skip();
}

void AnimatedDialogueActor::StopAnimation() {
    animationRoutine.Stop();
    skipping.Clear();
    animation = nullptr;
}

}  // namespace Tolvar::SDK
