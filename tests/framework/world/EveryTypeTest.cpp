/*
 * Has the engine's registration of types call the one for world types.
 */
#include "engine/types/EveryType.h"

#include "world/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterWorldTypes(); }
