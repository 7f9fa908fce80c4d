/*
 * Describes the shared volume control to the type system.
 */
#include "engine/sound/SoundGroup.h"

namespace Engine {

void SoundGroup::Describe(TypeBuilder<SoundGroup>& type) {
    type.Name("SoundGroup").Base<Asset>().Field("volume", &SoundGroup::volume);
}

}  // namespace Engine
