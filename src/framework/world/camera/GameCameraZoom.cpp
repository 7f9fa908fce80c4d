#include "engine/animation/Ease.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<float> GameCamera::OnZoom;

// The view size grows with the square of the zoom, so that equal steps look similar near and far.
float GameCamera::ZoomToSize(float value) const {
    const float square = value * std::abs(value) * (sceneData->Border ? sceneData->Border->ZoomMultiplier() : 1);
    return std::max(Lerp(minZoom, maxZoom, square), 0.1f) / std::min(camera->Aspect(), 1.0f);
}

float GameCamera::SizeToZoom(float size) const { return Clamp01(SizeToFreeZoom(size)); }

// The result is negative for a view that is closer than the closest zoom.
float GameCamera::SizeToFreeZoom(float size) const {
    const float multiplier = sceneData->Border ? sceneData->Border->ZoomMultiplier() : 1;
    const float square = (size * std::min(camera->Aspect(), 1.0f) - minZoom) / (maxZoom - minZoom) / multiplier;
    const float value = std::copysign(std::sqrt(std::abs(square)), square) / maxZoomCalculated;
    return std::isfinite(value) ? value : zoom;
}

void GameCamera::CalculateMaxZoom() {
    maxZoomCalculated = 1;
    if (!limitZoomToBorders || !sceneData->Border) return;
    maxZoomCalculated = SizeToZoom(camera->Size() * sceneData->Border->RoomFor(*camera));
}

void GameCamera::SetZoom(float value) {
    // A pinch that goes on at the closest zoom keeps its direction.
    if (value != zoom) zoomPrev = std::exchange(zoom, value);
    camera->SetSize(ZoomToSize(maxZoomCalculated * value));
    OnZoom.Raise(value);
}

void GameCamera::SetZoomMinMax(float nearest, float farthest) {
    minZoom = nearest;
    maxZoom = farthest;
    FitToScreen();
}

void GameCamera::TakeZoom(float value, FinalizeZoom finalize) {
    EndZoomChange();
    SetZoom(value);
    if (finalize == FinalizeZoom::Yes && value != Clamp01(value)) Zoom(value);
}

void GameCamera::ZoomAround(Vec2 screenPoint, float value) {
    const Vec3 held = GroundAt(screenPoint);
    SetZoom(value);
    ScrollBy(held - GroundAt(screenPoint));
}

// Changes ------------------------------------------------------------------------------------------------------------

void GameCamera::Zoom(float level, bool instant) { FreeZoom(std::isfinite(level) ? Clamp01(level) : level, instant); }

void GameCamera::FreeZoom(float level, bool instant) {
    if (!std::isfinite(level)) {
        Log::Error("Trying to set zoom to {}", level);
        return;
    }
    if (IsRestricted(Restrictions::Show)) return;
    if (instant) {
        EndZoomChange();
        SetZoom(level);
    } else {
        ChangeZoom(level, AnimateZoom());
    }
}

void GameCamera::EndZoomChange() {
    zoomChange.Stop();
    UnblockOwn(Restrictions::Zoom);
}

void GameCamera::ChangeZoom(float target, Routine<> change) {
    EndZoomChange();
    zoomTarget = target;
    zoomChange = Start(std::move(change));
}

// Zooms in when a scene is first shown.
Routine<> GameCamera::OpenZoom() {
    const float to = zoomTarget, from = limitZoomToBorders ? std::min(to + 0.25f, 1.0f) : to + 0.25f;
    for (float way = 0; way < 1; way += static_cast<float>(Time::Delta()) * 0.75f) {
        SetZoom(Lerp(from, to, way));
        co_await Frame();
    }
    SetZoom(to);
}

// A zoom started by the game. The player can't zoom while it runs.
Routine<> GameCamera::AnimateZoom() {
    const float from = zoom, to = zoomTarget;
    BlockOwn(Restrictions::Zoom);
    for (float way = 0; way < 1; way += static_cast<float>(Time::Delta())) {
        SetZoom(Lerp(from, to, Eased(Ease::easeInOutSine, way)));
        co_await Frame();
    }
    SetZoom(to);
    UnblockOwn(Restrictions::Zoom);
}

// A zoom started by the player, who may touch the map again before it ends.
Routine<> GameCamera::EaseZoom(Vec2 screenPoint) {
    const float to = zoomTarget;
    for (;; co_await Frame()) {
        if (IsRestricted(Restrictions::Zoom)) continue;
        const bool isNear = std::abs(to - zoom) < 0.001f;
        const float share = isNear ? 1 : Clamp01(static_cast<float>(Time::Delta()) * zoomSpeed);
        ZoomAround(Input::IsHeld() ? Input::Position() : screenPoint, Lerp(zoom, to, share));
        if (isNear) co_return;
    }
}

std::vector<float> GameCamera::SnapZooms() const {
    std::vector<float> values;
    for (const ZoomInfo& level : zoomLevels) {
        if (level.UseForSnapping) values.push_back(level.Value);
    }
    std::ranges::sort(values);
    return values;
}

// Continues a pinch to the level after the one nearest to where its last step began. If no level is used for snapping,
// the pinch only returns to the range of the levels.
void GameCamera::SnapZoom(Vec2 screenPoint) {
    const std::vector<float> levels = SnapZooms();
    if (levels.empty()) {
        const auto [closest, farthest] = std::ranges::minmax(zoomLevels, {}, &ZoomInfo::Value);
        return ChangeZoom(Clamp(zoom, closest.Value, farthest.Value), EaseZoom(screenPoint));
    }
    const auto nearest = std::ranges::min_element(levels, {}, [&](float level) { return std::abs(level - zoomPrev); });
    const bool isOutwards = zoom >= zoomPrev;
    const bool isLast = nearest == (isOutwards ? std::prev(levels.end()) : levels.begin());
    const float target = isLast ? *nearest : isOutwards ? *std::next(nearest) : *std::prev(nearest);
    ChangeZoom(target, EaseZoom(screenPoint));
}

}  // namespace Tolvar::SDK
