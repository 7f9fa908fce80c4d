/*
 * Lends out copies of a template through the Pool on the same object and tracks those in use, so
 * that they can be returned singly or all together.
 */
#include "presentation/effects/SimplePool.h"

#include "engine/pools/Pool.h"

namespace Tolvar::SDK {

void SimplePool::Describe(TypeBuilder<SimplePool>& type) {
    type.Name("Tolvar.SDK.Items.Stacks.GUI.SimplePool")
        .Base<Component>()
        .Companion<Pool>()
        .Field("_prefab", &SimplePool::prefab);
}

// A template that is part of the scene is never shown itself.
void SimplePool::OnCreate() {
    if (prefab && prefab->IsActiveInScene()) prefab->SetActive(false);
}

SceneObject& SimplePool::Spawn(SceneObject& owner) {
    Pool& pool = *Find<Pool>();
    const Ref<SceneObject> part = &pool.TakeCopyOf(*prefab, {.parent = &owner});
    active.push_back(part);
    return *part;
}

void SimplePool::DeSpawn(SceneObject& part) {
    // Only a copy found in the list is returned, so a second call for it has no effect.
    if (std::erase(active, &part) > 0) Find<Pool>()->Return(part);
}

void SimplePool::DeSpawnAll() {
    // The list is emptied first, so a DeSpawn during the loop can't change what is being walked.
    // Copies that no longer exist are skipped.
    for (const Ref<SceneObject>& part : std::exchange(active, {})) {
        if (part) Find<Pool>()->Return(*part);
    }
}

}  // namespace Tolvar::SDK
