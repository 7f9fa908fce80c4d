/*
 * Connects the effect events to a pool, so that code raising them needs no reference to it.
 */
#include "presentation/effects/EffectsImplementation.h"

#include "core/runtime/Effects.h"
#include "engine/log/Log.h"
#include "engine/particles/Particles.h"
#include "engine/pools/Pool.h"

namespace Tolvar::SDK {

void EffectsImplementation::Init() {
    Effects::OnEffectRequested.Add<&EffectsImplementation::SpawnEffect>();
    Effects::OnPuffRequested.Add(nullptr, [](Vec3 position, std::string_view effectName) {
        // Checking for the pool first makes a puff without one end quietly, whereas SpawnEffect
        // would log an error.
        return Pool::Find("particles") ? SpawnEffect(position, effectName) : nullptr;
    });
}

Ref<SceneObject> EffectsImplementation::SpawnEffect(Vec3 position, std::string_view effectName) {
    const Ref<Pool> pool = Pool::Find("particles");
    const Ref<SceneObject> effect = pool ? pool->Take(effectName, {.position = position}) : nullptr;
    if (!effect) {
        // A missing effect is only logged, so that it doesn't abort the caller.
        Log::Error("The pool \"particles\" has no effect \"{}\"", effectName);
        return nullptr;
    }
    float seconds = 4;
    for (const Ref<Particles>& particles : effect->FindAllBelow<Particles>(Search::All)) {
        particles->Play();
        // The slowest system decides: a duration of 3 with a life of 2.5 gives 5.5 seconds, while
        // 1 and 1 stay at the minimum of 4.
        seconds = std::max(seconds, particles->Duration() + particles->LongestLife());
    }
    // The return is delayed, so the caller gets an object that is still playing but is on loan
    // only for this time.
    pool->Return(*effect, seconds);
    return effect;
}

}  // namespace Tolvar::SDK
