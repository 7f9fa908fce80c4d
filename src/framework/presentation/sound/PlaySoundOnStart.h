#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AudioObject;

/// Plays a sound when its object starts, is enabled or is disabled.
class PlaySoundOnStart final : public Component {
public:
    static void Describe(TypeBuilder<PlaySoundOnStart>& type);

    void Play();

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string audioID;
    bool playOnStart = false, playOnEnable = false, playOnDisable = false, stopOnDisable = false;
    Ref<AudioObject> sound;
};

/// Starts a piece of non-positional music.
class PlayMusicOnStart final : public Component {
public:
    static void Describe(TypeBuilder<PlayMusicOnStart>& type);

    void OnStart() override;

private:
    std::string audioID;
};

}  // namespace Tolvar::SDK
