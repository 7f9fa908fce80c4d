#pragma once

#include <string>

#include "engine/fonts/TextSetter.h"
#include "engine/gpu/Texture.h"

namespace Engine {

/// What all texts share: fonts, the setter, and the picture with their letters.
class Lettering {
public:
    /// The font of texts that name none, and the stand-in for letters that others lack.
    static constexpr char StandardFont[] = "Comfortaa-Bold.ttf", FallbackFont[] = "DejaVuSans-Bold.ttf";

    static TextSetter& Setter();
    /// A font file, read when first asked for. A missing one is logged once; the standard one takes its place.
    static const FontFace& Face(const std::string& file);
    /// With every letter that has been set so far.
    static const Gpu::Texture& Picture();
    /// Grows when the picture was full and began afresh: texts set before that are to be set again. 0 before any text.
    static uint32_t Generation();
    static void Reset();
};

}  // namespace Engine
