#pragma once

#include <utility>

namespace Engine::Gpu {

/// Owns one GPU object by its id. The handle is empty if no window is open or the window it was created for has closed.
class Handle {
public:
    using Release = void (*)(unsigned id);

    Handle() = default;
    Handle(unsigned newId, Release release) : id(newId), window(openWindow), free(release) {}
    Handle(Handle&& other) noexcept { *this = std::move(other); }
    Handle& operator=(Handle&& other) noexcept {
        std::swap(id, other.id);
        std::swap(window, other.window);
        std::swap(free, other.free);
        return *this;
    }
    ~Handle() {
        if (Id()) free(id);
    }

    unsigned Id() const { return window == openWindow ? id : 0; }

    static bool HasCard() { return openWindow != 0; }

private:
    friend class Window;
    static inline int openWindow = 0;  // the number of the open window, counted from 1; 0 while none is open

    unsigned id = 0;
    int window = 0;
    Release free = nullptr;
};

}  // namespace Engine::Gpu
