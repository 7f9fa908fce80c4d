/*
 * Keeps at most one live copy of a template per spawner. Enabling leads to Spawn, at once or after
 * the delay, and Make takes the copy from the shared pool or creates a plain one. The flag
 * despawnOnDisable decides both this and whether OnDisable returns the copy, so it must stay the
 * same while a copy exists.
 */
#include "presentation/effects/PrefabSpawner.h"

#include "core/runtime/ExCoroutine.h"
#include "engine/pools/Pool.h"
#include "presentation/tweeners/PopOnEnable.h"

namespace Tolvar::SDK {

namespace {

constexpr std::string_view PoolName = "PrefabSpawner";

}  // namespace

void PrefabSpawner::Describe(TypeBuilder<PrefabSpawner>& type) {
    type.Name("Tolvar.SDK.PrefabSpawner")
        .Base<Component>()
        .Field("Prefab", &PrefabSpawner::prefab)
        .Field("Position", &PrefabSpawner::position)
        .Field("KeepPrefabRotation", &PrefabSpawner::keepPrefabRotation)
        .Field("ReparentTo", &PrefabSpawner::reparentTo)
        .Field("AttachToOriginalPosition", &PrefabSpawner::attachToOriginalPosition)
        .Field("DespawnOnDisable", &PrefabSpawner::despawnOnDisable)
        .Field("SpawnDelay", &PrefabSpawner::spawnDelay)
        .Field("PopAnimation", &PrefabSpawner::popAnimation)
        .Operation("Spawn", &PrefabSpawner::Spawn);
}

void PrefabSpawner::OnEnable() {
    if (spawnDelay > 0) {
        ExCoroutine::CallTimeout(this, Bind<&PrefabSpawner::Spawn>(this), spawnDelay);
    } else {
        Spawn();
    }
}

void PrefabSpawner::OnDisable() {
    const Ref<Pool> pool = Pool::Find(PoolName);
    if (!despawnOnDisable || !instance || !pool) return;
    pool->Return(*instance);
    // Forgetting the copy makes the next Spawn take another one and ends Follow, which would
    // otherwise keep moving an object that is back in the pool.
    instance = nullptr;
}

void PrefabSpawner::Spawn() {
    if (!instance && prefab) {
        instance = &Make();
        // The copy is still a child of this object here, so the position is relative to the
        // spawner even when another parent follows.
        instance->SetLocalPosition(position);
        instance->SetLocalRotation(keepPrefabRotation ? prefab->LocalRotation() : Quaternion());
        instance->SetLocalScale({1, 1, 1});
        if (IsApart()) instance->SetParent(reparentTo.Get());
        if (popAnimation) PopOnEnable::DoScaling(instance);
        // Activation comes last, so a copy of an inactive template wakes up with its place and
        // parent set.
        instance->SetActive(true);
    }
    // This stands outside the block above so that following also resumes for a copy that already
    // exists.
    if (attachToOriginalPosition && IsApart()) Restart(following, Follow());
}

SceneObject& PrefabSpawner::Make() {
    if (!despawnOnDisable) return prefab->Copy(&GetObject());
    Pool& pool = Pool::FindOrMake(PoolName);
    return pool.TakeCopyOf(*prefab, {.parent = &GetObject()});
}

Routine<> PrefabSpawner::Follow() {
    for (;;) {
        // Waiting for the end of the frame lets the copy take up this object's movement in the
        // same frame. Only the position is followed, not the rotation.
        co_await EndOfFrame();
        if (!instance) co_return;
        instance->SetPosition(GetObject().ToWorld().Point(position));
    }
}

}  // namespace Tolvar::SDK
