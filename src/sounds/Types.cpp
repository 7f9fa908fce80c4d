#include "sounds/Types.h"

#include "engine/types/Type.h"
#include "sounds/SoundEventHandler.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

void RegisterSoundsTypes() {
    Type::Register<SoundEventHandler>();
    Type::Register<SoundManager>();
}

}  // namespace Tolvar::SDK
