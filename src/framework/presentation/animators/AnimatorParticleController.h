#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// Lets the events of a clip start and stop particles.
class AnimatorParticleController final : public Component {
public:
    static void Describe(TypeBuilder<AnimatorParticleController>& type);

    void Play();
    void Stop();

    void OnCreate() override;

private:
    Ref<Particles> target;  // defaults to the first on this object or below
};

}  // namespace Tolvar::SDK
