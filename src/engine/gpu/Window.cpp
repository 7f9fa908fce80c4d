/*
 * Opens the one window through SDL with an OpenGL ES 3 context, and chooses how to draw from the
 * renderer that the driver reports. The constructor calls `Open` with multisampling first where
 * that is wanted, then without it if the driver refuses or turns out to be software; `Open` begins
 * by closing the previous attempt. Only a successful window is published, as `current` and as a
 * number in `Handle`, and the destructor takes back both after closing. Reading and presenting
 * work on the default framebuffer, number 0, of that context.
 */
#include "engine/gpu/Window.h"

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <SDL.h>

#include <cstring>
#include <stdexcept>
#include <utility>

#include "engine/gpu/Handle.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Texture.h"
#include "engine/log/Log.h"

namespace Engine::Gpu {

namespace {

// Without a display the platform library quietly draws in memory, and the player would see nothing at all.
bool DrawsInMemory() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy";
}

// Needs a current context, because the renderer's name can't be queried before.
bool RendersInSoftware() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.starts_with("llvmpipe");
}

// Logs OpenGL usage errors. Compiler messages are reported by `Shader`.
void APIENTRY LogProblem(GLenum source, GLenum type, GLuint, GLenum, GLsizei, const char* text, const void*) {
    if (source == GL_DEBUG_SOURCE_API && type == GL_DEBUG_TYPE_ERROR) Log::Error("Graphics card: {}", text);
}

}  // namespace

Window::Window(const WindowOptions& options) {
    if (current) throw std::logic_error("A window is open already.");
    // The override priority beats even the SDL_VIDEODRIVER environment variable, so a hidden
    // window never needs a display.
    if (!options.visible) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // The click that brings the window forward counts, too.
    const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    // The override matters only while SDL picks its driver, so it is dropped whether or not that
    // succeeded.
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!started) throw std::runtime_error(fmt::format("Can't start drawing: {}", SDL_GetError()));

    try {
        // An in-memory driver is accepted for a visible window only if the environment variable
        // names a driver.
        if (options.visible && DrawsInMemory() && !SDL_getenv("SDL_VIDEODRIVER"))
            throw std::runtime_error("There is no display to open a window on.");

        // SDL reads these attributes when it creates a window and its context, so they have to be
        // set before `Open`.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_LoadLibrary(nullptr);  // never unloaded: the next window, as tests open many, comes much faster
        // With nothing set, a visible window tries 4 samples and is reopened with 0 if it renders
        // in software, while a hidden one goes straight to 0. If multisampling is set to true, 0
        // samples remain the fallback for a driver that refuses 4.
        if (options.multisampling.value_or(options.visible)) Open(options, 4);
        // The renderer is known only now. The window is still hidden, so the player doesn't see it being replaced.
        if (!context || (!options.multisampling && RendersInSoftware())) Open(options, 0);
        if (!context) throw std::runtime_error(fmt::format("Can't open a window with OpenGL ES 3: {}", SDL_GetError()));
    } catch (...) {
        // The destructor doesn't run for a constructor that throws, so a half-opened window has to
        // be closed here.
        Close();
        throw;
    }

    drawsInSoftware = RendersInSoftware();
    joinsTextures = options.joinsTextures.value_or(!drawsInSoftware);

    static int opened = 0;
    // Numbers count up from 1, so each window gets a new one, and 0 is left to mean that none is
    // open.
    Handle::openWindow = ++opened;
    current = this;
    SDL_GL_SetSwapInterval(options.visible ? 1 : 0);
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT);
        // Makes the driver call `LogProblem` inside the faulty OpenGL call, so a breakpoint there
        // shows the culprit on the call stack.
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
        glDebugMessageCallback(LogProblem, nullptr);
    }
}

Window::~Window() {
    Close();
    current = nullptr;
    Handle::openWindow = 0;
}

// The number of samples is fixed when a window is created, so changing it takes a new window and
// not just a new context.
void Window::Open(const WindowOptions& options, int samples) {
    Close();
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0 ? 1 : 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
    constexpr uint32_t Flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, Flags);
    // Creating the context also makes it current, which `RendersInSoftware` relies on right
    // afterwards.
    context = window ? SDL_GL_CreateContext(window) : nullptr;
}

// Can be called at any stage and repeatedly, since each pointer is nulled as it is released. The
// context goes before the window it draws to.
void Window::Close() {
    if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
}

int Window::Width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(window, &width, nullptr);
    return width;
}

int Window::Height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(window, nullptr, &height);
    return height;
}

Pixels Window::Read() const {
    Pixels picture(Width(), Height());
    // The two queries below describe the framebuffer that is bound, so the window's own must be
    // bound first.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    int samples = 0, alphaBits = 0;
    glGetIntegerv(GL_SAMPLES, &samples);
    glGetIntegerv(GL_ALPHA_BITS, &alphaBits);
    if (samples > 1) {
        // Some drivers read only the first sample of each pixel. Copying to a texture of the same format averages them.
        const int width = picture.width, height = picture.height;
        // OpenGL ES 3 refuses to resolve samples into another format, so the texture has an alpha
        // channel exactly when the window has alpha bits.
        Texture resolved(width, height, {.format = alphaBits > 0 ? PixelFormat::Rgba8 : PixelFormat::Rgb24});
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved.Target());
        glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
        // Blits obey the scissor rectangle, so one left over from drawing would cut off part of
        // the picture. The test stays off afterwards.
        glDisable(GL_SCISSOR_TEST);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        return resolved.Read().As(PixelFormat::Rgb24);
    }
    // Four bytes per pixel keep each row on OpenGL's default alignment of 4. Reading RGB directly
    // would pad a row of 5 pixels from 15 to 16 bytes, so alpha is dropped afterwards instead.
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.bytes.data());
    return picture.As(PixelFormat::Rgb24);
}

bool Window::IsMinimised() const { return (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) != 0; }

void Window::Show() {
    constexpr int LeastSide = 360;
    SDL_SetWindowMinimumSize(window, LeastSide, LeastSide);
    SDL_ShowWindow(window);
}

void Window::Hide() { SDL_HideWindow(window); }

void Window::SetIcon(const Pixels& icon) {
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, icon.width, icon.height, 32, SDL_PIXELFORMAT_RGBA32);
    if (surface == nullptr) return;
    // Our rows go from the bottom up, the system's from the top down.
    const Pixels rgba = icon.As(PixelFormat::Rgba8);
    const size_t rowSize = static_cast<size_t>(icon.width) * 4;
    for (int y = 0; y < icon.height; ++y) {
        // In an icon 32 pixels high, row 0 of the surface comes from row 31 of ours. The surface's
        // pitch can exceed `rowSize`, so the two sides advance separately.
        std::memcpy(static_cast<char*>(surface->pixels) + y * surface->pitch,
                    &rgba.bytes[(icon.height - 1 - y) * rowSize], rowSize);
    }
    // SDL makes its own copy of the picture, so the surface can be freed at once.
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

void Window::Present() { SDL_GL_SwapWindow(window); }

}  // namespace Engine::Gpu
