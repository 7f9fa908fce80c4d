#include "engine/types/EveryType.h"

#include "core/Types.h"
#include "engine/Types.h"
#include "entities/Types.h"
#include "gui/Types.h"
#include "hud/Types.h"
#include "itemgui/Types.h"
#include "items/Types.h"
#include "player/Types.h"
#include "presentation/Types.h"
#include "units/Types.h"
#include "world/Types.h"

void Engine::RegisterAllTypes() {
    RegisterEngineTypes();
    Tolvar::SDK::RegisterCoreTypes();
    Tolvar::SDK::RegisterPresentationTypes();
    Tolvar::SDK::RegisterPlayerTypes();
    Tolvar::SDK::RegisterItemTypes();
    Tolvar::SDK::RegisterGuiTypes();
    Tolvar::SDK::RegisterWorldTypes();
    Tolvar::SDK::RegisterEntityTypes();
    Tolvar::SDK::RegisterUnitTypes();
    Tolvar::SDK::RegisterHudTypes();
    Tolvar::SDK::RegisterItemGuiTypes();
}
