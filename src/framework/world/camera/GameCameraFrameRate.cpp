#include "core/data/PlayerPrefs.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Window.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void GameCamera::LoadTargetFPS() {
    SetTargetFPS(PlayerPrefs::GetInt("fps", targetFPS));
    RaiseFPS();  // A game that nobody touches after the start must not run at the full rate for long.
}

void GameCamera::SetTargetFPS(int framesPerSecond) {
    if (framesPerSecond == targetFPS) return;
    targetFPS = framesPerSecond;
    PlayerPrefs::SetInt("fps", framesPerSecond);
    frameRate.Stop();
    Time::SetTargetFrameRate(IsFPSDynamic() ? fpsMax : targetFPS);
}

void GameCamera::SetFPS(bool isPressed) {
    if (!IsFPSDynamic()) return;
    if (isPressed) {
        frameRate.Stop();
        Time::SetTargetFrameRate(fpsMax);
    } else if (!IsRestricted(Restrictions::UI) || !Application::HasFocus()) {
        Restart(frameRate, LowerFPS());
    }
}

Routine<> GameCamera::LowerFPS() {
    // In the background the town goes on, but nobody looks closely.
    constexpr int InBackground = 10;
    co_await Seconds(2);
    if (!Application::HasFocus()) co_return Time::SetTargetFrameRate(InBackground);
    Time::SetTargetFrameRate(fpsMid);
    co_await Seconds(10);
    // Without a graphics card, every frame costs a good part of a processor core.
    const Gpu::Window* const window = Gpu::Window::Current();
    const int lowest = window != nullptr && window->DrawsInSoftware() ? fpsMin / 2 : fpsMin;
    const auto from = static_cast<float>(Time::TargetFrameRate()), to = static_cast<float>(lowest);
    for (float way = 0; way < 1; way += static_cast<float>(Time::Delta()) / 5) {
        Time::SetTargetFrameRate(RoundToInt(Lerp(from, to, way)));
        co_await Frame();
    }
    Time::SetTargetFrameRate(lowest);
}

}  // namespace Tolvar::SDK
