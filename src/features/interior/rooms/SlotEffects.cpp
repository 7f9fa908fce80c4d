/*
 * Describes the slot effect settings to the type system and works out how long a whole appear
 * effect lasts.
 */
#include "interior/rooms/SlotEffects.h"

namespace Tolvar::SDK {

void SlotEffects::Settings::Describe(TypeBuilder<Settings>& type) {
    type.Field("duration", &Settings::duration)
        .Field("cycleDelay", &Settings::cycleDelay)
        .Field("useColors", &Settings::useColors)
        .Field("startColor", &Settings::startColor)
        .Field("endColor", &Settings::endColor)
        .Field("mode", &Settings::mode)
        .Field("useSize", &Settings::useSize)
        .Field("size", &Settings::size)
        .Field("useSlide", &Settings::useSlide)
        .Field("slide", &Settings::slide);
}

void SlotEffects::AppearEffect::Describe(TypeBuilder<AppearEffect>& type) {
    type.Field("name", &AppearEffect::name).Field("effectOrder", &AppearEffect::effectOrder);
}

void SlotEffects::Describe(TypeBuilder<SlotEffects>& type) {
    type.Field("cleanPreview", &SlotEffects::cleanPreview)
        .Field("buildPreview", &SlotEffects::buildPreview)
        .Field("appearEffects", &SlotEffects::appearEffects);
}

// Each step adds its duration plus a gap of 0.01, the last one included: steps of 0.1 and 0.2 give
// 0.11 + 0.21 = 0.32. An effect without steps lasts 0. cycleDelay isn't counted.
float SlotEffects::AppearEffect::duration() const {
    float total = 0;
    for (const Settings& step : effectOrder) total += step.duration + 0.01f;
    return total;
}

}  // namespace Tolvar::SDK
