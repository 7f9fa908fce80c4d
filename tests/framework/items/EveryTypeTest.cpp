/*
 * Implements the engine's type registration hook by calling RegisterItemTypes.
 */
#include "engine/types/EveryType.h"

#include "items/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterItemTypes(); }
