#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class ComponentMapObjectData;
class EntityAnimal;
class UnitPath;

/// An enclosure for animals of one kind. Once it has been built it creates its first animals itself; the player buys
/// the others.
class EntityYard : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityYard>& type);

    /// Raised when an animal's job has finished. `OnReady` is raised first, and only if every animal now has a drop.
    static StaticEvent<EntityYard&> OnReady, OnAnyReady;
    /// Raised when an animal's drop has been claimed. `OnIdle` follows if no animal has a job or a drop.
    static StaticEvent<EntityYard&> OnCollect, OnIdle;
    /// Raised when an animal is given a job.
    static StaticEvent<EntityYard&> OnStart;

    // The animals -----------------------------------------------------------------------------------------------------

    const Ref<SDK::EntityData>& UnitType() const { return unitType; }
    int MinUnits() const { return minUnits; }
    int MaxUnits() const { return maxUnits; }
    /// Returns the animals in the order in which they were added.
    const std::vector<Ref<EntityAnimal>>& Units() const { return units; }
    bool UnitExist(const EntityAnimal& unit) const;
    bool HasRoom() const { return std::cmp_less(units.size(), maxUnits); }

    /// Moves `unit` into this yard, unless it is null, is already here or finds no room. With `asNewUnit`, the camera
    /// shows its arrival.
    virtual void UnitAdd(const Ref<EntityAnimal>& unit, bool asNewUnit);
    /// Takes `unit` off the list. It keeps its yard and its parent until another yard adds it.
    virtual void UnitRemove(EntityAnimal& unit);

    /// Returns the extents of the yard along x and z.
    Vec2 YardSize() const;
    /// Returns the walking path in the yard's view, or null.
    Shared<UnitPath> GetPath() const;
    /// Returns a random world position in the yard, if possible away from all animals other than `except`.
    Vec3 GetYardPosition(const Ref<EntityAnimal>& except) const;

    // Production ------------------------------------------------------------------------------------------------------

    std::vector<Ref<ComponentJobQueueData>> Jobs() const;
    /// Whether every animal has a drop, which is also true of an empty yard.
    bool IsReady() const;
    bool IsAnyReady() const;
    /// Whether any animal has a job or a drop.
    bool IsWorking() const;
    virtual bool IsIdle() const { return !IsWorking() && !IsReady(); }

    void Start() override;
    void OnBuild() override { AddFirstUnits(); }
    /// Also destroys the animals.
    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void AfterDeserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    /// Takes animals from storage, or creates new ones, until there are `minUnits`.
    void AddFirstUnits();
    void ShowArrival(Vec3 spot);
    void NoteEnqueue() { OnStart.Raise(*this); }
    void NoteFinish();
    void NoteCollected();

    // Read from the data file.
    Ref<SDK::EntityData> unitType;
    int minUnits = 0, maxUnits = 0;

    std::vector<Ref<EntityAnimal>> units;
    Ref<ComponentMapObjectData> map;
};

}  // namespace Tolvar::SDK
