#pragma once

#include <string>

#include "engine/fonts/TextSetter.h"
#include "engine/gpu/Texture.h"

namespace Engine {

/// The resources shared by all texts: fonts, the typesetter and the glyph atlas.
class Lettering {
public:
    /// The default font, and the fallback for characters that other fonts lack.
    static constexpr char StandardFont[] = "Comfortaa-Bold.ttf", FallbackFont[] = "DejaVuSans-Bold.ttf";

    static TextSetter& Setter();
    /// Returns a font, loading it on first use. A missing file is logged once and replaced by the standard font.
    static const FontFace& Face(const std::string& file);
    /// Returns the glyph atlas texture, updated with all glyphs that have been used.
    static const Gpu::Texture& Picture();
    /// Increases whenever the full atlas is cleared; older texts must then be typeset again. It is 0 before any text.
    static uint32_t Generation();
    static void Reset();
};

}  // namespace Engine
