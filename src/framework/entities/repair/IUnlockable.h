#pragma once

#include "engine/events/Event.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Stands on the map broken, until the player has repaired it.
class IUnlockable {
public:
    virtual ~IUnlockable() = default;
    virtual int GetUnlockLevel() const = 0;
    virtual bool IsRepaired() const = 0;
    virtual ItemList GetPrice() const = 0;
    virtual Event<IUnlockable&>& OnRepaired() = 0;
};

}  // namespace Tolvar::SDK
