#include "engine/canvas/Lettering.h"

#include <map>
#include <memory>

#include "engine/fonts/FontFace.h"
#include "engine/fonts/GlyphAtlas.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

struct State {
    FontFace fallback{Lettering::FallbackFont};
    FontFace standard{Lettering::StandardFont, {&fallback}};
    GlyphAtlas atlas;
    TextSetter setter{atlas, standard};
    std::map<std::string, std::unique_ptr<FontFace>> faces;
    Gpu::Texture picture{atlas.Side(), atlas.Side()};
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
        // White with the letters as opacity; the rows run alike, so (0, 0) is the same corner in both.
        Gpu::Pixels pixels(changed.right - changed.left, changed.bottom - changed.top);
        const uint8_t* grey = state.atlas.Pixels();
        size_t next = 0;
        for (int row = changed.top; row < changed.bottom; ++row) {
            for (int column = changed.left; column < changed.right; ++column) {
                for (int channel = 0; channel < 3; ++channel) pixels.bytes[next++] = 255;
                pixels.bytes[next++] = grey[row * state.atlas.Side() + column];
            }
        }
        state.picture.Write(pixels, changed.left, changed.top);
    }
    return state.picture;
}

uint32_t Lettering::Generation() { return Kept() ? Kept()->atlas.Generation() : 0; }

void Lettering::Reset() { Kept() = nullptr; }

}  // namespace Engine
