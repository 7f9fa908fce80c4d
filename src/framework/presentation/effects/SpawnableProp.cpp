/*
 * Raises a one-time event and returns the object to its pool if it has one, either on a direct
 * call or once DurationRoutine has finished.
 */
#include "presentation/effects/SpawnableProp.h"

namespace Tolvar::SDK {

void SpawnableProp::Describe(TypeBuilder<SpawnableProp>& type) {
    type.Name("Tolvar.SDK.SpawnableProp").Base<Component>().Operation("Despawn", &SpawnableProp::Despawn);
}

void SpawnableProp::Despawn() {
    onDespawn.RaiseOnce();
    if (pool) pool->Return(GetObject());
}

Routine<> SpawnableProp::ExpireRoutine() {
    co_await DurationRoutine();
    Despawn();
}

Routine<> SpawnableProp::DurationRoutine() { co_await Frame(); }

}  // namespace Tolvar::SDK
