#include "engine/types/EveryType.h"

#include "core/Types.h"
#include "engine/Types.h"
#include "presentation/Types.h"
#include "sounds/Types.h"

void Engine::RegisterAllTypes() {
    RegisterEngineTypes();
    Tolvar::SDK::RegisterCoreTypes();
    Tolvar::SDK::RegisterPresentationTypes();
    Tolvar::SDK::RegisterSoundsTypes();
}
