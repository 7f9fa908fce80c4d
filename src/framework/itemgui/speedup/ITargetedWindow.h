#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;

/// A window that acts on entities, such as the panel of a producer. Tutorials ask it which ones.
class ITargetedWindow {
public:
    virtual ~ITargetedWindow() = default;
    virtual std::vector<Ref<EntityBase>> GetTargets() const = 0;
};

}  // namespace Tolvar::SDK
