#pragma once

#include "core/extensions/Pairs.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityTemporary.h"
#include "land/areas/Area.h"

namespace Tolvar::SDK {

class Unit;
class UnitAppearance;

/// An unsaved creature that lives on a locked area, and vanishes with a puff when that area opens.
class EntityAreaCreature : public EntityTemporary {
public:
    static void Describe(TypeBuilder<EntityAreaCreature>& type);

    /// By default, the area on which the creature was created.
    Ref<SDK::Area> Area;

protected:
    EntityAreaCreature() = default;

    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

    /// Replaces what the creature is doing. Does nothing without a view, or once it is vanishing.
    void Do(Routine<> routine);
    void StopDoing() const { activity.Stop(); }

    /// These end with the view.
    Subscriptions subscriptions;

private:
    void Check();
    Routine<> WaitAndDestroy();

    RoutineRef<> activity, vanishing;
};

/// A wild animal that wanders on its area, around water and objects. It can't be tapped.
class EntityAreaAnimal final : public EntityAreaCreature {
public:
    static constexpr float WalkSpeed = 0.3f, RunSpeed = 0.8f;
    static constexpr float RestSeconds = 15;

    static void Describe(TypeBuilder<EntityAreaAnimal>& type);

    /// Makes the animal run to another area. If no route leads there, it vanishes and reappears in a puff.
    void ChangeArea(SDK::Area& newArea);
    /// Sends the animal to a random free cell of its area, or rests if it can't go anywhere.
    void MoveStart(float speed);
    /// Stops the animal until the next `MoveStart`.
    void MoveStop();

private:
    void Init() override;
    void OnViewEnable() override;
    void WalkOnOrRest();
    void LeapTo(const Node& cell);
    void OnStop();
    Routine<> Rest();

    Ref<Unit> unit;
    const Node* curNode = nullptr;  // the last destination
    std::vector<Vec3> route;        // the corners that lie ahead, the next one last
};

/// Puts wild animals on the areas that the player can open next, and moves them on when work begins there.
class EntityAreaAnimalSpawner final : public Component {
public:
    static void Describe(TypeBuilder<EntityAreaAnimalSpawner>& type);

    /// Returns the areas that the player can open next.
    static std::vector<Ref<Area>> GetLockedAreas();
    void StartAnimals();
    void MoveAnimals(Area& area);
    void DestroyAnimals();

    void OnCreate() override;
    void OnDestroy() override { DestroyAnimals(); }

private:
    std::vector<Ref<EntityAreaAnimal>> Animals() const;

    Ref<EntityData> areaAnimal;
    int count = 3;
};

/// A worker who plays idle animations while an area's timer runs. A tap on it selects the area.
class EntityAreaCleaner final : public EntityTemporary {
public:
    static void Describe(TypeBuilder<EntityAreaCleaner>& type);

private:
    void Init() override;
    bool OnSelect(bool isCurrentPlayer);
    void OnViewEnable() override;
    Routine<> PlayAnimations(Ref<UnitAppearance> appearance);
};

/// A mower that works in bursts until its area's timer ends. A tap on it selects the area.
class EntityMower final : public EntityAreaCreature {
public:
    static void Describe(TypeBuilder<EntityMower>& type);

private:
    void Init() override;
    void OnViewEnable() override;
    bool OnSelect(bool isCurrentPlayer);
    void OnTimerEnd(SDK::Area& area);
    Routine<> UpdateAnimations();

    IntPair loopCount{2, 4};  // animation loops in one burst

    Ref<UnitAppearance> unitAppearence;
};

/// An unsaved map object that answers every tap by asking for a level beyond the highest one.
class EntityLocked final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityLocked>& type);

    Shared<JsonObject> Serialize() override { return nullptr; }

private:
    void Init() override;
    bool BlockIt();
};

}  // namespace Tolvar::SDK
