#pragma once

#include "items/regeneration/RenewableItemManager.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {

/// A TestInventory in which candy comes back. A new player has 2; the maximum is the level plus 2.
class TestRenewable : public TestInventory {
public:
    explicit TestRenewable(int cooldown = 300) {
        SceneObject& object = SceneObject::Create("renewables");
        object.SetActive(false);
        Fill(object.Add<RenewableItemManager>(), fmt::format(R"({{"items": [{{"type": "RenewableItemWithNotification",
            "item": "items#candy", "startCount": 2, "maxCount": "L + 2", "cooldown": {}, "notificationTag": "full"}}]}})",
                                                             cooldown));
        object.SetActive(true);
    }

    static RenewableItemBase& Candy() { return *RenewableItemBase::GetItemInfo(ID("candy")); }
    /// Moves the clock and returns the count of candy.
    double CountAfter(int seconds) {
        PassTime(seconds);
        Step(8);
        return Count("candy");
    }
};

}  // namespace Tolvar::SDK
