/*
 * Registers the component, action and track classes of the sound code with the type system, after
 * the entity types. A new class here needs its own line.
 */
#include "sounds/Types.h"

#include "engine/types/Type.h"
#include "entities/Types.h"
#include "sounds/SoundEventHandler.h"
#include "sounds/SoundManager.h"
#include "sounds/SoundPlay.h"
#include "sounds/SoundTracks.h"

namespace Tolvar::SDK {

void RegisterSoundsTypes() {
    RegisterEntityTypes();
    Type::Register<AudioFXTrack>();
    Type::Register<SoundEventHandler>();
    Type::Register<SoundManager>();
    Type::Register<SoundPlay>();
    Type::Register<TimelineBGMVolumeTrack>();
}

}  // namespace Tolvar::SDK
