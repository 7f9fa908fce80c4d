#pragma once

#include <memory>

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
    bool mipmaps = false;       // for textures drawn smaller than their size
    bool premultiplied = true;  // false: the four channels are independent numbers, as in a control texture
};

/// A picture on the graphics card, to draw with and, through a `Pass`, to draw into.
///
/// The GPU stores premultiplied alpha, so that edges blend without dark fringes at any size. Pixels that are written or
/// read are not premultiplied.
class Texture {
public:
    Texture() = default;
    /// Creates a transparent texture, or a black one if the format has no alpha.
    Texture(int width, int height, const TextureOptions& options = {});
    /// Creates a texture from `pixels`, in their format.
    explicit Texture(const Pixels& pixels, const TextureOptions& options = {});

    /// Creates a texture from a picture file. It is decoded on another thread and sent to the GPU by `SendNext`, or
    /// else at its first use, which waits for it. While nothing is rasterised, decoding is put off until the first use.
    /// Throws if the file's header is damaged; other damage is logged.
    static Texture FromFile(std::vector<uint8_t> file, const TextureOptions& options);
    /// Sends one decoded picture to the GPU, if there is one. Called once per frame, so that no frame has to send many.
    static void SendNext();

    /// A single white pixel.
    static const Texture& White();

    int Width() const { return width; }
    int Height() const { return height; }
    /// Returns false for a default-constructed texture, and for all textures if there is no GPU.
    bool IsOnCard() const { return texture.Id() != 0; }
    PixelFormat Format() const { return options.format; }
    bool Premultiplied() const { return options.premultiplied; }
    /// Returns the whole texture as a rectangle in pixels.
    Rectangle Area() const { return {{}, {static_cast<float>(width), static_cast<float>(height)}}; }

    void Fill(Color color);
    /// Replaces the part that starts at (x, y); throws when the pixels don't fit in there.
    void Write(const Pixels& pixels, int x = 0, int y = 0);
    /// Reads the pixels back; they are transparent without a GPU. This stalls the GPU, so don't call it every frame.
    Pixels Read() const;

    /// Updates the mipmaps and returns the GPU id for sampling, or 0 without a GPU.
    unsigned Source() const;
    /// Returns the id of the framebuffer for drawing into this texture.
    unsigned Target();

private:
    struct Arrival;

    void Create();
    void FinishDecoding() const;
    unsigned Framebuffer() const;

    int width = 0, height = 0;
    TextureOptions options;
    Handle texture;
    mutable Handle framebuffer;
    mutable std::shared_ptr<Arrival> arrival;  // until the picture of a file has been sent
    mutable bool mipmapsStale = false;
};

}  // namespace Engine::Gpu
