#pragma once

#include "entities/production/ExtraDrop.h"

namespace Tolvar::SDK {

class EntityYard;
class IMapObject;
class Node;

/// An animal that lives in a yard. Feeding it adds a job to its queue, and it walks about until the job is done.
class EntityAnimal : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityAnimal>& type);
    /// Start-up hook. Lets the player place an animal only while a yard of its kind has room.
    static void SubscribeEvents();

    /// Returns the current player's nearest finished yard for animals of `kind` that has room, or null.
    static Ref<EntityYard> FindYard(const SDK::EntityData& kind, Vec3 position);
    Ref<EntityYard> FindYard() const;

    /// Raised after each drop that is claimed.
    Event<> OnCollected;

    const Ref<EntityYard>& Yard() const { return yard; }
    /// Sets the yard and announces the current state again. Use `EntityYard::UnitAdd` to move an animal.
    void SetYard(const Ref<EntityYard>& newYard);
    Ref<EntityBase> Home() const override;
    const Ref<ComponentJobQueueData>& Jobs() const { return jobs; }
    const Ref<ComponentMapObjectData>& MapObjectData() const { return mapObjectData; }

    void Start() override { CheckYard(); }
    void OnBuild() override;

protected:
    void Init() override;
    void Deinit() override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    /// Redirects a tap on the animal to its yard.
    virtual void PassToYard(Ref<SceneObject>& target, bool isLongPress);

private:
    static bool IsNodeAvailable(const IMapObject& object, const Node& node);
    void CheckYard();
    void NoteBegin() { StateChange(EntityState::PRODUCE); }
    void NoteFinish() { StateChange(EntityState::IDLE); }
    void NoteClaimed();

    // Read from the data file.
    ExtraDrop::Mode mode = ExtraDrop::Mode::Task;
    int extraDropData = -1;
    float extraDropChance = 1;
    bool passAllClicksToYard = true;  // If false, only long presses go to the yard.

    Ref<EntityYard> yard;
    Ref<ComponentJobQueueData> jobs;
    Ref<ComponentMapObjectData> mapObjectData;
    bool isNewEntity = false;
};

}  // namespace Tolvar::SDK
