/*
 * Makes clips, groups, sources and listeners known to the type system and ties clip assets to the
 * file endings .ogg and .wav.
 */
#include "engine/sound/Types.h"

#include "engine/assets/Assets.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSource.h"

namespace Engine {

void RegisterSoundTypes() {
    Type::Register<SoundClip>();
    Assets::RegisterFiles<SoundClip>({".ogg", ".wav"});
    Type::Register<SoundGroup>();
    Type::Register<SoundSource>();
    Type::Register<SoundListener>();
}

}  // namespace Engine
