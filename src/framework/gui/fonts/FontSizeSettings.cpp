/*
 * Snaps the font size of a label to the nearest size that is allowed for its font. The enabled
 * component registers itself as the shared instance, through which other code can reach Normalize.
 */
#include "gui/fonts/FontSizeSettings.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

void FontSizeSettings::Describe(TypeBuilder<FontSizeSettings>& type) {
    type.Name("FontSizeSettings")
        .Base<Component>()
        .Field("Settings", &FontSizeSettings::settings)
        .Operation("Normalize", &FontSizeSettings::Normalize);
}

void FontSizeSettings::Setting::Describe(TypeBuilder<Setting>& type) {
    type.Name("FontSizeSettings.Setting").Field("Font", &Setting::Font).Field("AllowedSizes", &Setting::AllowedSizes);
}

void FontSizeSettings::OnEnable() {
    // The first component to be enabled keeps the place, and only that one clears it in OnDisable.
    if (!instance) instance = this;
}

void FontSizeSettings::OnDisable() {
    if (instance == this) instance = {};
}

const FontSizeSettings::Setting* FontSizeSettings::GetSettings(const Ref<Engine::Font>& font) const {
    const auto found = std::ranges::find(settings, font, &Setting::Font);
    return found != settings.end() ? &*found : nullptr;
}

void FontSizeSettings::Normalize(Label& text) const {
    const Setting* setting = GetSettings(text.GetFont());
    if (setting == nullptr) return;
    const auto distance = [&](int size) { return std::abs(static_cast<float>(size) - text.FontSize()); };
    // On a tie the size listed first wins: 22 becomes 20 if the list is 20, 24. An empty list
    // leaves the size alone, but shrinking is still turned off.
    const auto nearest = std::ranges::min_element(setting->AllowedSizes, {}, distance);
    if (nearest != setting->AllowedSizes.end()) text.SetFontSize(static_cast<float>(*nearest));
    text.SetSmallestFontSize(0);
}

}  // namespace Tolvar::SDK
