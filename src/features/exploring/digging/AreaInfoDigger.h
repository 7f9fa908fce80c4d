#pragma once

#include <vector>

#include "core/localisation/StringLocale.h"
#include "items/stacks/ItemDynamic.h"
#include "land/areas/AreaInfoController.h"

namespace Tolvar::SDK {

/// Sells an area, without a timer, once the garbage beside it has been cleared. The formulas know "I", the number of
/// areas on the shortest way to one that is open from the start, and the area's animals "A" and other garbage "G".
class AreaInfoDigger final : public AreaInfoController {
public:
    static void Describe(TypeBuilder<AreaInfoDigger>& type);

    static constexpr const char *AreaIndexTag = "I", *AnimalCountTag = "A", *GarbageCountTag = "G";

    /// If garbage is the reason, this also points the camera and the highlight at it. Only ask after a tap.
    std::optional<std::string> GetAreaUnlockable(Area& area) override;
    Ref<EntityBase> FindObstacle(const Area& area) override;
    ItemList GetAreaPrice(Area& area, const ItemList& customPrice) override;
    ItemList GetAreaReward(Area& area, const ItemList& customReward) override;
    int GetAreaUnlockTime(Area&, int customTime) override { return customTime; }

    /// Returns the value of "I", which is -1 if no chain of neighbours leads to a start area.
    static int FindShortestPath(Area& area);

private:
    static ItemList EvaluateItems(const std::vector<ItemDynamic>& entries, Area& area);

    bool mustClearAllGarbageFirst = true;
    StringLocale clearGarbageErrorCode = "clear_all_garbage";
    std::vector<ItemDynamic> areaPrice, areaReward;
};

}  // namespace Tolvar::SDK
