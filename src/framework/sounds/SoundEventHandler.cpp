/*
 * Starts sounds at its object's position and remembers the latest one, which is the only one
 * stopSound can reach.
 */
#include "sounds/SoundEventHandler.h"

#include "engine/scene/SceneObject.h"
#include "presentation/sound/AudioObject.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

void SoundEventHandler::Describe(TypeBuilder<SoundEventHandler>& type) {
    type.Name("Tolvar.SDK.SoundEventHandler")
        .Base<Component>()
        .Field("preventOverlap", &SoundEventHandler::preventOverlap)
        .Field("remainOnDestroy", &SoundEventHandler::remainOnDestroy)
        .Operation("playSound", &SoundEventHandler::playSound)
        .Operation("stopSound", &SoundEventHandler::stopSound)
        .Operation("stopPermanent", &SoundEventHandler::stopSound);
}

void SoundEventHandler::playSound(std::string_view soundID) {
    if (!SoundManager::sfx()) return;
    // Without a parent, the sound isn't attached to this object.
    SceneObject* const parent = remainOnDestroy ? nullptr : &GetObject();
    const Ref<AudioObject> next = Sound::Play(soundID, {.position = GetObject().Position(), .parent = parent});
    if (!next) return;
    // The old sound stops only once the new one exists, so a failed Play leaves it running.
    if (preventOverlap) stopSound(0);
    player = next;
}

void SoundEventHandler::stopSound(float fade) {
    // Zero and negative fades are both passed on as -1.
    if (player) player->Stop(fade > 0 ? fade : -1);
    player = nullptr;
}

}  // namespace Tolvar::SDK
