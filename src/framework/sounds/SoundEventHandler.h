#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AudioObject;

/// Plays and stops sounds in response to events wired up in data files, such as button clicks.
class SoundEventHandler final : public Component {
public:
    static void Describe(TypeBuilder<SoundEventHandler>& type);

    void playSound(std::string_view soundID);
    /// Fades the sound out over `fade` seconds; 0 uses the sound's own fade-out time.
    void stopSound(float fade);

private:
    Ref<AudioObject> player;
    bool preventOverlap = true;    // Stop the previous sound before playing a new one.
    bool remainOnDestroy = false;  // Let the sound finish even if this object is disabled.
};

}  // namespace Tolvar::SDK
