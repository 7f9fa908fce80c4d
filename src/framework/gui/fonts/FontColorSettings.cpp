/*
 * Binds the seven colours to the names under which the content stores them, so a name here,
 * including the spelling "standart", has to change together with the data.
 */
#include "gui/fonts/FontColorSettings.h"

namespace Tolvar::SDK {

void FontColorSettings::Describe(TypeBuilder<FontColorSettings>& type) {
    type.Name("FontColorSettings")
        .Base<Asset>()
        .Field("goodColor", &FontColorSettings::goodColor)
        .Field("goodOutlineColor", &FontColorSettings::goodOutlineColor)
        .Field("badColor", &FontColorSettings::badColor)
        .Field("badOutlineColor", &FontColorSettings::badOutlineColor)
        .Field("standartColor", &FontColorSettings::standartColor)
        .Field("standartOutlineColor", &FontColorSettings::standartOutlineColor)
        .Field("warningColor", &FontColorSettings::warningColor);
}

}  // namespace Tolvar::SDK
