/*
 * Exposes Play and Stop as operations that act on one particle system. OnCreate settles which one,
 * so it has to run before either of them.
 */
#include "presentation/animators/AnimatorParticleController.h"

#include "engine/particles/Particles.h"

namespace Tolvar::SDK {

void AnimatorParticleController::Describe(TypeBuilder<AnimatorParticleController>& type) {
    type.Name("Tolvar.SDK.AnimatorParticleController")
        .Base<Component>()
        .Field("Target", &AnimatorParticleController::target)
        .Operation("Play", &AnimatorParticleController::Play)
        .Operation("Stop", &AnimatorParticleController::Stop);
}

void AnimatorParticleController::OnCreate() {
    // A configured target takes precedence over the search.
    if (!target) target = GetObject().FindBelow<Particles>();
}

void AnimatorParticleController::Play() { target->Play(); }
void AnimatorParticleController::Stop() { target->Stop(); }

}  // namespace Tolvar::SDK
