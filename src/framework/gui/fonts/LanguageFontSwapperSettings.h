#pragma once

#include <vector>

#include "core/config/DataManager.h"
#include "core/localisation/LanguageCode.h"

namespace Engine {
class Font;
}

namespace Tolvar::SDK {

/// Which fonts give way to which others in a language whose letters they lack. Content "LanguageFontSwapperSettings".
class LanguageFontSwapperSettings final : public Settings<LanguageFontSwapperSettings> {
public:
    static void Describe(TypeBuilder<LanguageFontSwapperSettings>& type);

    struct SwapTarget {
        static void Describe(TypeBuilder<SwapTarget>& type);

        Ref<Font> Source, Target;  // none: the standard font
        float fontResize = -1;     // above 0, texts get so many times their size
        float spacingResize = 1;   // and their lines so many times their distance
        bool enrichText = false;
    };
    struct SwapInfo {
        static void Describe(TypeBuilder<SwapInfo>& type);

        LanguageCode Code = LanguageCode::N;
        std::vector<SwapTarget> Swaps;  // of two for the same font, the last one counts
    };

    /// Null for a language that needs nothing.
    static const SwapInfo* GetInfo(LanguageCode code);

private:
    std::vector<SwapInfo> swappers;
};

}  // namespace Tolvar::SDK
