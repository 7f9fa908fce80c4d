#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// Interface for view components that need to know their entity.
class IEntityView {
public:
    virtual ~IEntityView() = default;
    /// Called once the view has been fully created.
    virtual void Init(EntityBase& entity, const EntityData& data) = 0;
};

/// Like `IEntityView`, but called before the view is activated.
class IEarlyEntityView {
public:
    virtual ~IEarlyEntityView() = default;
    virtual void InitEarly(EntityBase& entity, const EntityData& data) = 0;
};

}  // namespace Tolvar::SDK
