#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Sets how dark it is for all `NightLight` components. Animate `share` from 0 (day) to 1 (night). Disabling the
/// component brings back the day. It doesn't draw anything: to darken the view, use a sprite that multiplies the
/// colours below it.
class Darkness final : public Component {
public:
    static void Describe(TypeBuilder<Darkness>& type);
    static void Reset() { current = 0; }

    static StaticEvent<float> OnChanged;
    static float Current() { return current; }

    void OnLateUpdate() override { Set(share); }
    void OnDisable() override { Set(0); }

private:
    static void Set(float darkness);

    static inline float current = 0;

    float share = 0;
};

/// Shows the sprite on its object only when it is dark, such as the light of a lamp or a lit window. As the evening
/// comes, the lights of a scene go on one after another.
class NightLight final : public Component {
public:
    static void Describe(TypeBuilder<NightLight>& type) { type.Base<Component>(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Follow(float darkness);

    Ref<SpriteView> light;
};

}  // namespace Tolvar::SDK
