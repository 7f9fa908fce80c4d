/*
 * Sets up the map camera, keeps it in place each frame and converts between screen, viewport and
 * ground points. The central state is `scrollOffset`, the ground point in view; the object's
 * position is that point plus a fixed camera offset and the current shake. OnCreate derives the
 * view's slope first, since the camera offset depends on it, and loads the scene data before
 * ResetCamera reads the starting point. OnLateUpdate applies the border, moves the sound listener
 * and then tells the listeners of OnCameraUpdate.
 */
#include "world/camera/GameCamera.h"

#include "core/config/SceneData.h"
#include "engine/canvas/Rect.h"
#include "engine/frame/Application.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/scene/Layers.h"
#include "engine/sound/SoundListener.h"

namespace Tolvar::SDK {

namespace {

// Skips unchanged positions, because setting a position invalidates many caches.
void Put(SceneObject& object, Vec3 position) {
    if (object.Position() != position) object.SetPosition(position);
}

}  // namespace

constinit StaticEvent<> GameCamera::OnCameraInit;
constinit StaticEvent<> GameCamera::OnCameraUpdate;
constinit Ref<GameCamera> GameCamera::instance;
constinit Ref<Camera> GameCamera::camera;
constinit Vec3 GameCamera::heightPerCell;

void GameCamera::Describe(TypeBuilder<GameCamera>& type) {
    type.Name("Tolvar.SDK.GameCamera")
        .Base<Component>()
        .Order(10000)
        .Field("audioListener", &GameCamera::audioListener)
        .Field("scrollSpeed", &GameCamera::scrollSpeed)
        .Field("scrollDeadzone", &GameCamera::scrollDeadzone)
        .Field("minZoom", &GameCamera::minZoom)
        .Field("maxZoom", &GameCamera::maxZoom)
        .Field("DefaultZoomLevel", &GameCamera::defaultZoomLevel)
        .Field("zoomSpeed", &GameCamera::zoomSpeed)
        .Field("limitZoomToBorders", &GameCamera::limitZoomToBorders)
        .Field("changeZoomByTouch", &GameCamera::changeZoomByTouch)
        .Field("ZoomLevels", &GameCamera::zoomLevels)
        .Field("LongPressDuration", &GameCamera::longPressDuration)
        .Field("showCameraOffset", &GameCamera::showCameraOffset)
        .Field("showApproachCurve", &GameCamera::showApproachCurve)
        .Field("showDuration", &GameCamera::showDuration)
        .Field("showDurationAdd", &GameCamera::showDurationAdd)
        .Field("targetFPS", &GameCamera::targetFPS)
        .Field("FPS_Max", &GameCamera::fpsMax)
        .Field("FPS_Mid", &GameCamera::fpsMid)
        .Field("FPS_Min", &GameCamera::fpsMin)
        .Operation("Show", &GameCamera::ShowObject)
        .Operation("Follow", &GameCamera::FollowObject)
        .Operation("StopFollow", &GameCamera::StopFollow)
        .Operation("Zoom", &GameCamera::ZoomToLevel)
        .Operation("Block", &GameCamera::Restrict)
        .Property("zoom", &GameCamera::zoom)
        .Property("position", &GameCamera::scrollOffset)
        .Property("IsShowing", &GameCamera::IsShowing);
}

void GameCamera::SerializeData::Describe(TypeBuilder<SerializeData>& type) {
    type.Name("Tolvar.SDK.GameCamera.SerializeData")
        .Field("Border", &SerializeData::Border)
        .Field("StartingPoint", &SerializeData::StartingPoint);
}

void GameCamera::ZoomInfo::Describe(TypeBuilder<ZoomInfo>& type) {
    type.Field("Value", &ZoomInfo::Value).Field("UseForSnapping", &ZoomInfo::UseForSnapping);
}

// Lifecycle -----------------------------------------------------------------------------------------------------------

void GameCamera::OnCreate() {
    instance = this;
    camera = GetObject().FindBelow<Engine::Camera>();
    // The UI has its own camera.
    if (const std::optional<int> interface = Layers::Find("UI")) camera->SetLayerMask(~(1u << *interface));
    const Vec3 position = GetObject().Position(), forward = GetObject().ForwardAxis();
    // This is how far a view ray travels over the ground for each unit it descends: a forward axis
    // of (0, -0.8, 0.6) gives (0, 0, 0.75). The camera must look downwards, or `forward.y` is zero
    // or has the wrong sign.
    heightPerCell = Vec3{forward.x, 0, forward.z} / -forward.y;
    // With that slope, a camera at (0, 20, -10) looks at the ground point (0, 0, 5), so the offset
    // is (0, 20, -15).
    cameraOffset = position - PointFlattenHeight(position);

    // While the previous scene is still loaded, the camera's own scene is not yet the main one.
    const Ref<SDK::SceneData> own = SDK::SceneData::InstanceGet(GetObject().GetScene());
    SetSceneData(SDK::SceneData::Get<Shared<SerializeData>>(own ? own : SDK::SceneData::InstanceMain(), "cam"));
    if (!audioListener && !Type::Of<SoundListener>().Living().empty()) {
        audioListener = &Type::Of<SoundListener>().Living().front()->GetObject();
    }
    // OnLateUpdate puts the listener at the scroll offset, which would pull the camera itself down
    // to the ground.
    if (audioListener == &GetObject()) audioListener = nullptr;

    // Owners of restrictions from the previous scene may have been destroyed.
    UpdateRestrictions();
    // The handler is static and each scene's camera comes through here, so removing it first keeps
    // it registered once.
    Application::OnQuit.Remove<&GameCamera::ClearRestrictions>();
    Application::OnQuit.Add<&GameCamera::ClearRestrictions>();
    LoadTargetFPS();
    ResetCamera();
    OnCameraInit.Raise();
}

void GameCamera::OnEnable() {
    // OnDisable clears `instance`, so enabling the camera again has to restore it.
    instance = this;
    Application::OnFocus.Add<&GameCamera::RaiseFPS>(this);
    Screen::OnResized.Add<&GameCamera::FitToScreen>(this);
    Canvas::OnHits.Add<&GameCamera::NoteHits>(this);
    SDK::SceneData::OnInstanceMainChanged.Add<&GameCamera::FollowSceneData>(this);
}

void GameCamera::OnDisable() {
    Application::OnFocus.Remove<&GameCamera::RaiseFPS>(this);
    Screen::OnResized.Remove<&GameCamera::FitToScreen>(this);
    Canvas::OnHits.Remove<&GameCamera::NoteHits>(this);
    SDK::SceneData::OnInstanceMainChanged.Remove<&GameCamera::FollowSceneData>(this);
    showTargets.clear();
    ShakeStop();
    // The camera owns the restrictions that its own moves impose, and they must not outlast it.
    Unblock(this);
    // Another scene's camera may already have taken over, and its reference must stay.
    if (instance == this) instance = nullptr;
}

void GameCamera::FollowSceneData(const Ref<SDK::SceneData>& main) {
    SetSceneData(SDK::SceneData::Get<Shared<SerializeData>>(main, "cam"));
    // Without a main scene, the view stays where it is.
    if (main) ResetCamera();
}

void GameCamera::ResetCamera() {
    SetScrollOffset(sceneData->StartingPoint);
    CalculateMaxZoom();
    ChangeZoom(DefaultZoom(), OpenZoom());
}

void GameCamera::FitToScreen() {
    CalculateMaxZoom();
    // Zoom refers to the shorter screen side, so the same value must be applied again when the
    // screen changes shape.
    SetZoom(zoom);
}

// View position -------------------------------------------------------------------------------------------------------

// The soft border doesn't push while a finger is down, so that the ground stays under the finger.
void GameCamera::OnLateUpdate() {
    const SoftBorderMode mode = Input::IsHeld() ? SoftBorderMode::Disable : SoftBorderMode::Enable;
    // A running show isn't clamped, so it can pass the border on its way. The offset is set even
    // if it hasn't changed, because this also applies the current shake.
    SetScrollOffset(IsShowing() ? scrollOffset : GetPointClamped(scrollOffset, mode));
    if (audioListener) Put(*audioListener, scrollOffset);
    // Raised last, so that listeners see this frame's final position.
    OnCameraUpdate.Raise();
}

Vec3 GameCamera::GetPointClamped(Vec3 point, SoftBorderMode mode) const {
    return sceneData->Border ? sceneData->Border->LimitWorldPosition(*camera, point, mode) : point;
}

void GameCamera::SetScrollOffset(Vec3 point) {
    scrollOffset = point;
    // The shake is added only to the object's position. PointCamera and the sound listener use
    // `scrollOffset` and so don't shake.
    Put(GetObject(), scrollOffset + cameraOffset + shakeOffset);
}

Vec3 GameCamera::ScrollBy(Vec3 way) {
    if (IsShowing()) return {};
    const Vec3 before = scrollOffset;
    SetScrollOffset(GetPointClamped(scrollOffset + way, SoftBorderMode::Disable));
    // The result can be shorter than `way`: if the border leaves room for 1 of 3 units, it is 1
    // unit long. During a show it is zero.
    return scrollOffset - before;
}

// Points --------------------------------------------------------------------------------------------------------------

Vec3 GameCamera::PointRaycast(const Ray& ray) {
    float distance = 0;
    MeetPlane(ray, {}, Up, distance);
    const Vec3 point = ray.At(distance);
    return {point.x, 0, point.z};
}

Vec3 GameCamera::PointViewport2World(Vec2 point) {
    return camera ? PointRaycast(camera->ViewportRay({Clamp01(point.x), Clamp01(point.y)})) : Vec3();
}

Vec3 GameCamera::PointScreen2World(Vec2 point) {
    const Vec2 size = Screen::Size();
    // On a screen of 1000 by 500 pixels, the point (250, 250) becomes (0.25, 0.5).
    return PointViewport2World({point.x / size.x, point.y / size.y});
}

Vec3 GameCamera::PointMouse() { return Input::IsOnScreen() ? PointScreen2World(Input::Position()) : Vec3(); }

Vec3 GameCamera::PointCamera() { return instance ? instance->scrollOffset : Vec3(); }

Vec2 GameCamera::PointObject2Screen(const Ref<SceneObject>& object) {
    if (!object) return Input::Position();
    // An object with a Rect belongs to a canvas and is projected by the GUI camera, other objects
    // by the map camera. A null object has already given the pointer's position.
    const Ref<Engine::Camera> eye = Rect::Of(object.Get()) != nullptr ? GUICamera() : camera;
    const Vec3 point = eye->WorldToScreen(object->Position());
    return {point.x, point.y};
}

Vec3 GameCamera::PointFlattenHeight(Vec3 point) {
    // With a slope of (0, 0, 0.75), the point (2, 4, 1) moves by 4 * 0.75 = 3 and lands at (2, 0,
    // 4). A point at height 0 stays where it is.
    const Vec3 ground = point + heightPerCell * point.y;
    return {ground.x, 0, ground.z};
}

Ref<Camera> GameCamera::GUICamera() {
    // A tagged camera wins over those found through a canvas. The search runs anew on each call,
    // so callers in a loop should keep the result.
    for (Component* eye : Type::Of<Engine::Camera>().Living()) {
        if (eye->GetObject().Tag() == "GUICamera") return static_cast<Engine::Camera*>(eye);
    }
    for (Component* canvas : Type::Of<Canvas>().Living()) {
        const Ref<Engine::Camera> eye = static_cast<Canvas*>(canvas)->GetCamera();
        // A canvas drawn by the main camera doesn't lead to a separate GUI camera, so the search
        // goes on.
        if (eye && eye != Engine::Camera::Main()) return eye;
    }
    Log::Error("Unable to find GUI Camera. Try adding GUICamera tag to it");
    return nullptr;
}

}  // namespace Tolvar::SDK
