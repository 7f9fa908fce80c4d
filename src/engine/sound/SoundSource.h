#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/Voice.h"

namespace Engine {

/// Plays a clip from the place of its object. It falls silent when it is switched off.
class SoundSource final : public Component {
public:
    static void Describe(TypeBuilder<SoundSource>& type);

    /// All else that a source can do is the voice's.
    Voice& GetVoice() { return voice; }
    void Play();
    void Stop() { voice.Stop(); }

    void OnFilled() override;
    void OnEnable() override;
    void OnViewUpdate() override;
    void OnDisable() override { Stop(); }

private:
    Voice voice;
    VoiceSettings settings;  // as designed
    Ref<SoundClip> clip;
    Ref<SoundGroup> group;
    bool playOnEnable = true;
};

}  // namespace Engine
