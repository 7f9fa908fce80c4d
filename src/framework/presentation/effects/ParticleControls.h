#pragma once

#include "core/Core.h"
#include "engine/canvas/Rect.h"
#include "engine/particles/Particles.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/DesignerEvent.h"

namespace Tolvar::SDK {

/// Offers a particle system's controls as operations, for animation events and buttons.
class ParticleAnimator final : public Component {
public:
    static void Describe(TypeBuilder<ParticleAnimator>& type);

    void ParticlesPlay() { Target->Play(); }
    void ParticlesStop() { Target->Stop(); }
    void ParticlesSetSpeed(float speed) { Target->SetSpeed(speed); }
    /// Changes the speed evenly over `easingDuration` seconds, replacing a change that is under way.
    void ParticlesSetSpeedSmooth(float speed) { Restart(easing, EaseSpeed(speed)); }

private:
    Routine<> EaseSpeed(float speed);

    Ref<Particles> Target;
    float easingDuration = 0.5f;
    RoutineRef<> easing;
};

/// Fits a particle system's emitter, and optionally its rate, to the size of a rectangle.
class ParticlesUIScaler final : public Component {
public:
    static void Describe(TypeBuilder<ParticlesUIScaler>& type);

    /// Makes the rectangle's present size the one at which the system is as authored.
    void CopySize() { referenceSize = WorldSize(); }

    void OnCreate() override;

private:
    Vec2 WorldSize() const;
    void Fit();

    Ref<Rect> ownerRectangle;
    Ref<Particles> system;
    Vec2 referenceSize{1, 1};
    bool scaleShape = true, scaleEmission = false;

    Vec3 initialSystemScale;
    float initialSystemEmission = 0;
};

/// Raises a designer event when the particle system on its object has ended.
class ParticleSystemCallbackListener final : public Component {
public:
    static void Describe(TypeBuilder<ParticleSystemCallbackListener>& type);

    DesignerEvent OnStop;

    void OnCreate() override;
};

}  // namespace Tolvar::SDK
