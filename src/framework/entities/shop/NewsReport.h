#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;
class ItemData;

/// What a new level brings: buildings, more of them, recipes, and what can be repaired from now on. The last report
/// stays until the profile is loaded again, so that the shop can mark what is new.
class NewsReport {
public:
    struct EntityCapacity {
        Ref<EntityData> Entity;
        int Count;  // how many more; 0: as many as one likes
    };

    std::vector<Ref<EntityData>> NewEntities;
    std::vector<EntityCapacity> IncreasedCapacity;
    std::vector<Ref<ItemData>> NewReceipes;
    std::vector<Ref<EntityBase>> Unlocked;

    /// Start-up hook, after the first scene.
    static void Init();

    static NewsReport& CurrentReport();
    static NewsReport& CreateReport(int level);
    /// In the current report, or more of it.
    static bool IsNewEntity(const EntityData& data);
    /// The player has seen them.
    void RemoveFromNews(int32_t category);

private:
    void Add(EntityData& data, int level);
};

}  // namespace Tolvar::SDK
