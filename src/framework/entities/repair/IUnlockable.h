#pragma once

#include "engine/events/Event.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Interface of a map object that is broken until the player repairs it.
class IUnlockable {
public:
    virtual ~IUnlockable() = default;
    virtual int GetUnlockLevel() const = 0;
    virtual bool IsRepaired() const = 0;
    virtual ItemList GetPrice() const = 0;
    virtual Event<IUnlockable&>& OnRepaired() = 0;
};

}  // namespace Tolvar::SDK
