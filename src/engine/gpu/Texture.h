#pragma once

#include "engine/gpu/Handle.h"
#include "engine/gpu/Pixels.h"
#include "engine/math/Math.h"

namespace Engine::Gpu {

enum class Filter : uint8_t { Linear, Nearest };
enum class Wrap : uint8_t { Clamp, Repeat };

struct TextureOptions {
    PixelFormat format = PixelFormat::Rgba8;
    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Clamp;
    bool mipmaps = false;       // smaller copies: for what is drawn at less than its size
    bool premultiplied = true;  // false: the four channels are independent numbers, as in a control texture
};

/// A picture on the graphics card, to draw with and, through a `Pass`, to draw into.
///
/// The card holds colours multiplied by their opacity, so that edges blend without dark fringes at every size; what is
/// written and read is not premultiplied.
class Texture {
public:
    Texture() = default;
    /// Transparent all over, or black without an opacity channel.
    Texture(int width, int height, const TextureOptions& options = {});
    /// With the format of the pixels.
    explicit Texture(const Pixels& pixels, const TextureOptions& options = {});

    /// A single white pixel.
    static const Texture& White();

    int Width() const { return width; }
    int Height() const { return height; }
    PixelFormat Format() const { return options.format; }
    bool Premultiplied() const { return options.premultiplied; }
    /// The whole of it in pixels, as a place to draw to.
    Rectangle Area() const { return {{}, {static_cast<float>(width), static_cast<float>(height)}}; }

    void Fill(Color color);
    /// Replaces the part that starts at (x, y); throws when the pixels don't fit in there.
    void Write(const Pixels& pixels, int x = 0, int y = 0);
    /// Transparent pixels when there is no graphics card. Waits for the card to finish: not for every frame.
    Pixels Read() const;

    /// The card's number for drawing with this texture, its smaller copies up to date; 0 without a card.
    unsigned Source() const;
    /// The card's number for drawing into it.
    unsigned Target();

private:
    void Create();
    unsigned Framebuffer() const;

    int width = 0, height = 0;
    TextureOptions options;
    Handle texture;
    mutable Handle framebuffer;
    mutable bool mipmapsStale = false;
};

}  // namespace Engine::Gpu
