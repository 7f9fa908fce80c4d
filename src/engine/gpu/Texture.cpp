#include "engine/gpu/Texture.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <bit>
#include <stdexcept>
#include <string_view>

#include "engine/gpu/Window.h"
#include "engine/log/Log.h"

namespace Engine::Gpu {

namespace {

void Premultiply(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4)
        for (size_t channel = i; channel < i + 3; ++channel)
            rgba[channel] = static_cast<uint8_t>((rgba[channel] * rgba[i + 3] + 127) / 255);
}

void Unpremultiply(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4) {
        const int alpha = rgba[i + 3];
        if (alpha == 0 || alpha == 255) continue;
        for (size_t channel = i; channel < i + 3; ++channel)
            rgba[channel] = static_cast<uint8_t>(std::min(255, (rgba[channel] * 255 + alpha / 2) / alpha));
    }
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

void Allocate(unsigned id, int width, int height, const TextureOptions& options) {
    glBindTexture(GL_TEXTURE_2D, id);
    const int levels = options.mipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, options.format == PixelFormat::Rgba8 ? GL_RGBA8 : GL_RGB8, width, height);

    const bool linear = options.filter == Filter::Linear;
    // Trilinear filtering is free on a GPU, but takes a third of the frame in a software renderer.
    const int betweenSizes = Window::Current()->DrawsInSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    const int smaller = linear ? betweenSizes : GL_NEAREST_MIPMAP_NEAREST;
    const int same = linear ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, options.mipmaps ? smaller : same);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, same);
    const int wrap = options.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

}  // namespace

Texture::Texture(int newWidth, int newHeight, const TextureOptions& newOptions)
    : width(std::max(newWidth, 0)), height(std::max(newHeight, 0)), options(newOptions) {
    Create();
    Fill(Transparent);
}

Texture::Texture(const Pixels& pixels, const TextureOptions& newOptions)
    : width(pixels.width), height(pixels.height), options(newOptions) {
    options.format = pixels.format;
    Create();
    Write(pixels);
}

Texture Texture::FromFile(std::vector<uint8_t> file, const TextureOptions& options) {
    const Pixels header = Pixels::DecodeHeader(file);
    Texture made;
    made.width = header.width;
    made.height = header.height;
    made.options = options;
    made.options.format = header.format;
    // Many pictures are loaded long before they are drawn, and some never are, so memory is allocated at the first use.
    made.texture = MakeHandle(made.width, made.height);
    if (!made.texture.Id()) return made;

    const std::launch when = Window::Current()->IsRasterising() ? std::launch::async : std::launch::deferred;
    made.decoding = std::async(when, [bytes = std::move(file), premultiplies = options.premultiplied] {
        Pixels pixels = Pixels::Decode(bytes);
        if (premultiplies && pixels.format == PixelFormat::Rgba8) Premultiply(pixels.bytes);
        return pixels;
    });
    return made;
}

void Texture::FinishDecoding() const {
    if (!decoding.valid() || !texture.Id()) return;
    Allocate(texture.Id(), width, height, options);
    Guard(nullptr, [this] { Upload(decoding.get(), 0, 0); });
}

void Texture::Create() {
    texture = MakeHandle(width, height);
    if (texture.Id()) Allocate(texture.Id(), width, height, options);
}

const Texture& Texture::White() {
    static Texture white;
    if (!white.texture.Id()) white = Texture(Pixels(1, 1, PixelFormat::Rgba8, {}));
    return white;
}

void Texture::Fill(Color color) {
    if (!texture.Id()) return;
    const float opacity = options.premultiplied ? color.a : 1;
    glBindFramebuffer(GL_FRAMEBUFFER, Target());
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
    const bool opacity = options.format == PixelFormat::Rgba8;
    if (pixels.format != options.format || (opacity && options.premultiplied)) {
        converted = pixels.As(options.format);
        if (opacity && options.premultiplied) Premultiply(converted.bytes);
        source = &converted;
    }
    FinishDecoding();
    Upload(*source, x, y);
}

void Texture::Upload(const Pixels& pixels, int x, int y) const {
    glBindTexture(GL_TEXTURE_2D, texture.Id());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, pixels.width, pixels.height,
                    pixels.format == PixelFormat::Rgba8 ? GL_RGBA : GL_RGB, GL_UNSIGNED_BYTE, pixels.bytes.data());
    mipmapsStale = options.mipmaps;
}

Pixels Texture::Read() const {
    Pixels pixels(width, height);
    if (texture.Id()) {
        glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
        if (options.premultiplied) Unpremultiply(pixels.bytes);
    }
    return pixels.As(options.format);
}

unsigned Texture::Source() const {
    FinishDecoding();
    if (mipmapsStale && texture.Id()) {
        glBindTexture(GL_TEXTURE_2D, texture.Id());
        glGenerateMipmap(GL_TEXTURE_2D);
        mipmapsStale = false;
    }
    return texture.Id();
}

unsigned Texture::Target() {
    mipmapsStale = options.mipmaps;
    return Framebuffer();
}

unsigned Texture::Framebuffer() const {
    FinishDecoding();
    if (texture.Id() && !framebuffer.Id()) {
        unsigned id = 0;
        glGenFramebuffers(1, &id);
        framebuffer = Handle(id, [](unsigned old) { glDeleteFramebuffers(1, &old); });
        glBindFramebuffer(GL_FRAMEBUFFER, id);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.Id(), 0);
    }
    return framebuffer.Id();
}

}  // namespace Engine::Gpu
