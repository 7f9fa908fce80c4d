#pragma once

#include "engine/animation/Curve.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/flights/DropAnimation.h"
#include "presentation/effects/SpawnableProp.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// A handful of items on their way: each piece is drawn to its destination, and its counter moves on when it arrives.
/// Few units fly one by one; of many, only some are seen, and fewer while much else is in the air.
class AttractedParticles final : public SpawnableProp, public IDropAnimation {
public:
    static void Describe(TypeBuilder<AttractedParticles>& type);

    /// The last one tells, as below, whether it is the last piece.
    static StaticEvent<AttractedParticles&> OnAnimationBegin, OnAnimationEnd;
    static StaticEvent<AttractedParticles&, bool> OnAnimationHit;

    struct Callbacks {
        Action<> onSpawn = {};
        Action<bool> onHit = {};
        Action<> onFinish = {};
    };
    /// How many pieces fly. Without an item they look as in the template; from nowhere, they come out of the emitter;
    /// with nowhere to go, they rise and fade. Places that vanish are remembered.
    int Play(const Ref<ItemData>& item, double amount, const Ref<SceneObject>& from, const Ref<SceneObject>& to,
             const Callbacks& callbacks);
    void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
              const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) override;

    /// What it flies; none at rest.
    const Ref<ItemData>& Item() const { return item; }
    /// All that are in the air.
    static int TotalParticles() { return totalParticles; }

    SceneObject& GetObject() const override { return Component::GetObject(); }
    const DropAnimator::Rule& Settings() const override { return settings; }
    void SetSettings(const DropAnimator::Rule& rule) override { settings = rule; }
    void OnCreate() override;
    void OnDisable() override;

private:
    using Position = std::optional<GUIManager::MultispacePosition>;

    int ParticleCount(double amount) const;
    Vec3 GetPosition(GUIManager::MultispacePosition& place) const;
    Routine<> Emit(Action<> onSpawn);
    Routine<> Fly(Callbacks callbacks);
    void Attract();
    void ReportHits(const Action<bool>& onHit);
    void CleanUp();

    static inline int totalParticles = 0;

    Curve emissionDelayCurve;     // by the share of them that is out: of a twentieth of a second
    Curve attractionPowerCurve;   // by the share of its life: of the way that is left, in a sixtieth of a second
    Curve amountToParticleCount;  // by the amount, where 1 is 2000

    DropAnimator::Rule settings;
    Ref<Particles> particles;
    Ref<ItemData> item;
    Position from, to;
    int currentParticleCount = 0;  // out, and not there yet
    int targetParticleCount = 0;
    bool emissionDone = true;
};

}  // namespace Tolvar::SDK
