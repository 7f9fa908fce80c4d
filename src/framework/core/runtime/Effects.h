#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Asks for a particle effect without knowing who plays it.
class Effects {
public:
    static StaticEvent<Vec3, std::string_view> OnEffectRequested;

    static void Play(Vec3 position, std::string_view effect = "Puff") { OnEffectRequested.Raise(position, effect); }
};

}  // namespace Tolvar::SDK
