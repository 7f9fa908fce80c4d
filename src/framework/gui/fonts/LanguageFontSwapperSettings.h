#pragma once

#include <vector>

#include "core/config/DataManager.h"
#include "core/localisation/LanguageCode.h"

namespace Engine {
class Font;
}

namespace Tolvar::SDK {

/// Replacement fonts for languages whose letters the usual fonts lack. Loaded from the content
/// "LanguageFontSwapperSettings".
class LanguageFontSwapperSettings final : public Settings<LanguageFontSwapperSettings> {
public:
    static void Describe(TypeBuilder<LanguageFontSwapperSettings>& type);

    struct SwapTarget {
        static void Describe(TypeBuilder<SwapTarget>& type);

        Ref<Font> Source, Target;  // null means the default font
        float fontResize = -1;     // font size multiplier; used if above 0
        float spacingResize = 1;   // line spacing multiplier
        bool enrichText = false;
    };
    struct SwapInfo {
        static void Describe(TypeBuilder<SwapInfo>& type);

        LanguageCode Code = LanguageCode::N;
        std::vector<SwapTarget> Swaps;  // for duplicate fonts, the last entry wins
    };

    /// Returns null if the language needs no replacements.
    static const SwapInfo* GetInfo(LanguageCode code);

private:
    std::vector<SwapInfo> swappers;
};

}  // namespace Tolvar::SDK
