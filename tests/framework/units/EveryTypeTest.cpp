/*
 * Registers the unit types when the engine asks for its types.
 */
#include "engine/types/EveryType.h"

#include "units/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterUnitTypes(); }
