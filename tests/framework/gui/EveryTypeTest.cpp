/*
 * Implements the engine's type registration hook by registering the GUI types.
 */
#include "engine/types/EveryType.h"

#include "gui/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterGuiTypes(); }
