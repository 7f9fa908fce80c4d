#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/pools/Pool.h"

namespace Tolvar::SDK {

/// A pooled object that can return itself to its pool.
class SpawnableProp : public Component, public Pooled {
public:
    static void Describe(TypeBuilder<SpawnableProp>& type);

    virtual void Despawn();
    /// Despawns it when its duration is over.
    Routine<> ExpireRoutine();
    /// Raised by the next Despawn, which then clears the handlers.
    Event<> onDespawn;

    void OnTaken(Pool& newPool) override { pool = &newPool; }

protected:
    /// Waits for the object's lifetime, one frame by default.
    virtual Routine<> DurationRoutine();

private:
    Ref<Pool> pool;
};

}  // namespace Tolvar::SDK
