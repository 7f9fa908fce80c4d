/*
 * Makes the engine's RegisterAllTypes register the types of the item GUI.
 */
#include "engine/types/EveryType.h"

#include "itemgui/Types.h"

void Engine::RegisterAllTypes() { Tolvar::SDK::RegisterItemGuiTypes(); }
