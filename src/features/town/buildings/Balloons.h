#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AnimatorEventReciever;
class TentViewController;

/// Holds the `BalloonBody` on its object in place until the joint is destroyed.
class BalloonJoint final : public Component {
public:
    static void Describe(TypeBuilder<BalloonJoint>& type) { type.Base<Component>(); }
};

/// Moves a balloon. It bobs while it has a joint, and rises with the wind once it is free.
class BalloonBody final : public Component {
public:
    static void Describe(TypeBuilder<BalloonBody>& type);

    /// Pushes the balloon away from `centre`, which is first lowered by `upward`. The impulse fades from `strength` at
    /// the centre to nothing at `radius`.
    void AddExplosionImpulse(float strength, Vec3 centre, float radius, float upward);

    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 lift{0.25f, 1.6f, -0.25f};  // the acceleration of a free balloon
    float drag = 0.6f;               // the share of its speed that it loses in a second

    Vec3 velocity;
    float phase = 0;
};

/// A balloon that a `BalloonsController` blows away.
class BalloonController final : public Component {
public:
    static void Describe(TypeBuilder<BalloonController>& type);

    /// Cuts the balloon loose, pushes it away from the tent and destroys it a few seconds later.
    void PlayDestroy(const TentViewController& tent);

private:
    Ref<BalloonJoint> MainJoint;  // By default the joint on the same object.
};

/// A bunch of balloons that is blown away from a tent.
class BalloonsController final : public Component {
public:
    static void Describe(TypeBuilder<BalloonsController>& type);

    void PlayDestroy(const TentViewController& tent);

private:
    /// The form of PlayDestroy for data files, which uses the tent among the object's parents.
    void BlowAway();

    std::vector<Ref<BalloonController>> Balloons;
};

/// Lets balloons fly when an animation, such as the opening of a tent, raises an event.
class TentBalloonRelease final : public Component {
public:
    static void Describe(TypeBuilder<TentBalloonRelease>& type);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void Release(const std::string& eventName);

    std::string animationEventName = "Open";
    Ref<AnimatorEventReciever> receiver;
    std::vector<Ref<BalloonJoint>> fixtures;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
