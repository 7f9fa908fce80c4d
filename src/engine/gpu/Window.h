#pragma once

#include <string>

struct SDL_Window;

namespace Engine::Gpu {

struct Pixels;

struct WindowOptions {
    std::string title = {};
    int width = 1280, height = 720;
    bool visible = true;  // false: drawn in memory, without any display
};

/// The window that the game draws into, and the graphics card behind it. There is one at most; while there is none,
/// textures, meshes, shaders and passes may be used as always and do nothing.
class Window {
public:
    /// Throws with the reason when there is no display or no usable graphics driver.
    explicit Window(const WindowOptions& options);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    /// None while no window is open.
    static Window* Current() { return current; }

    /// The size of the picture in pixels: on high-resolution displays more than the window's own units.
    int Width() const;
    int Height() const;

    /// What has been drawn since the last `Present`.
    Pixels Read() const;
    void Present();

    SDL_Window* Platform() const { return window; }

private:
    void Close();

    static inline Window* current = nullptr;

    SDL_Window* window = nullptr;
    void* context = nullptr;
};

}  // namespace Engine::Gpu
