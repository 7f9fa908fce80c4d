#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityBuilder;

/// Chooses the producer to show after the player has sped up another one.
class ComponentJobQueueDataHelper {
public:
    /// Returns another construction tent if `entity` is one. Otherwise returns another entity of the same category that
    /// makes products with the tags of `productId`; for an animal, other yards are ignored. May return null.
    static Ref<EntityBase> GetNextByCategory(const Ref<EntityBase>& entity, bool mustHaveJob, int productId);

    /// Returns the first tent whose having a job equals `mustHaveJob`.
    static Ref<EntityBase> GetNext(const std::vector<Ref<EntityBuilder>>& list, bool mustHaveJob);
    /// Returns the first entity that is making `productId`, or else the product with the next higher id, wrapping
    /// around to the lowest. Entities without a job have no product and are never chosen.
    static Ref<EntityBase> GetNext(const std::vector<Ref<EntityBase>>& list, bool mustHaveJob, int productId);
};

}  // namespace Tolvar::SDK
