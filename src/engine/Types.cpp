/*
 * Gathers the registration of the engine's modules into one call. Each module lists its own
 * classes in its own function, so a new class belongs there, while a new module needs its header
 * and a call here.
 */
#include "engine/Types.h"

#include "engine/animation/Types.h"
#include "engine/assets/Types.h"
#include "engine/canvas/Types.h"
#include "engine/canvas/widgets/Types.h"
#include "engine/drawing/Types.h"
#include "engine/graphs/Types.h"
#include "engine/navigation/Types.h"
#include "engine/particles/Types.h"
#include "engine/physics/Types.h"
#include "engine/pools/Types.h"
#include "engine/scene/Types.h"
#include "engine/sound/Types.h"
#include "engine/tiles/Types.h"

namespace Engine {

void RegisterEngineTypes() {
    RegisterSceneTypes();
    RegisterAssetTypes();
    RegisterDrawingTypes();
    RegisterTileTypes();
    RegisterAnimationTypes();
    RegisterPhysicsTypes();
    RegisterNavigationTypes();
    RegisterParticleTypes();
    RegisterCanvasTypes();
    RegisterWidgetTypes();
    RegisterPoolTypes();
    RegisterSoundTypes();
    RegisterGraphTypes();
}

}  // namespace Engine
