/*
 * Manages pictures on the graphics card: creating, filling, writing, reading back and preparing
 * them for drawing. A texture from a file starts as a size and a reserved id; its storage and
 * pixels follow when Source, Framebuffer or Write first needs them, or earlier through SendNext.
 * Other threads may decode, but the GL calls are made by the caller's thread. Changes just mark
 * the mipmaps as stale, and Source renews them before the next use. Without a card the id is 0 and
 * the GL work is skipped, while the size stays known.
 */
#include "engine/gpu/Texture.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <bit>
#include <future>
#include <stdexcept>
#include <string_view>

#include "engine/gpu/Window.h"
#include "engine/log/Log.h"

namespace Engine::Gpu {

namespace {

// `stored` is the sized format of the texture's memory, `given` the order of the channels in the
// bytes that are sent.
struct CardFormat {
    unsigned stored, given;
};

CardFormat FormatOnCard(PixelFormat format) {
    switch (format) {
        case PixelFormat::Opacity8:
            return {GL_R8, GL_RED};
        case PixelFormat::Rgb24:
            return {GL_RGB8, GL_RGB};
        case PixelFormat::Rgba8:
            return {GL_RGBA8, GL_RGBA};
    }
    return {};
}

/// Reserves a texture's id. It takes no memory until `Allocate` is called.
Handle MakeHandle(int width, int height) {
    if (!Handle::HasCard() || width == 0 || height == 0) return {};
    int most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    if (std::max(width, height) > most)
        throw std::runtime_error(
            fmt::format("A texture of {} × {} pixels: this graphics card takes {} at most", width, height, most));
    unsigned id = 0;
    glGenTextures(1, &id);
    return {id, [](unsigned old) { glDeleteTextures(1, &old); }};
}

// Must run once per id, because glTexStorage2D fixes the size and the number of levels for good.
void Allocate(unsigned id, int width, int height, const TextureOptions& options) {
    glBindTexture(GL_TEXTURE_2D, id);
    // Counts the halvings down to one pixel: a longer side of 300 gives 9 levels, 300, 150, 75,
    // 37, 18, 9, 4, 2 and 1.
    const int levels = options.mipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, FormatOnCard(options.format).stored, width, height);
    if (options.format == PixelFormat::Opacity8) {  // premultiplied white
        // All four channels read the one stored byte, so 128 is sampled as about 0.5 in each of
        // them.
        for (const unsigned channel :
             {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    }

    const bool linear = options.filter == Filter::Linear;
    // Trilinear filtering is free on a GPU, but takes a third of the frame in a software renderer.
    const int betweenSizes = Window::Current()->DrawsInSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    const int smaller = linear ? betweenSizes : GL_NEAREST_MIPMAP_NEAREST;
    const int same = linear ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.mipmaps ? smaller : same);
    // Magnifying doesn't involve mipmaps, and GL accepts just the two plain filters here.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, same);
    const int wrap = options.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

/// Sends pixels that are already in the texture's format to the card.
void Upload(unsigned id, const Pixels& pixels, int x, int y) {
    glBindTexture(GL_TEXTURE_2D, id);
    // By default GL expects each row to start at a multiple of 4 bytes. An RGB row of 3 pixels has
    // 9 and is followed directly by the next, which would shift the picture.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, pixels.width, pixels.height, FormatOnCard(pixels.format).given,
                    GL_UNSIGNED_BYTE, pixels.bytes.data());
}

void MakeMipmaps(unsigned id) {
    glBindTexture(GL_TEXTURE_2D, id);
    glGenerateMipmap(GL_TEXTURE_2D);
}

}  // namespace

/// The picture of a file that hasn't been uploaded to the GPU yet.
struct Texture::Arrival {
    Handle texture;  // doesn't own it
    int width, height;
    TextureOptions options;
    std::future<Pixels> pixels;

