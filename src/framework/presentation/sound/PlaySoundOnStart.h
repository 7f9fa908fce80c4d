#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AudioObject;

/// Lets an object be heard when it comes and goes.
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

/// Starts a piece of music, heard alike everywhere.
class PlayMusicOnStart final : public Component {
public:
    static void Describe(TypeBuilder<PlayMusicOnStart>& type);

    void OnStart() override;

private:
    std::string audioID;
};

}  // namespace Tolvar::SDK
