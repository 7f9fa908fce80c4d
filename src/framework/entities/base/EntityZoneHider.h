#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// Covers a part of the map that the player can't use yet. It ignores taps.
class EntityZoneHider final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityZoneHider>& type);

    /// Destroys the entity if `isDone` is true.
    void Suicide(bool isDone) {
        if (isDone) Destroy();
    }

protected:
    void Init() override;
};

}  // namespace Tolvar::SDK
