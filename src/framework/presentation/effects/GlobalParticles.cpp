/*
 * Plays ambient particles at random places with one shared copy per template. Enabled spawners add
 * themselves to a static list for their template, and a template's first use raises
 * OnSystemRegistered. The manager answers by making the copy, and its update moves that copy to a
 * random spawner whenever the template's time has come. Spawners and managers may be enabled in
 * either order.
 */
#include "presentation/effects/GlobalParticles.h"

#include <algorithm>
#include "engine/chance/Random.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

constinit StaticEvent<Ref<Particles>> GlobalParticleSpawner::OnSystemRegistered;

void GlobalParticleSpawner::Describe(TypeBuilder<GlobalParticleSpawner>& type) {
    type.Base<Component>().Field("System", &GlobalParticleSpawner::System);
}

GlobalParticleSpawner::SpawnersByTemplate& GlobalParticleSpawner::Get() {
    static SpawnersByTemplate enabledSpawners;
    return enabledSpawners;
}

GlobalParticleSpawner::Spawners& GlobalParticleSpawner::Get(Ref<Particles> system) {
    for (auto& [known, spawners] : Get()) {
        if (known == system) return spawners;
    }
    Spawners& spawners = Get().emplace_back(system, Spawners()).second;
    // The list is added before the event is raised, so a handler that calls Get finds it instead
    // of registering the template again.
    OnSystemRegistered.Raise(system);
    return spawners;
}

void GlobalParticleSpawner::OnEnable() {
    if (System) Get(System).emplace_back(this);
}

void GlobalParticleSpawner::OnDisable() {
    // The list stays registered even when it becomes empty, so the manager's copy can be used
    // again by later spawners.
    if (System) std::erase(Get(System), Ref(this));
}

void GlobalParticleManager::SystemSettings::Describe(TypeBuilder<SystemSettings>& type) {
    type.Field("System", &SystemSettings::System)
        .Field("Intervals", &SystemSettings::Intervals)
        .Field("IntervalKoef", &SystemSettings::IntervalKoef);
}

void GlobalParticleManager::Describe(TypeBuilder<GlobalParticleManager>& type) {
    type.Base<Component>().Field("systems", &GlobalParticleManager::systems);
}

void GlobalParticleManager::OnEnable() {
    // Subscribing covers templates still to come, and the loop covers those already known. A
    // template met both ways is harmless, since CheckSystem stops once it has an Instance.
    GlobalParticleSpawner::OnSystemRegistered.Add<&GlobalParticleManager::CheckSystem>(this);
    const auto& all = GlobalParticleSpawner::Get();
    // An index stays usable if the deque grows during the loop, while an iterator would not.
    for (size_t i = 0; i < all.size(); ++i) CheckSystem(all[i].first);
}

void GlobalParticleManager::OnDisable() {
    GlobalParticleSpawner::OnSystemRegistered.Remove<&GlobalParticleManager::CheckSystem>(this);
}

void GlobalParticleManager::CheckSystem(Ref<Particles> system) {
    if (!system) return;
    auto entry = std::ranges::find_if(systems, [&](const SystemSettings& each) { return each.System == system; });
    // A template without authored settings gets the default ones.
    if (entry == systems.end()) entry = systems.insert(entry, {.System = system});
    if (entry->Instance) return;
    SceneObject& copy = system->GetObject().Copy(&GetObject());
    entry->Instance = copy.Find<Particles>();
    copy.SetLocalPosition({});
    copy.SetActive(true);
}

void GlobalParticleManager::OnUpdate() {
    timer += Time::Delta();
    for (size_t i = systems.size(); i-- > 0;) {
        SystemSettings& entry = systems[i];
        // Authored settings have no Instance until their template is registered, and are skipped
        // until then.
        if (timer < entry.nextPlay || !entry.Instance) continue;
        float interval = Random::Shared().Between(entry.Intervals.x, entry.Intervals.y);
        if (const auto& spawners = GlobalParticleSpawner::Get(entry.System); !spawners.empty()) {
            entry.Instance->GetObject().SetPosition(Random::Shared().Pick(spawners)->Position());
            entry.Instance->Play();
            // With an interval of 2, four spawners and a factor of 0.5, the wait is halfway
            // between 2 and 0.5, that is 1.25 seconds.
            interval = Lerp(interval, interval / static_cast<float>(spawners.size()), Clamp01(entry.IntervalKoef));
        }
        // The next time is also set when no spawner is enabled, so a new one may wait for the rest
        // of the interval.
        entry.nextPlay = timer + interval;
    }
}

}  // namespace Tolvar::SDK
