#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Puts one copy of a template below itself, or beside others while it follows this object, when it is enabled.
class PrefabSpawner final : public Component {
public:
    static void Describe(TypeBuilder<PrefabSpawner>& type);

    /// Unless the last one still exists.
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
    bool despawnOnDisable = false;  // into a pool, which all spawners share
    float spawnDelay = 0;
    bool popAnimation = false;

    Ref<SceneObject> instance;
    RoutineRef<> following;
};

}  // namespace Tolvar::SDK
