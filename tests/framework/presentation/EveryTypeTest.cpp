/*
 * Registers the presentation types when the engine asks for all types.
 */
#include "engine/types/EveryType.h"

#include "presentation/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterPresentationTypes(); }
