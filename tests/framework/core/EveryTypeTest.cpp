/*
 * Supplies the engine's type registration with the core types alone.
 */
#include "engine/types/EveryType.h"

#include "core/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterCoreTypes(); }
