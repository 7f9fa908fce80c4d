/*
 * Animates presents in two independent ways. EntityPresentAnimatorView follows a chain of events,
 * from the start of an avatar's interaction with its entity to the stop of that avatar's unit, and
 * then plays a clip. Present moves a box and its lid by code: SetIdle restores the pose stored in
 * OnCreate, and both the jumping and the opening start from it.
 */
#include "exploring/finds/PresentViews.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/chance/Random.h"
#include "engine/types/TypeBuilder.h"
#include "gathering/collectables/EntityCollectable.h"
#include "presentation/behaviours/ObjectParticle.h"
#include "presentation/tweeners/TweenScale.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

// EntityPresentAnimatorView -------------------------------------------------------------------------------------------

void EntityPresentAnimatorView::Describe(TypeBuilder<EntityPresentAnimatorView>& type) {
    type.Base<Component>()
        .Field("skeletonAnimation", &EntityPresentAnimatorView::skeletonAnimation)
        .Field("openAnimation", &EntityPresentAnimatorView::openAnimation);
}

void EntityPresentAnimatorView::Init(EntityBase& entity, const EntityData&) {
    entityCollectable = dynamic_cast<EntityCollectable*>(&entity);
    // The removal keeps a repeated Init from subscribing twice. An entity that isn't collectable
    // leaves the view without a subscription.
    EntityAvatar::OnInteractionBegin.Remove<&EntityPresentAnimatorView::OnInteractionBegin>(this);
    if (entityCollectable) EntityAvatar::OnInteractionBegin.Add<&EntityPresentAnimatorView::OnInteractionBegin>(this);
}

void EntityPresentAnimatorView::OnInteractionBegin(InteractionHandle& handle, const InteractionTarget& target) {
    if (target != entityCollectable || !handle.Owner || !handle.Owner->AvatarView()) return;
    // A new interaction replaces the stop that was awaited before, so one arrival can't play the
    // clip twice.
    arrival.Clear();
    arrival.Add<&EntityPresentAnimatorView::OnUnitStop>(handle.Owner->AvatarView()->Unit()->OnStop, this);
}

void EntityPresentAnimatorView::OnUnitStop() {
    // One stop is enough; later stops of the same unit must not replay the clip.
    arrival.Clear();
    if (skeletonAnimation && !openAnimation.empty()) skeletonAnimation->Play(openAnimation, {.loops = false});
}

// Present -------------------------------------------------------------------------------------------------------------

void Present::Describe(TypeBuilder<Present>& type) {
    type.Base<AnimJumping>()
        .Field("Top", &Present::top)
        .Operation("SetIdle", &Present::SetIdle)
        .Operation("SetJumping", &Present::SetJumping)
        .Operation("OpenUp", &Present::OpenUp);
}

void Present::OnCreate() {
    AnimJumping::OnCreate();
    // SetIdle writes these values back, so they have to be read before it first runs.
    bottomStartPosition = Target().LocalPosition();
    if (!top) return;
    topStartPosition = top->LocalPosition();
    topStartScale = top->LocalScale();
}

void Present::OnEnable() {
    // SetIdle stops all routines, so it has to come before the jumps are started.
    SetIdle();
    AnimJumping::OnEnable();
    StartLidJumping();
}

void Present::SetIdle() {
    StopAll();
    Target().SetLocalPosition(bottomStartPosition);
    Target().SetLocalScale(baseScale);
    if (!top) return;
    top->SetLocalPosition(topStartPosition);
    top->SetLocalScale(topStartScale);
    top->SetActive(true);
}

void Present::SetJumping() {
    SetIdle();
    if (!GetObject().IsActiveInScene()) return;
    StartJumping();
    StartLidJumping();
}

void Present::StartLidJumping() {
    constexpr float ShareOfJump = 0.3f;
    if (top) Start(JumpAnimation(top, Up * (jumpHeight * ShareOfJump), true, topStartScale));
}

void Present::OpenUp() {
    SetIdle();
    if (GetObject().IsActiveInScene()) Start(Open());
}

// The lid leaves at 0.4 seconds, together with the stretch, and the object is deactivated at 2.4,
// since the stretch isn't waited for separately.
Routine<> Present::Open() {
    constexpr float SquashSeconds = 0.4f, StretchSeconds = 0.1f, OpenSeconds = 2;
    TweenScaleMulti::Begin(Target(), SquashSeconds, baseScale, {{1, 1, 1}, {1.1f, 0.75f, 1.1f}});
    co_await Seconds(SquashSeconds);
    TweenScaleMulti::Begin(Target(), StretchSeconds, baseScale, {{1.1f, 0.85f, 1.1f}, {0.95f, 1.1f, 0.95f}, {1, 1, 1}});
    if (top) ThrowLid();
    co_await Seconds(OpenSeconds);
    GetObject().SetActive(false);
}

void Present::ThrowLid() {
    SceneObject& lid = top->Copy(top->Parent());
    // Without a parent, the flying copy isn't deactivated along with the box at the end of Open.
    lid.SetParent(nullptr);
    Random& random = Random::Shared();
    ObjectParticle& flight = lid.Add<ObjectParticle>();
    flight.UseBounce = true;
    flight.Life = random.Between(1.3f, 2.0f);
    flight.AngleSpeed = {0, 0, random.Between(-270.0f, 270.0f)};
    flight.Speed = {random.Between(-2.0f, 2.0f), 6, random.Between(-2.0f, 2.0f)};
    flight.Gravity = {0, -9.81f, 0};
    lid.SetActive(true);
    // The real lid is only hidden, so that SetIdle can bring it back.
    top->SetActive(false);
}

}  // namespace Tolvar::SDK
