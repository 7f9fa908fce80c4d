#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// A part of a view that wants to know whom it shows.
class IEntityView {
public:
    virtual ~IEntityView() = default;
    /// The view is complete.
    virtual void Init(EntityBase& entity, const EntityData& data) = 0;
};

/// The same before the view is switched on.
class IEarlyEntityView {
public:
    virtual ~IEarlyEntityView() = default;
    virtual void InitEarly(EntityBase& entity, const EntityData& data) = 0;
};

}  // namespace Tolvar::SDK
