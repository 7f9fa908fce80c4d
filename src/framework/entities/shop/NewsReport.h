#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;
class ItemData;

/// Lists what a new level unlocks: entities, higher entity limits, recipes and repairs. The latest report is kept until
/// the profile is reloaded, so that the shop can mark new items.
class NewsReport {
public:
    struct EntityCapacity {
        Ref<EntityData> Entity;
        int Count;  // The increase of the limit; 0 means unlimited.
    };

    std::vector<Ref<EntityData>> NewEntities;
    std::vector<EntityCapacity> IncreasedCapacity;
    std::vector<Ref<ItemData>> NewReceipes;
    std::vector<Ref<EntityBase>> Unlocked;

    /// Start-up hook; runs after the first scene has loaded.
    static void Init();

    static NewsReport& CurrentReport();
    static NewsReport& CreateReport(int level);
    /// Whether the current report lists the entity as new or as having a higher limit.
    static bool IsNewEntity(const EntityData& data);
    /// Removes the entries of `category` once the player has seen them.
    void RemoveFromNews(int32_t category);

private:
    void Add(EntityData& data, int level);
};

}  // namespace Tolvar::SDK
