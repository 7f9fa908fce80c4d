#pragma once

#include "engine/scene/Component.h"
#include "orders/casino/CasinoRewards.h"

namespace Engine {
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityCasino;
class ModeSwitcher;

/// The wheel, as its window sees it.
class IBarbViewController {
public:
    virtual ~IBarbViewController() = default;

    Event<> OnSpinStart;
    /// These are raised with the prize under the pointer: when the wheel has stopped, and for every sector that passes.
    Event<Shared<ICasinoReward>> OnFinish, OnChangeReward;

    virtual void Run() = 0;
    virtual void SetRewards(const std::vector<Shared<ICasinoReward>>& prizes) = 0;
    /// Returns the prize under the pointer.
    virtual Shared<ICasinoReward> GetReward() = 0;
    /// Turns the wheel so that a sector stands under the pointer.
    virtual void SetPosition(int sector) = 0;
    virtual int GetPrizesCount() const = 0;
    /// Names the entity that decides the win.
    virtual void UsePresetReward(EntityCasino& entity) = 0;
};

/// Keeps its object upright while its parent turns.
class LookDown final : public Component {
public:
    static void Describe(TypeBuilder<LookDown>& type) { type.Base<Component>(); }

    void UpdateLook();
    void OnStart() override { UpdateLook(); }
    void OnUpdate() override { UpdateLook(); }
};

/// One sector of the wheel. Its pivot is the wheel's centre, and its rectangle reaches from there to the rim.
class UIRouletteSector final : public Component {
public:
    static void Describe(TypeBuilder<UIRouletteSector>& type);

    enum class Modes { Off, On };

    /// The highlighted sector.
    static const Ref<UIRouletteSector>& CurrentlySelected() { return selected; }
    static void SetCurrentlySelected(const Ref<UIRouletteSector>& sector);

    const Shared<ICasinoReward>& Reward() const { return reward; }
    void Init(const Shared<ICasinoReward>& prize);
    void UpdateLook() const;
    /// Returns the position shifted by the centre of the rectangle, which gives the direction of an unrotated sector.
    Vec3 Center() const;

private:
    void SetMode(Modes newMode) const;

    static inline Ref<UIRouletteSector> selected;

    Ref<Image> icon;
    Ref<LookDown> lookDownLock;
    Ref<Label> text;
    Ref<ModeSwitcher> mode;  // Optional; by default, the one on this object.

    Shared<ICasinoReward> reward;
};

/// Spins the wheel, whose sectors follow each other clockwise. It either steers the wheel to a prize that the entity
/// has chosen or, with `usePhysics` and a generator that allows it, gives it a push and lets it run down.
class RouletteBarbViewController final : public Component, public IBarbViewController {
public:
    static void Describe(TypeBuilder<RouletteBarbViewController>& type);

    enum class RouletteState { roll, rolling, getprize };

    RouletteState State() const;
    bool IsDynamicBarb() const { return useDynamicBarb && dynamicBarb; }

    /// Does nothing during a spin, unless the wheel runs freely at more than 100 degrees per second.
    void Run() override;
    /// An empty list leaves the sectors as they are.
    void SetRewards(const std::vector<Shared<ICasinoReward>>& prizes) override;
    Shared<ICasinoReward> GetReward() override;
    void SetPosition(int sector) override;
    int GetPrizesCount() const override { return static_cast<int>(sectors.size()); }
    void UsePresetReward(EntityCasino& entity) override;

    /// Ends a spin without raising OnFinish.
    void OnDisable() override;

private:
    float SectorSize() const { return 360.0f / static_cast<float>(sectors.size()); }
    int SectorUnderPointer() const;
    void SetAngle(float degrees) const;
    /// Reports the sector under the pointer if it is a new one, with a tick of the given pitch.
    bool CheckSectorChange(float pitch);
    /// Lets the pointer flick and fall back. `force` is from 0 to 1, or none if no sector has passed.
    void MoveBarb(std::optional<float> force);
    Routine<> ControlledSpin();
    Routine<> PhysicsSpin();
    void StopRolling();

    std::vector<Ref<UIRouletteSector>> sectors;
    Ref<SceneObject> rouletteBody;      // the part that turns
    Ref<SceneObject> rouletteDetector;  // the pointer; only its position counts
    bool usePhysics = false;
    float angularDrag = 1.2f;  // the share of its speed that the freely running wheel loses per second
    bool useDynamicBarb = false;
    Ref<SceneObject> dynamicBarb;  // the pointer's picture
    std::string soundTick;

    bool rolling = false, usePresetRewards = false;
    float angularSpeed = 0, barbAngle = 0;  // in degrees, counterclockwise
    int currentSector = -1;
    std::vector<Shared<ICasinoReward>> rewards;
    Shared<ICasinoReward> currentReward;
    Ref<EntityCasino> casino;
    RoutineRef<> spin;
};

}  // namespace Tolvar::SDK
