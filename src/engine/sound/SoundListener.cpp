/*
 * Passes its object's world position and rotation to the current sound device on each view update,
 * and removes the listener when disabled.
 */
#include "engine/sound/SoundListener.h"

#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundDevice.h"

namespace Engine {

void SoundListener::Describe(TypeBuilder<SoundListener>& type) { type.Name("SoundListener").Base<Component>(); }

void SoundListener::OnViewUpdate() {
    SoundDevice::Current().listener = Listener{GetObject().Position(), GetObject().Rotation()};
}

void SoundListener::OnDisable() { SoundDevice::Current().listener.reset(); }

}  // namespace Engine
