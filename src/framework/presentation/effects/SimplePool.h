#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// A pool of copies of one object, typically a UI element that serves as a template.
class SimplePool final : public Component {
public:
    static void Describe(TypeBuilder<SimplePool>& type);

    SceneObject& Spawn(SceneObject& owner);
    /// Spawns a copy and returns its component T.
    template<class T>
    Ref<T> Spawn(SceneObject& owner) {
        return Spawn(owner).template Find<T>();
    }
    /// Returns a copy to the pool. Does nothing if it isn't in use.
    void DeSpawn(SceneObject& part);
    void DeSpawn(const Component& part) { DeSpawn(part.GetObject()); }
    void DeSpawnAll();

    void OnCreate() override;

private:
    Ref<SceneObject> prefab;
    std::vector<Ref<SceneObject>> active;
};

}  // namespace Tolvar::SDK
