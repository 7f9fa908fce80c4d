#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Interface of an entity that can be switched off. While it is off, its people and its limit count as inactive.
class IActivatable {
public:
    virtual ~IActivatable() = default;
    virtual bool IsActive() const = 0;
    virtual Event<>& OnActiveStateChanged() = 0;
};

}  // namespace Tolvar::SDK
