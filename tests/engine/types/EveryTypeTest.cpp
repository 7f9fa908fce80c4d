/*
 * Makes the registration of all types cover the engine's own.
 */
#include "engine/types/EveryType.h"

#include "engine/Types.h"

void Engine::RegisterAllTypes() { RegisterEngineTypes(); }
