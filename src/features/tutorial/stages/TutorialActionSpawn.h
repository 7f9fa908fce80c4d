#pragma once

#include "entities/base/EntityState.h"
#include "progression/stages/TutorialStage.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

class EntityData;

/// Creates entities, which stay in the town, or scene objects, which are destroyed when the root's run ends.
class TutorialActionSpawn final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSpawn>& type);

    enum class Option { Entity, GameObject };

    Option SpawnType = Option::Entity;
    /// Replaces both target lists with what was spawned.
    bool SetTarget = false;
    Ref<EntityData> Entity;
    Ref<Template> Object;
    uint8_t Count = 1;
    Vec3 Position;
    Vec3 Rotation;  // in degrees, for scene objects only
    bool ForcePosition = false;
    bool SetState = false;
    EntityState State = EntityState::NONE;
    /// Without it, existing entities of the record count towards `Count` and are moved to `Position`.
    bool IgnoreExisting = false;

    std::string Autoname() const override;

private:
    void Begin() override;
    void SpawnEntities();
    void SpawnObjects();
    void Prepare(EntityBase& entity);
};

}  // namespace Tolvar::SDK
