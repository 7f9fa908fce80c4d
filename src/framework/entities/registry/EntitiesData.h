#pragma once

#include <unordered_map>
#include <vector>

#include "core/data/GameVersion.h"
#include "core/data/JsonObject.h"
#include "engine/math/Math.h"
#include "engine/types/Type.h"
#include "entities/base/EntityID.h"

namespace Tolvar::SDK {

class EntityData;

/// Describes an entity that a designer placed in the scene (a "default" entity).
struct EntityDefaultCache {
    static void Describe(TypeBuilder<EntityDefaultCache>& type);

    int ID = 0;  // Unique within its list. Saves refer to it, so it must never change.
    Ref<EntityData> Entity;
    Vec3 Position, Rotation;
    bool IsFlipped = false;
    /// Field values that override those of the record.
    Value Fields;
    /// Profiles created before this version don't get the entity.
    GameVersion OnlyFromVersion;
    /// Profiles up to this version use `LegacyPosition` instead of `Position`.
    GameVersion LegacyPositionVersion;
    Vec3 LegacyPosition;
    /// The IDs of the entities that stay hidden until this one is removed.
    std::vector<int> Owns;

    EntityID id;      // Derived from `ID`.
    EntityID Parent;  // The entity that lists this one in `Owns`.
};

/// The entities that a new game starts with: either those of one scene (key "en" in its `SceneData`) or the global
/// ones.
class EntitiesData : public Counted {
public:
    static void Describe(TypeBuilder<EntitiesData>& type);

    bool isGlobal = false;
    std::vector<EntityDefaultCache> Entities;

    /// Returns null if no entry has this id.
    const EntityDefaultCache* Find(EntityID id) const;

    void OnFilled() override;

private:
    std::unordered_map<EntityID, size_t> places;
};

}  // namespace Tolvar::SDK
