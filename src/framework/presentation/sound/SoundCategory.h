#pragma once

#include "core/database/DatabaseSettings.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class AudioObject;

/// What the sounds of one folder have in common: effects, music.
class SoundCategory final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<SoundCategory>& type);

    /// As set while the game runs: the player's switches turn categories up and down.
    float Volume() const { return runtimeVolume; }
    /// From 0 to 1.
    void SetVolume(float newVolume) const;
    /// What designers gave, too.
    float VolumeTotal() const { return volume * runtimeVolume; }

    /// What its sounds are made from.
    const Ref<AudioObject>& AudioObjectPrefab() const { return audioObjectPrefab; }
    /// Also while nobody could hear it.
    bool PlayWithZeroVolume() const { return playWithZeroVolume; }
    /// One sound fades out while another fades in, and together they stay as loud.
    bool EqualPowerCrossfade() const { return equalPowerCrossfade; }

private:
    float volume = 1;
    mutable float runtimeVolume = 1;  // the only thing of a folder that changes: its sounds see it as constant
    bool playWithZeroVolume = false;
    bool equalPowerCrossfade = false;
    Ref<AudioObject> audioObjectPrefab;
};

}  // namespace Tolvar::SDK
