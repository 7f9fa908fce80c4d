/*
 * Makes the engine's hook for registering types register the hud's.
 */
#include "engine/types/EveryType.h"

#include "hud/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterHudTypes(); }
