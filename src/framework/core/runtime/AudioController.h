#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Requests sounds by id through events, so that callers don't depend on the sound system.
class AudioController {
public:
    static constexpr std::string_view SoundUITap = "tap";

    struct Request3D {
        std::string_view sound;
        Vec3 position;
        float volume;
    };

    static StaticEvent<std::string_view, float> OnAudioRequested2D;
    static StaticEvent<const Request3D&> OnAudioRequested3D;

    static void Play(std::string_view sound, float volume = 1) { OnAudioRequested2D.Raise(sound, volume); }
    static void Play(std::string_view sound, Vec3 position, float volume = 1) {
        OnAudioRequested3D.Raise({sound, position, volume});
    }
};

}  // namespace Tolvar::SDK
