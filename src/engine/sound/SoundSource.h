#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/Voice.h"

namespace Engine {

/// Plays a clip at its object's position. It stops when it is disabled.
class SoundSource final : public Component {
public:
    static void Describe(TypeBuilder<SoundSource>& type);

    /// Returns the voice, which offers all other controls.
    Voice& GetVoice() { return voice; }
    void Play();
    void Stop() { voice.Stop(); }

    void OnFilled() override;
    void OnEnable() override;
    void OnViewUpdate() override;
    void OnDisable() override { Stop(); }

private:
    Voice voice;
    VoiceSettings settings;  // as set in the content file
    Ref<SoundClip> clip;
    Ref<SoundGroup> group;
    bool playOnEnable = true;
};

}  // namespace Engine
