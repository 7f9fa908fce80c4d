#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// Requests particle effects through an event, so that callers don't depend on the implementation.
class Effects {
public:
    static StaticEvent<Vec3, std::string_view> OnEffectRequested;

    static void Play(Vec3 position, std::string_view effect = "Puff") { OnEffectRequested.Raise(position, effect); }
};

}  // namespace Tolvar::SDK
