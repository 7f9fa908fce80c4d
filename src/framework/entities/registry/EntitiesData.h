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

/// An entity that designers placed.
struct EntityDefaultCache {
    static void Describe(TypeBuilder<EntityDefaultCache>& type);

    int ID = 0;  // a number that no other one of its list has, and that never changes
    Ref<EntityData> Entity;
    Vec3 Position, Rotation;
    bool IsFlipped = false;
    /// Fields of this one that differ from its record's.
    Value Fields;
    /// Players of older versions never get it.
    GameVersion OnlyFromVersion;
    /// Profiles up to this version have it elsewhere.
    GameVersion LegacyPositionVersion;
    Vec3 LegacyPosition;
    /// Those that appear when this one is removed.
    std::vector<int> Owns;

    EntityID id;      // made from the above
    EntityID Parent;  // which hides this one
};

/// The entities of a new game: of one scene, which has them under the key "en", or of all.
class EntitiesData : public Counted {
public:
    static void Describe(TypeBuilder<EntitiesData>& type);

    bool isGlobal = false;
    std::vector<EntityDefaultCache> Entities;

    /// Null when there is none.
    const EntityDefaultCache* Find(EntityID id) const;

    void OnFilled() override;

private:
    std::unordered_map<EntityID, size_t> places;
};

}  // namespace Tolvar::SDK
