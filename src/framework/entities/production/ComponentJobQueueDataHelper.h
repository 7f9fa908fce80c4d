#pragma once

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;

/// Chooses the producer to show after the player has finished with another one.
/// TODO(production): Placeholder; always returns null.
class ComponentJobQueueDataHelper {
public:
    /// Returns the next producer of the same category, optionally only one that has a job.
    static Ref<EntityBase> GetNextByCategory(const Ref<EntityBase>&, bool /*mustHaveJob*/, int /*itemId*/) {
        return nullptr;
    }
};

}  // namespace Tolvar::SDK
