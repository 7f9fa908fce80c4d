/*
 * Holds one shared set of fonts, typesetter and glyph atlas, built on first use, and copies
 * changed parts of the atlas to the GPU. Texts are typeset through the setter, which works on the
 * atlas; Picture then uploads what has changed there, so it belongs after typesetting. Reset
 * destroys the whole set, so no reference obtained earlier may be used after it.
 */
#include "engine/canvas/Lettering.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/fonts/FontFace.h"
#include "engine/fonts/GlyphAtlas.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

// The order of the members matters: standard refers to fallback, and setter and picture are built
// from atlas.
struct State {
    FontFace fallback{Lettering::FallbackFont};
    FontFace standard{Lettering::StandardFont, {&fallback}};
    GlyphAtlas atlas;
    TextSetter setter{atlas, standard};
    std::map<std::string, std::unique_ptr<FontFace>> faces;
    Gpu::Texture picture{atlas.Side(), atlas.Side(), {.format = Gpu::PixelFormat::Opacity8}};
};

std::unique_ptr<State>& Kept() {
    static auto* state = new std::unique_ptr<State>;
    return *state;
}

State& The() {
    if (!Kept()) Kept() = std::make_unique<State>();
    return *Kept();
}

}  // namespace

TextSetter& Lettering::Setter() { return The().setter; }

const FontFace& Lettering::Face(const std::string& file) {
    State& state = The();
    if (file.empty() || file == StandardFont) return state.standard;
    // The entry exists before loading starts. If it stays null, later calls find it and return the
    // standard font without another attempt.
    const auto [entry, isNew] = state.faces.try_emplace(file);
    if (isNew) {
        Guard(nullptr, [&] {
            entry->second =
                std::make_unique<FontFace>(file, std::vector<const FontFace*>{&state.standard, &state.fallback});
        });
    }
    return entry->second ? *entry->second : state.standard;
}

const Gpu::Texture& Lettering::Picture() {
    State& state = The();
    const PixelArea changed = state.atlas.TakeChanges();
    if (!changed.IsEmpty()) {
        // The rows run alike in both, so (0, 0) is the same corner.
        Gpu::Pixels pixels(changed.right - changed.left, changed.bottom - changed.top, Gpu::PixelFormat::Opacity8);
        uint8_t* next = pixels.bytes.data();
        for (int row = changed.top; row < changed.bottom; ++row) {
            // The source advances by whole atlas rows, the target is packed. With a side of 512,
            // row 3 and left 10 start at 3 × 512 + 10 = 1546.
            next = std::copy_n(state.atlas.Pixels() + row * state.atlas.Side() + changed.left, pixels.width, next);
        }
        state.picture.Write(pixels, changed.left, changed.top);
    }
    return state.picture;
}

// Asks Kept instead of The, so that the query does not build the fonts.
uint32_t Lettering::Generation() { return Kept() ? Kept()->atlas.Generation() : 0; }

void Lettering::Reset() { Kept() = nullptr; }

}  // namespace Engine
