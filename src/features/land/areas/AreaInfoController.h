#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class Area;
class EntityBase;

/// The rules by which the areas of a scene are sold. The custom values are the caller's proposals; areas pass empty
/// lists and a time of -1.
class AreaInfoController : public Component {
public:
    static void Describe(TypeBuilder<AreaInfoController>& type);

    /// Returns the localised reason why the area can't be bought now, or nothing if it can.
    virtual std::optional<std::string> GetAreaUnlockable(Area& area) = 0;
    /// Returns what the player has to remove before the area can be bought, or null.
    virtual Ref<EntityBase> FindObstacle(const Area&) { return nullptr; }
    virtual ItemList GetAreaPrice(Area& area, const ItemList& customPrice) = 0;
    virtual ItemList GetAreaReward(Area& area, const ItemList& customReward) = 0;
    /// Returns the length of the timer in seconds. Below 1, the area opens as soon as it is paid for.
    virtual int GetAreaUnlockTime(Area& area, int customTime) = 0;
};

}  // namespace Tolvar::SDK
