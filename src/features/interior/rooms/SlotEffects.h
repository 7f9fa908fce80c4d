#pragma once

#include "core/extensions/Materials.h"
#include "engine/math/Math.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// The settings of the effects that highlight a part of a room or introduce its new look.
struct SlotEffects {
    struct Settings {
        float duration = 0.1f, cycleDelay = 0.1f;  // seconds
        bool useColors = true;
        Color startColor{0, 0, 0, 1}, endColor{0.37f, 0.37f, 0.37f, 1};
        SpriteMode mode = SpriteMode::Additive;
        bool useSize = true;
        Vec2 size{1, 1};
        bool useSlide = true;
        Vec2 slide{0, 0};

        static void Describe(TypeBuilder<Settings>& type);
    };
    struct AppearEffect {
        std::string name;
        std::vector<Settings> effectOrder;

        /// Returns the total time in seconds, including a short gap after each step.
        float duration() const;
        static void Describe(TypeBuilder<AppearEffect>& type);
    };

    Settings cleanPreview, buildPreview;
    std::vector<AppearEffect> appearEffects;

    static void Describe(TypeBuilder<SlotEffects>& type);
};

}  // namespace Tolvar::SDK
