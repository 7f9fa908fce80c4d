/*
 * Moves balloons and lets them fly away from a tent. BalloonsController detaches its balloons and
 * has each BalloonController break the joint and push the balloon's BalloonBody away from the
 * tent. TentBalloonRelease is a simpler way, started by a named animation event, that frees the
 * fixtures without a push.
 */
#include "town/buildings/Balloons.h"

#include <algorithm>
#include <cmath>

#include "engine/chance/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "entities/building/TentViewController.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "presentation/behaviours/ObjectParticle.h"

namespace Tolvar::SDK {

void BalloonBody::Describe(TypeBuilder<BalloonBody>& type) {
    type.Base<Component>().Field("lift", &BalloonBody::lift).Field("drag", &BalloonBody::drag);
}

// The phase comes from the position, so that the balloons of a bunch don't move in step.
void BalloonBody::OnStart() { phase = (GetObject().Position().x + 2 * GetObject().Position().z) * 5; }

void BalloonBody::OnUpdate() {
    constexpr float BobSpeed = 2, BobHeight = 0.04f;
    const auto seconds = static_cast<float>(Time::Delta());
    // The bob is added as the change of the sine since the last frame, not as a height, so it
    // combines with the velocity and adds no lasting drift.
    const float before = std::exchange(phase, phase + seconds * BobSpeed);
    // Lift and drag act only once the joint is gone. The power makes the drag independent of the
    // frame rate: without lift, a drag of 0.5 halves the speed in a second, however many frames
    // that takes. Drag must not exceed 1, or the base turns negative.
    if (!Find<BalloonJoint>()) velocity = (velocity + lift * seconds) * std::pow(1 - drag, seconds);
    const Vec3 bob = Up * ((std::sin(phase) - std::sin(before)) * BobHeight);
    GetObject().SetPosition(GetObject().Position() + velocity * seconds + bob);
}

void BalloonBody::AddExplosionImpulse(float strength, Vec3 centre, float radius, float upward) {
    const Vec3 position = GetObject().Position();
    // The push fades evenly with distance: 3 units away with a radius of 12, the share is 0.75,
    // and from the radius on it is 0. A radius of zero or less gives the full strength everywhere.
    const float share = radius > 0 ? std::max(0.0f, 1 - Distance(position, centre) / radius) : 1;
    velocity = velocity + (position - centre + Up * upward).Normalized() * (strength * share);
}

void BalloonController::Describe(TypeBuilder<BalloonController>& type) {
    type.Base<Component>().Field("MainJoint", &BalloonController::MainJoint);
}

void BalloonController::PlayDestroy(const TentViewController& tent) {
    if (const Ref<BalloonJoint> joint = MainJoint ? MainJoint : Find<BalloonJoint>()) joint->Destroy();
    GetObject().Add<ObjectParticle>().Life = Random::Shared().Between(3.5f, 6);
    GetObject().FindOrAdd<BalloonBody>().AddExplosionImpulse(1, tent.GetObject().Position(), 3 * tent.Size().Length(),
                                                             2);
}

void BalloonsController::Describe(TypeBuilder<BalloonsController>& type) {
    type.Base<Component>()
        .Field("Balloons", &BalloonsController::Balloons)
        .Operation("PlayDestroy", &BalloonsController::BlowAway);
}

void BalloonsController::BlowAway() {
    // The operation has no argument, so the tent is looked up from this object. Without one,
    // nothing happens.
    if (const Ref<TentViewController> tent = GetObject().FindAbove<TentViewController>()) PlayDestroy(*tent);
}

void BalloonsController::PlayDestroy(const TentViewController& tent) {
    // The list is emptied first, so a second call finds no balloon to release again.
    for (const Ref<BalloonController>& balloon : std::exchange(Balloons, {})) {
        if (!balloon) continue;
        balloon->GetObject().SetParent(nullptr);
        balloon->PlayDestroy(tent);
    }
    GetObject().Add<ObjectParticle>().Life = 3;
}

void TentBalloonRelease::Describe(TypeBuilder<TentBalloonRelease>& type) {
    type.Base<Component>()
        .Field("animationEventName", &TentBalloonRelease::animationEventName)
        .Field("receiver", &TentBalloonRelease::receiver)
        .Field("fixtures", &TentBalloonRelease::fixtures);
}

void TentBalloonRelease::OnEnable() {
    if (receiver) subscriptions.Add<&TentBalloonRelease::Release>(receiver->onEvent, this);
}

void TentBalloonRelease::Release(const std::string& eventName) {
    constexpr double FlightSeconds = 15;
    if (eventName != animationEventName) return;
    for (const Ref<BalloonJoint>& fixture : fixtures) {
        if (!fixture) continue;
        fixture->GetObject().SetParent(nullptr);
        // The object's removal is put off for the length of the flight, while the joint is
        // destroyed without a delay.
        fixture->GetObject().Destroy(FlightSeconds);
        fixture->Destroy();
    }
}

}  // namespace Tolvar::SDK
