/*
 * Registers the designer's fields of a sound category and keeps its run-time volume, which is not
 * among them, between 0 and 1.
 */
#include "presentation/sound/SoundCategory.h"

#include "engine/math/Math.h"
#include "presentation/sound/AudioObject.h"

namespace Tolvar::SDK {

void SoundCategory::Describe(TypeBuilder<SoundCategory>& type) {
    type.Name("Tolvar.SDK.SoundDatabase.CategorySettings")
        .Base<DatabaseSettings>()
        .Field("volume", &SoundCategory::volume)
        .Field("PlayWithZeroVolume", &SoundCategory::playWithZeroVolume)
        .Field("UsePooledSoundObjects", &SoundCategory::usePooledSoundObjects)
        .Field("EqualPowerCrossfade", &SoundCategory::equalPowerCrossfade)
        .Field("AudioObjectPrefab", &SoundCategory::audioObjectPrefab);
}

void SoundCategory::SetVolume(float newVolume) const { runtimeVolume = Clamp01(newVolume); }

}  // namespace Tolvar::SDK
