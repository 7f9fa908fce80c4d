/*
 * Renders one frame. DrawAll stores the game time among the global shader values before any camera
 * draws, then draws the enabled cameras one after another by their Order, and opens a pass for
 * overlays last and only if there are listeners.
 */
#include "engine/drawing/Drawing.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/gpu/Pass.h"
#include "engine/gpu/Texture.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace Engine {

constinit StaticEvent<Gpu::Pass&> Drawing::OnOverlay;

ShaderValues& Drawing::Globals() {
    // Allocated once and never deleted, so the values stay usable while other static objects are
    // destroyed.
    static auto* globals = new ShaderValues;
    return *globals;
}

void Drawing::FindCameras(std::vector<Camera*>& cameras) {
    cameras.clear();
    for (Component* component : Type::Of<Camera>().Living()) {
        if (component->IsActiveAndEnabled()) cameras.push_back(static_cast<Camera*>(component));
    }
    std::ranges::sort(cameras, {}, &Camera::Order);
}

void Drawing::DrawAll() {
    static const int time = Gpu::ShaderValue::Name("time");
    Globals().Set({time, static_cast<float>(Time::Now())});

    Gpu::Texture::SendNext();

    static std::vector<Camera*> cameras;
    FindCameras(cameras);
    for (Camera* camera : cameras) Guard(camera, [&] { camera->Draw(); });

    if (OnOverlay) {
        Gpu::Pass pass({});
        Guard(nullptr, [&] { OnOverlay.Raise(pass); });
    }
}

void Drawing::Reset() { Globals().Clear(); }

}  // namespace Engine