    // Meant for decoders on other threads; a deferred one doesn't become ready by waiting.
    bool IsDecoded() const { return pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    /// Waits for the decoder if necessary. Later calls do nothing.
    void Send() {
        // Taking the pixels out below leaves the future invalid, which marks the picture as sent.
        if (!pixels.valid() || !texture.Id()) return;
        Allocate(texture.Id(), width, height, options);
        // `get` runs a deferred decoder right here, and it rethrows what the decoder threw, so it
        // is called inside Guard. The storage already exists by then.
        Guard(nullptr, [this] { Upload(texture.Id(), pixels.get(), 0, 0); });
        if (options.mipmaps) MakeMipmaps(texture.Id());
    }

    /// Those that other threads decode, in order of loading.
    static inline std::vector<std::weak_ptr<Arrival>> all;
};

Texture::Texture(int newWidth, int newHeight, const TextureOptions& newOptions)
    : width(std::max(newWidth, 0)), height(std::max(newHeight, 0)), options(newOptions) {
    Create();
    // New storage has undefined content.
    Fill(Transparent);
}

Texture::Texture(const Pixels& pixels, const TextureOptions& newOptions)
    : width(pixels.width), height(pixels.height), options(newOptions) {
    // The pixels decide the format, whatever the options say.
    options.format = pixels.format;
    Create();
    Write(pixels);
}

Texture Texture::FromFile(std::vector<uint8_t> file, const TextureOptions& options) {
    // An unreadable header throws here, whereas damage further on in the file shows when the
    // pixels are sent.
    const Pixels header = Pixels::DecodeHeader(file);
    Texture made;
    made.width = header.width;
    made.height = header.height;
    made.options = options;
    // Has to be the format that decoding will give, because Send uploads the pixels without
    // converting them.
    made.options.format = header.format;
    // Many pictures are loaded long before they are drawn, and some never are, so memory is allocated at the first use.
    made.texture = MakeHandle(made.width, made.height);
    if (!made.texture.Id()) return made;

    const std::launch when = Window::Current()->IsRasterising() ? std::launch::async : std::launch::deferred;
    // The closure takes over the file's bytes, so they live as long as the decoding needs them. A
    // future from an asynchronous std::async waits when it is destroyed, so dropping the texture
    // early can wait for the decoder.
    auto decoding = std::async(when, [bytes = std::move(file), premultiplies = options.premultiplied] {
        return premultiplies ? Pixels::DecodePremultiplied(bytes) : Pixels::Decode(bytes);
    });
    // The handle's empty deleter leaves the id to `made.texture`.
    made.arrival = std::make_shared<Arrival>(Handle(made.texture.Id(), [](unsigned) {}), made.width, made.height,
                                             made.options, std::move(decoding));
    // A deferred picture would never count as decoded in SendNext, so it isn't listed.
    if (when == std::launch::async) Arrival::all.push_back(made.arrival);
    return made;
}

void Texture::SendNext() {
    // Only textures that were never drawn still hold their arrivals.
    std::erase_if(Arrival::all, [](const std::weak_ptr<Arrival>& next) { return next.expired(); });
    // Sends one picture per call at most, which spreads the uploads over many calls. Pictures
    // still being decoded are passed over, so a later one may go first.
    for (auto next = Arrival::all.begin(); next != Arrival::all.end(); ++next) {
        const std::shared_ptr<Arrival> arrival = next->lock();
        if (!arrival->IsDecoded()) continue;
        // Erasing makes `next` invalid, so the loop must end here. `arrival` keeps the picture
        // alive for Send.
        Arrival::all.erase(next);
        return arrival->Send();
    }
}

void Texture::FinishDecoding() const {
    // The member is emptied before sending, so later calls find nothing to do. If SendNext was
    // faster, Send returns at once.
    if (arrival && texture.Id()) std::exchange(arrival, nullptr)->Send();
}

void Texture::Create() {
    texture = MakeHandle(width, height);
    if (texture.Id()) Allocate(texture.Id(), width, height, options);
}

const Texture& Texture::White() {
    static Texture white;
    // Tried again while there is no id, since the first call may come before there is a card.
    if (!white.texture.Id()) white = Texture(Pixels(1, 1, PixelFormat::Rgba8, {}));
    return white;
}

void Texture::Fill(Color color) {
    if (!texture.Id()) return;
    // With premultiplied colours, red at half opacity is stored as (0.5, 0, 0, 0.5).
    const float opacity = options.premultiplied ? color.a : 1;
    glBindFramebuffer(GL_FRAMEBUFFER, Target());
    // glClear respects the scissor rectangle, so one left over from earlier drawing would leave
    // part of the texture unfilled. The test stays off and the framebuffer stays bound afterwards.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(color.r * opacity, color.g * opacity, color.b * opacity, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Texture::Write(const Pixels& pixels, int x, int y) {
    if (x < 0 || y < 0 || x + pixels.width > width || y + pixels.height > height)
        throw std::out_of_range(fmt::format("{} × {} pixels at ({}, {}) don't fit into a texture of {} × {}",
                                            pixels.width, pixels.height, x, y, width, height));
    if (!texture.Id() || pixels.bytes.empty()) return;

    Pixels converted;
    const Pixels* source = &pixels;
    // A copy is made just when the format differs or there are colours to premultiply; Rgb24 and
    // Opacity8 go up as they are.
    if (pixels.format != options.format || (options.format == PixelFormat::Rgba8 && options.premultiplied)) {
        converted = pixels.As(options.format);
        if (options.premultiplied) converted.Premultiply();
        source = &converted;
    }
    // Must come before the upload: a file's picture that arrived later would overwrite these
    // pixels, and until then there is no storage to write into.
    FinishDecoding();
    Upload(texture.Id(), *source, x, y);
    mipmapsStale = options.mipmaps;
}

Pixels Texture::Read() const {
    // Read as RGBA whatever the format, a combination that OpenGL ES accepts for all three; the
    // last line converts back.
    Pixels pixels(width, height);
    if (texture.Id()) {
        glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
        if (options.format == PixelFormat::Opacity8) {
            // The swizzle affects sampling but not reading from a framebuffer. The opacity
            // therefore arrives in red and has to be moved to where As looks for it.
            for (size_t i = 0; i < pixels.bytes.size(); i += 4) pixels.bytes[i + 3] = pixels.bytes[i];
        }
        if (options.premultiplied) pixels.Unpremultiply();
    }
    return pixels.As(options.format);
}

unsigned Texture::Source() const {
    FinishDecoding();
    if (mipmapsStale && texture.Id()) {
        MakeMipmaps(texture.Id());
        mipmapsStale = false;
    }
    return texture.Id();
}

// Marks the mipmaps before the caller has drawn anything. Ask for the target again before each
// round of drawing, because a call of Source in between clears the mark.
unsigned Texture::Target() {
    mipmapsStale = options.mipmaps;
    return Framebuffer();
}

unsigned Texture::Framebuffer() const {
    // The texture needs its storage before it can be attached and drawn to or read.
    FinishDecoding();
    if (texture.Id() && !framebuffer.Id()) {
        unsigned id = 0;
        glGenFramebuffers(1, &id);
        framebuffer = Handle(id, [](unsigned old) { glDeleteFramebuffers(1, &old); });
        // Binding happens here just when the framebuffer is new, so callers bind the returned id
        // themselves.
        glBindFramebuffer(GL_FRAMEBUFFER, id);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.Id(), 0);
    }
    return framebuffer.Id();
}

}  // namespace Engine::Gpu
