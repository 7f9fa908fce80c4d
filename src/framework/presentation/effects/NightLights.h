#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Tells the night lights how dark it is while it is enabled. Animate `share` from 0, the day, to 1, the night. The
/// colour of the night is the designer's: usually a sprite over the whole view that multiplies what lies below it.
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
