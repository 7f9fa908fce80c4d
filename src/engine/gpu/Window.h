#pragma once

#include <optional>
#include <string>

struct SDL_Window;

namespace Engine::Gpu {

struct Pixels;

struct WindowOptions {
    std::string title = {};
    int width = 1280, height = 720;
    bool visible = true;  // false: drawn in memory, without any display
    /// Smooths the edges of meshes with four samples for each pixel, if the driver offers that. If not set, only a
    /// visible window on a graphics card does so: in software, it takes a third of the frame rate.
    std::optional<bool> multisampling = {};
    /// Lets sprites with different textures share a draw call. If not set, only a graphics card does so: rasterising in
    /// software would sample every texture of the call for each pixel.
    std::optional<bool> joinsTextures = {};
};

/// The game's window and GPU context; at most one exists. Without one, textures, meshes, shaders and passes can still
/// be used but do nothing.
class Window {
public:
    /// Opens the window, which stays hidden until Show. Throws with the reason when there is no display or no usable
    /// graphics driver.
    explicit Window(const WindowOptions& options);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;
    ~Window();

    /// Returns none while no window is open.
    static Window* Current() { return current; }

    /// Returns the size in pixels, which exceeds the size in window units on high-DPI displays.
    int Width() const;
    int Height() const;

    /// What has been drawn since the last `Present`.
    Pixels Read() const;
    void Present();

    bool IsMinimised() const;
    void Show();
    void Hide();
    void SetIcon(const Pixels& icon);

    /// While this is off, passes into the window are still sorted and batched, but not rasterised. Passes into textures
    /// are not affected.
    void SetRasterising(bool on) { isRasterising = on; }
    bool IsRasterising() const { return isRasterising; }

    bool DrawsInSoftware() const { return drawsInSoftware; }
    bool JoinsTextures() const { return joinsTextures; }

    SDL_Window* Platform() const { return window; }

private:
    /// Opens a hidden window. Leaves `context` null if the driver refuses.
    void Open(const WindowOptions& options, int samples);
    void Close();

    static inline Window* current = nullptr;

    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool isRasterising = true, drawsInSoftware = false, joinsTextures = true;
};

}  // namespace Engine::Gpu
