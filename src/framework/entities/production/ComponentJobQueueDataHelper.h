#pragma once

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;

/// Tells which producer to show after another one. So far none is: the player looks for the next one himself.
class ComponentJobQueueDataHelper {
public:
    /// One that makes the same kind of things, with or without a job.
    static Ref<EntityBase> GetNextByCategory(const Ref<EntityBase>&, bool /*mustHaveJob*/, int /*itemId*/) {
        return nullptr;
    }
};

}  // namespace Tolvar::SDK
