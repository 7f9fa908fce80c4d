#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class SceneObject;
}

namespace Tolvar::SDK {

/// Requests particle effects through an event, so that callers don't depend on the implementation.
class Effects {
public:
    static StaticEvent<Vec3, std::string_view> OnEffectRequested;
    static StaticEvent<Ref<SceneObject>(Vec3, std::string_view)> OnPuffRequested;

    static void Play(Vec3 position, std::string_view effect = "Puff") { OnEffectRequested.Raise(position, effect); }
    /// Like Play, but returns the effect's object, which goes back to its pool by itself. In a scene without the pool
    /// "particles" it silently returns null.
    static Ref<SceneObject> PlayPuff(Vec3 position, std::string_view effect = "Puff") {
        return OnPuffRequested.Last(nullptr, position, effect);
    }
};

}  // namespace Tolvar::SDK
