#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Hands out copies of one object, mostly a part of the interface that lies beside it as a pattern, and uses them
/// again.
class SimplePool final : public Component {
public:
    static void Describe(TypeBuilder<SimplePool>& type);

    SceneObject& Spawn(SceneObject& owner);
    /// The component of this class on it.
    template<class T>
    Ref<T> Spawn(SceneObject& owner) {
        return Spawn(owner).template Find<T>();
    }
    /// Harmless when it isn't out.
    void DeSpawn(SceneObject& part);
    void DeSpawn(const Component& part) { DeSpawn(part.GetObject()); }
    void DeSpawnAll();

    void OnCreate() override;

private:
    Ref<SceneObject> prefab;
    std::vector<Ref<SceneObject>> active;
};

}  // namespace Tolvar::SDK
