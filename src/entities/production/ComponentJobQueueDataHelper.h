#pragma once

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;

class ComponentJobQueueDataHelper {
public:
    /// Another producer of the same kind of things, with or without a job, to show after this one.
    static Ref<EntityBase> GetNextByCategory(const Ref<EntityBase>&, bool /*mustHaveJob*/, int /*itemId*/) {
        return nullptr;
    }
};

}  // namespace Tolvar::SDK
