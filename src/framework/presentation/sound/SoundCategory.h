#pragma once

#include "core/database/DatabaseSettings.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class AudioObject;

/// What the sounds of one folder have in common: effects, music.
class SoundCategory final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<SoundCategory>& type);

    /// Returns the run-time volume, which the player's settings control.
    float Volume() const { return runtimeVolume; }
    /// Sets the run-time volume, from 0 to 1.
    void SetVolume(float newVolume) const;
    /// Returns the run-time volume multiplied by the designer's.
    float VolumeTotal() const { return volume * runtimeVolume; }
    /// Sets the run-time volume so that the total is as close to `total` as possible.
    void SetVolumeTotal(float total) const { SetVolume(volume > 0 ? total / volume : total); }

    /// Returns the template from which the category's audio objects are created.
    const Ref<AudioObject>& AudioObjectPrefab() const { return audioObjectPrefab; }
    /// Returns whether sounds are started even when their volume is zero.
    bool PlayWithZeroVolume() const { return playWithZeroVolume; }
    /// Returns whether the objects of ended sounds are reused for new ones.
    bool UsePooledSoundObjects() const { return usePooledSoundObjects; }
    /// Returns whether cross-fades keep the total power constant.
    bool EqualPowerCrossfade() const { return equalPowerCrossfade; }

private:
    float volume = 1;
    mutable float runtimeVolume = 1;  // mutable because records refer to their folder settings as const
    bool playWithZeroVolume = false;
    bool usePooledSoundObjects = true;
    bool equalPowerCrossfade = false;
    Ref<AudioObject> audioObjectPrefab;
};

}  // namespace Tolvar::SDK
