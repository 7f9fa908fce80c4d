#pragma once

#include "core/Core.h"
#include "engine/animation/Tweens.h"

namespace Tolvar::SDK {

/// Tweens its object's scale through several stages of equal duration, preserving mirroring.
class TweenScale : public ScaleTween {
public:
    void SetValue(Vec3 scale) override;

protected:
    /// Plays once and applies the first stage immediately. Each stage is multiplied by `baseScale`.
    void Begin(float seconds, Vec3 baseScale, std::vector<Vec3> stageScales);
    void Show(float share) override { ScaleTween::Show(Clamp01(share)); }
};

/// Plays the stages once, for objects that appear, hop or vanish.
class TweenScaleMulti final : public TweenScale {
public:
    static void Describe(TypeBuilder<TweenScaleMulti>& type);

    /// Starts the tween on `object`, replacing a running one. Returns none if there are no stages.
    static Ref<TweenScaleMulti> Begin(SceneObject& object, float seconds, Vec3 baseScale, std::vector<Vec3> stages);
};

/// Loops through the stages, for a breathing effect.
class TweenScaleSquash final : public TweenScale {
public:
    static void Describe(TypeBuilder<TweenScaleSquash>& type);

    static void Begin(SceneObject& object, float secondsOfARound, Vec3 baseScale, std::vector<Vec3> stages);
    /// Stops at the end of the current cycle.
    static void Stop(SceneObject& object);
};

}  // namespace Tolvar::SDK
