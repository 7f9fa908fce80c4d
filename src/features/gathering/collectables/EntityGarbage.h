#pragma once

#include "gathering/collectables/EntityCollectable.h"

namespace Tolvar::SDK {

/// A stump, a rock or a heap of rubbish. It can't be moved, only cleared.
class EntityGarbage : public EntityFixedCollectable {
public:
    static void Describe(TypeBuilder<EntityGarbage>& type);

    /// Raised when a garbage is destroyed, except when the whole map is cleared.
    static StaticEvent<EntityGarbage&> OnRemoved;

    void Destroy(EntityDestruction destruction = {}) override;
    /// Garbage that a designer has placed saves only its lives, and returns null while it has all of them.
    Shared<JsonObject> Serialize() override;

protected:
    void Init() override;
    void CollectLivesChange() override;
};

/// Garbage that turns into another entity. If its view has a SwipeCleanTarget, a single collection cleans it.
class EntityMorphable final : public EntityGarbage {
public:
    static void Describe(TypeBuilder<EntityMorphable>& type);

    const Ref<SDK::EntityData>& Target() const { return target; }

    CollectResult Collect(bool forced = false, Ref<ItemData> tool = {}) override;
    void DestroySelf() override;

protected:
    bool HasSuccessor() const override { return static_cast<bool>(target); }

private:
    Ref<SDK::EntityData> target;
};

}  // namespace Tolvar::SDK
