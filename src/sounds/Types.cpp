/*
 * Registers the sound event handler and the sound manager as types, after the entity types.
 */
#include "sounds/Types.h"

#include "engine/types/Type.h"
#include "entities/Types.h"
#include "sounds/SoundEventHandler.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

void RegisterSoundsTypes() {
    RegisterEntityTypes();
    Type::Register<SoundEventHandler>();
    Type::Register<SoundManager>();
}

}  // namespace Tolvar::SDK
