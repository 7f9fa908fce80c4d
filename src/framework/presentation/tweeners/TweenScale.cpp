/*
 * Runs scale tweens through a list of stages and keeps the signs of the object's current scale.
 * Both kinds find or add their component on the object and share TweenScale::Begin, which sets up
 * a single run; the squash then turns that run into a loop.
 */
#include "presentation/tweeners/TweenScale.h"

#include "core/extensions/ExVectors.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

// Uses the sign bit, which survives a scale of 0.
void TweenScale::SetValue(Vec3 scale) {
    const Vec3 current = Value();
    // With a current scale of {-1, 1, 1}, a requested {0.5, 0.5, 0.5} is stored as {-0.5, 0.5,
    // 0.5}.
    ScaleTween::SetValue(
        {std::copysign(scale.x, current.x), std::copysign(scale.y, current.y), std::copysign(scale.z, current.z)});
}

void TweenScale::Begin(float seconds, Vec3 baseScale, std::vector<Vec3> stageScales) {
    // The base is often the scale of a mirrored object itself.
    for (Vec3& stage : stageScales) stage = ExVectors::Abs(stage * baseScale);
    SetStages(std::move(stageScales));
    SetDuration(seconds);
    // The component may be left over from an earlier run, so its style, easing and curve are set
    // anew.
    SetStyle(Style::Once);
    SetEase(Ease::linear);
    SetCurve({});
    Reset();
    PlayForward();
}

void TweenScaleMulti::Describe(TypeBuilder<TweenScaleMulti>& type) {
    type.Name("Tolvar.SDK.TweenScaleMulti").Base<ScaleTween>();
}

Ref<TweenScaleMulti> TweenScaleMulti::Begin(SceneObject& object, float seconds, Vec3 baseScale,
                                            std::vector<Vec3> stages) {
    // Checked first, so that an empty list neither adds a component nor disturbs a running tween.
    if (stages.empty()) return nullptr;
    auto& tween = object.FindOrAdd<TweenScaleMulti>();
    tween.TweenScale::Begin(seconds, baseScale, std::move(stages));
    return &tween;
}

void TweenScaleSquash::Describe(TypeBuilder<TweenScaleSquash>& type) {
    type.Name("Tolvar.SDK.TweenScaleSquash").Base<ScaleTween>();
}

void TweenScaleSquash::Begin(SceneObject& object, float secondsOfARound, Vec3 baseScale, std::vector<Vec3> stages) {
    if (stages.empty()) return;
    auto& tween = object.FindOrAdd<TweenScaleSquash>();
    tween.TweenScale::Begin(secondsOfARound, baseScale, std::move(stages));
    // Has to follow Begin, which sets the style to Once.
    tween.SetStyle(Style::Loop);
}

void TweenScaleSquash::Stop(SceneObject& object) {
    if (const Ref<TweenScaleSquash> tween = object.Find<TweenScaleSquash>()) tween->SetStyle(Style::Once);
}

}  // namespace Tolvar::SDK
