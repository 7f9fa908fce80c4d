#pragma once

#include <deque>
#include "core/Core.h"
#include "engine/particles/Particles.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// A point at which the GlobalParticleManager may play an ambient effect.
class GlobalParticleSpawner final : public Component {
public:
    using Spawners = std::vector<Ref<GlobalParticleSpawner>>;
    /// A deque, so that references to the lists stay valid when a template is added.
    using SpawnersByTemplate = std::deque<std::pair<Ref<Particles>, Spawners>>;
    static void Describe(TypeBuilder<GlobalParticleSpawner>& type);

    /// Raised when a template gets its list of spawners.
    static StaticEvent<Ref<Particles>> OnSystemRegistered;

    /// Returns the enabled spawners of a template, registering the template on first use.
    static Spawners& Get(Ref<Particles> system);
    static SpawnersByTemplate& Get();
    static void Reset() { Get().clear(); }

    Vec3 Position() const { return GetObject().Position(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Particles> System;
};

/// Keeps one copy of each spawners' template and plays it at a random spawner from time to time.
class GlobalParticleManager final : public Component {
public:
    struct SystemSettings {
        static void Describe(TypeBuilder<SystemSettings>& type);

        Ref<Particles> System;
        /// The least and the most seconds between two plays.
        Vec2 Intervals{0.8f, 2};
        /// At 0 the interval is as given; at 1 it is divided by the number of spawners.
        float IntervalKoef = 0;

        Ref<Particles> Instance = {};
        double nextPlay = 0;
    };
    static void Describe(TypeBuilder<GlobalParticleManager>& type);

    /// Makes sure that the template has settings and a copy.
    void CheckSystem(Ref<Particles> system);

    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    std::vector<SystemSettings> systems;
    double timer = 0;
};

}  // namespace Tolvar::SDK
