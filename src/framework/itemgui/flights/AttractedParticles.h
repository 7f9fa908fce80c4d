#pragma once

#include "engine/animation/Curve.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/flights/DropAnimation.h"
#include "presentation/effects/SpawnableProp.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// Animates items as particles that fly to a destination, advancing the counter as each one arrives. Small amounts get
/// one particle per unit. Large amounts get fewer, especially while many other particles are in flight.
class AttractedParticles final : public SpawnableProp, public IDropAnimation {
public:
    static void Describe(TypeBuilder<AttractedParticles>& type);

    /// The flag of `OnAnimationHit`, like that of `Callbacks::onHit`, is true for the last particle.
    static StaticEvent<AttractedParticles&> OnAnimationBegin, OnAnimationEnd;
    static StaticEvent<AttractedParticles&, bool> OnAnimationHit;

    struct Callbacks {
        Action<> onSpawn = {};
        Action<bool> onHit = {};
        Action<> onFinish = {};
    };
    /// Starts the flight and returns the number of particles. A null `item` keeps the template's look, a null `from`
    /// starts at the emitter, and with a null `to` the particles rise and fade. If `from` or `to` is destroyed, its
    /// last position is used.
    int Play(const Ref<ItemData>& item, double amount, const Ref<SceneObject>& from, const Ref<SceneObject>& to,
             const Callbacks& callbacks);
    struct Flight {
        Ref<SceneObject> target = {};
        Vec3 targetPosition = {};  // A world position, used without a `target`. At the origin, nothing attracts.
        Action<> onParticleSpawn = {}, onParticleHit = {}, onLastParticleHit = {};
    };
    /// Starts a flight from the emitter and returns the number of particles. `onLastParticleHit` runs exactly once: for
    /// the last particle, or at the end if none arrives. `onParticleHit` runs for the others.
    int Set(int itemId, double amount, const Flight& flight);
    void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
              const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) override;

    /// The item in flight, or null when idle.
    const Ref<ItemData>& Item() const { return item; }
    /// The number of particles in flight across all instances.
    static int TotalParticles() { return totalParticles; }

    SceneObject& GetObject() const override { return Component::GetObject(); }
    const DropAnimator::Rule& Settings() const override { return settings; }
    void SetSettings(const DropAnimator::Rule& rule) override { settings = rule; }
    void OnCreate() override;
    void OnDisable() override;

private:
    using Position = std::optional<GUIManager::MultispacePosition>;

    int Launch(const Ref<ItemData>& newItem, double amount, Position start, Position end, const Callbacks& callbacks);
    int ParticleCount(double amount) const;
    Vec3 GetPosition(GUIManager::MultispacePosition& place) const;
    Routine<> Emit(Action<> onSpawn);
    Routine<> Fly(Callbacks callbacks);
    void Attract();
    void ReportHits(const Action<bool>& onHit);
    void CleanUp();

    static inline int totalParticles = 0;

    Curve emissionDelayCurve;  // Maps the fraction emitted to the next delay; 1 is 0.05 s.
    /// Maps a particle's relative age to the fraction of the remaining distance covered per 1/60 s.
    Curve attractionPowerCurve;
    Curve amountToParticleCount;  // Maps the amount divided by 2000 to a particle count.

    DropAnimator::Rule settings;
    Ref<Particles> particles;
    Ref<ItemData> item;
    Position from, to;
    int currentParticleCount = 0;  // Emitted but not yet arrived.
    int targetParticleCount = 0;
    bool emissionDone = true;
};

}  // namespace Tolvar::SDK
