/*
 * Lets scene objects drive particle systems and react to them. The animator changes playback on
 * request, the scaler multiplies the authored emitter size and rate by the ratio of the
 * rectangle's size to a reference, and the listener passes on the end of a system. The scaler must
 * read the authored values once, before its first Fit overwrites them.
 */
#include "presentation/effects/ParticleControls.h"

#include "engine/time/Time.h"

namespace Tolvar::SDK {

void ParticleAnimator::Describe(TypeBuilder<ParticleAnimator>& type) {
    type.Base<Component>()
        .Field("Target", &ParticleAnimator::Target)
        .Field("easingDuration", &ParticleAnimator::easingDuration)
        .Operation("ParticlesPlay", &ParticleAnimator::ParticlesPlay)
        .Operation("ParticlesStop", &ParticleAnimator::ParticlesStop)
        .Operation("ParticlesSetSpeed", &ParticleAnimator::ParticlesSetSpeed)
        .Operation("ParticlesSetSpeedSmooth", &ParticleAnimator::ParticlesSetSpeedSmooth);
}

Routine<> ParticleAnimator::EaseSpeed(float speed) {
    // Starting from the present speed lets a restarted change go on without a jump.
    const float first = Target->Speed();
    for (float progress = 0; progress < 1;) {
        // With a duration of 0.5 and frames of 0.125 seconds, progress grows by 0.25 and the
        // target is reached in the fourth step. A duration of 0 reaches it in the first.
        progress += easingDuration > 0 ? static_cast<float>(Time::Delta()) / easingDuration : 1;
        Target->SetSpeed(Lerp(first, speed, Clamp01(progress)));
        co_await Frame();
    }
}

void ParticlesUIScaler::Describe(TypeBuilder<ParticlesUIScaler>& type) {
    type.Base<Component>()
        .Field("ownerRectangle", &ParticlesUIScaler::ownerRectangle)
        .Field("system", &ParticlesUIScaler::system)
        .Field("referenceSize", &ParticlesUIScaler::referenceSize)
        .Field("scaleShape", &ParticlesUIScaler::scaleShape)
        .Field("scaleEmission", &ParticlesUIScaler::scaleEmission)
        .Operation("CopySize", &ParticlesUIScaler::CopySize);
}

void ParticlesUIScaler::OnCreate() {
    if (!ownerRectangle || !system) return;
    initialSystemScale = system->EmitterSize();
    initialSystemEmission = system->Rate();
    ownerRectangle->OnResized.Add<&ParticlesUIScaler::Fit>(this);
    Fit();
}

Vec2 ParticlesUIScaler::WorldSize() const {
    // Without a rectangle the reference itself is the size, which gives ratios of 1.
    if (!ownerRectangle) return referenceSize;
    const Vec2 size = ownerRectangle->Size();
    const Vec3 inWorld = ownerRectangle->GetObject().ToWorld().Direction({size.x, size.y, 0});
    return {inWorld.x, inWorld.y};
}

void ParticlesUIScaler::Fit() {
    if (!system) return;
    const Vec2 size = WorldSize();
    // A reference of 100 by 50 and a size of 200 by 50 give 2 across and 1 up: the emitter doubles
    // in width, and the rate follows the larger ratio. A zero reference leaves its axis unscaled.
    const float across = referenceSize.x != 0 ? size.x / referenceSize.x : 1;
    const float up = referenceSize.y != 0 ? size.y / referenceSize.y : 1;
    // The factors apply to the stored values, not the current ones, so repeated resizing doesn't
    // add up.
    if (scaleShape) system->SetEmitterSize(initialSystemScale * Vec3{across, up, 1});
    if (scaleEmission) system->SetRate(initialSystemEmission * std::max(across, up));
}

void ParticleSystemCallbackListener::Describe(TypeBuilder<ParticleSystemCallbackListener>& type) {
    type.Base<Component>().Field("OnStop", &ParticleSystemCallbackListener::OnStop);
}

void ParticleSystemCallbackListener::OnCreate() {
    // Without a particle system on this object, nothing is subscribed.
    if (const Ref<Particles> system = Find<Particles>()) system->OnEnded.Add(this, [this] { OnStop.Raise(); });
}

}  // namespace Tolvar::SDK
