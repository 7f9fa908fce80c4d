#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/pools/Pool.h"

namespace Tolvar::SDK {

/// A pooled object that can send itself back.
class SpawnableProp : public Component, public Pooled {
public:
    static void Describe(TypeBuilder<SpawnableProp>& type);

    virtual void Despawn();
    /// Despawns it when its duration is over.
    Routine<> ExpireRoutine();
    /// Heard by the next Despawn alone.
    Event<> onDespawn;

    void OnTaken(Pool& newPool) override { pool = &newPool; }

protected:
    /// One frame, unless an heir lasts longer.
    virtual Routine<> DurationRoutine();

private:
    Ref<Pool> pool;
};

}  // namespace Tolvar::SDK
