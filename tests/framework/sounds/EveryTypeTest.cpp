/*
 * Registers the sound types when the engine asks for its types.
 */
#include "engine/types/EveryType.h"

#include "sounds/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterSoundsTypes(); }
