/*
 * Packs glyph pictures into one square texture and remembers them by font, glyph and look. Find
 * answers from the map or draws the glyph and has Keep copy it in. When Keep finds no room, Find
 * returns null, and the caller has to call Clear, which starts a new generation.
 */
#include "engine/fonts/GlyphAtlas.h"

#include <algorithm>

#include "engine/fonts/FontFace.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace Engine {

// The context points into `nodes`, so Clear replaces the whole object. One node per pixel of width
// lets stb pack without rounding widths up.
struct GlyphAtlas::Packing {
    explicit Packing(int side) : nodes(side) { stbrp_init_target(&context, side, side, nodes.data(), side); }

    std::vector<stbrp_node> nodes;
    stbrp_context context;
};

GlyphAtlas::GlyphAtlas(int sideLength) : side(sideLength), pixels(static_cast<size_t>(side) * side) { Clear(); }

GlyphAtlas::~GlyphAtlas() = default;

void GlyphAtlas::Clear() {
    ++generation;
    glyphs.clear();
    // The old pixels may stay, because Keep overwrites the whole rectangle it is given, margin
    // included.
    packing = std::make_unique<Packing>(side);

    static constexpr uint8_t Solid[] = {255, 255, 255, 255, 255, 255, 255, 255, 255};
    Glyph spot;
    // The midpoint of this 3 by 3 block is the centre of its middle pixel, so smooth sampling
    // there meets solid pixels only.
    Keep({.pixels = Solid, .width = 3, .height = 3, .pitch = 3}, spot);
    solidPoint = Lerp(spot.uvStart, spot.uvEnd, 0.5f);
}

const GlyphAtlas::Glyph* GlyphAtlas::Find(const FontFace& face, uint32_t glyph, GlyphLook look) {
    // The lowest four bits hold shift, bold and italic: a shift of 3 in bold gives 1110. Glyph
    // indexes up to 65535 fill bits 4 to 19.
    const uint64_t key = static_cast<uint64_t>(face.Id()) << 40 | static_cast<uint64_t>(look.quarterSize) << 20 |
                         glyph << 4 | look.quarterShift << 2 | look.bold << 1 | look.italic;
    if (const auto known = glyphs.find(key); known != glyphs.end()) return &known->second;

    const GlyphPicture picture = face.Draw(glyph, look);
    Glyph drawn{.width = picture.width, .height = picture.height, .left = picture.left, .top = picture.top};
    // Spaces are remembered without taking room. A failure isn't remembered, so the glyph can be
    // tried again after Clear.
    if (picture.width > 0 && !Keep(picture, drawn)) return nullptr;
    return &glyphs.emplace(key, drawn).first->second;
}

bool GlyphAtlas::Keep(const GlyphPicture& picture, Glyph& glyph) {
    // The empty margin keeps neighbours and former letters out when a letter is drawn enlarged.
    stbrp_rect place{.id = 0, .w = picture.width + 2, .h = picture.height + 2, .x = 0, .y = 0, .was_packed = 0};
    stbrp_pack_rects(&packing->context, &place, 1);
    if (place.was_packed == 0) return false;

    for (int row = 0; row < place.h; ++row) {
        uint8_t* target = &pixels[static_cast<size_t>(place.y + row) * side + place.x];
        std::fill_n(target, place.w, 0);
        if (row == 0 || row == place.h - 1) continue;
        std::copy_n(picture.pixels + (row - 1) * picture.pitch, picture.width, target + 1);
    }
    const PixelArea area{place.x, place.y, place.x + place.w, place.y + place.h};
    changed = changed.IsEmpty() ? area
                                : PixelArea{std::min(changed.left, area.left), std::min(changed.top, area.top),
                                            std::max(changed.right, area.right), std::max(changed.bottom, area.bottom)};
    const float pixel = 1.0f / side;
    glyph.uvStart = Vec2(area.left + 1, area.top + 1) * pixel;
    glyph.uvEnd = Vec2(area.right - 1, area.bottom - 1) * pixel;
    return true;
}

}  // namespace Engine
