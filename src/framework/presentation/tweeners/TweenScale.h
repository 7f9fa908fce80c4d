#pragma once

#include "core/Core.h"
#include "engine/animation/Tweens.h"

namespace Tolvar::SDK {

/// Leads the scale of its object through several stages, each way between two taking the same time. What is mirrored
/// stays so.
class TweenScale : public ScaleTween {
public:
    void SetValue(Vec3 scale) override;

protected:
    /// Once from the first stage on, which shows at once. A stage is the base scale times the one given.
    void Begin(float seconds, Vec3 baseScale, std::vector<Vec3> stageScales);
    void Show(float share) override { ScaleTween::Show(Clamp01(share)); }
};

/// Goes through them once: how things appear, hop and vanish.
class TweenScaleMulti final : public TweenScale {
public:
    static void Describe(TypeBuilder<TweenScaleMulti>& type);

    /// In place of the one that runs on this object. None without stages.
    static Ref<TweenScaleMulti> Begin(SceneObject& object, float seconds, Vec3 baseScale, std::vector<Vec3> stages);
};

/// Goes through them again and again: how things breathe.
class TweenScaleSquash final : public TweenScale {
public:
    static void Describe(TypeBuilder<TweenScaleSquash>& type);

    static void Begin(SceneObject& object, float secondsOfARound, Vec3 baseScale, std::vector<Vec3> stages);
    /// At the end of this round.
    static void Stop(SceneObject& object);
};

}  // namespace Tolvar::SDK
