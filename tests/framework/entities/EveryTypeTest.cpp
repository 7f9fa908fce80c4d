/*
 * Gives the engine its hook for registering types by passing on to the entities' registration.
 */
#include "engine/types/EveryType.h"

#include "entities/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterEntityTypes(); }
