/*
 * Describes the table of replacement fonts to the loader and searches it by language. The table
 * has two levels: an entry for each language, and in it the swaps from one font to another.
 */
#include "gui/fonts/LanguageFontSwapperSettings.h"

#include <algorithm>

#include "engine/canvas/Font.h"

namespace Tolvar::SDK {

void LanguageFontSwapperSettings::Describe(TypeBuilder<LanguageFontSwapperSettings>& type) {
    type.Name("LanguageFontSwapperSettings").Base<Asset>().Field("swappers", &LanguageFontSwapperSettings::swappers);
}

void LanguageFontSwapperSettings::SwapInfo::Describe(TypeBuilder<SwapInfo>& type) {
    type.Name("LanguageFontSwapperSettings.SwapInfo").Field("Code", &SwapInfo::Code).Field("Swaps", &SwapInfo::Swaps);
}

void LanguageFontSwapperSettings::SwapTarget::Describe(TypeBuilder<SwapTarget>& type) {
    type.Name("LanguageFontSwapperSettings.SwapTarget")
        .Field("Source", &SwapTarget::Source)
        .Field("Target", &SwapTarget::Target)
        .Field("fontResize", &SwapTarget::fontResize)
        .Field("spacingResize", &SwapTarget::spacingResize)
        .Field("enrichText", &SwapTarget::enrichText);
}

// If a language is listed twice, the first entry counts, unlike the swaps inside an entry. The
// pointer leads into the shared instance's vector, so it is valid only as long as that vector
// isn't changed.
const LanguageFontSwapperSettings::SwapInfo* LanguageFontSwapperSettings::GetInfo(LanguageCode code) {
    const std::vector<SwapInfo>& swappers = Instance().swappers;
    const auto found = std::ranges::find(swappers, code, &SwapInfo::Code);
    return found != swappers.end() ? &*found : nullptr;
}

}  // namespace Tolvar::SDK
