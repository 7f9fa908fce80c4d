#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/canvas/Font.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Rasterises the common characters of the listed fonts when the scene starts, so that the first texts don't stall a
/// frame. Each font gets one character per frame, and the fonts start one second apart. Put it on or below the canvas
/// whose texts it prepares, because glyphs depend on the canvas's scale.
class FontPrecache final : public Component {
public:
    static void Describe(TypeBuilder<FontPrecache>& type);

    struct CacheFont {
        static void Describe(TypeBuilder<CacheFont>& type);

        Ref<Font> theFont;  // Null means the standard font.
        float size = 24;
        bool bold = false, italic = false;
    };

    void OnStart() override;

private:
    Routine<> CacheAll();
    Routine<> Cache(CacheFont font);

    std::vector<CacheFont> fontsUsed;
};

}  // namespace Tolvar::SDK
