/*
 * Supplies the engine's type registration hook with the player types.
 */
#include "engine/types/EveryType.h"

#include "player/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterPlayerTypes(); }
