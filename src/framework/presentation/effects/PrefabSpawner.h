#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Spawns one copy of a template when it is enabled, either as its child or under another parent, where the copy can
/// follow this object.
class PrefabSpawner final : public Component {
public:
    static void Describe(TypeBuilder<PrefabSpawner>& type);

    /// Spawns the copy unless the previous one still exists.
    void Spawn();

    void OnEnable() override;
    void OnDisable() override;

private:
    SceneObject& Make();
    bool IsApart() const { return reparentTo && reparentTo != &GetObject(); }
    Routine<> Follow();

    Ref<SceneObject> prefab;
    Vec3 position;
    bool keepPrefabRotation = true;
    Ref<SceneObject> reparentTo;
    bool attachToOriginalPosition = false;
    bool despawnOnDisable = false;  // returns the copy to a pool that all spawners share
    float spawnDelay = 0;
    bool popAnimation = false;

    Ref<SceneObject> instance;
    RoutineRef<> following;
};

}  // namespace Tolvar::SDK
