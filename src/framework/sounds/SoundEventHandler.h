#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AudioObject;

/// Lets buttons and other designer events be heard.
class SoundEventHandler final : public Component {
public:
    static void Describe(TypeBuilder<SoundEventHandler>& type);

    void playSound(std::string_view soundID);
    /// With 0, it takes as long as the sound's own fade-out.
    void stopSound(float fade);

private:
    Ref<AudioObject> player;
    bool preventOverlap = true;    // the sound before ends
    bool remainOnDestroy = false;  // it is heard to its end, also when this object goes off
};

}  // namespace Tolvar::SDK
