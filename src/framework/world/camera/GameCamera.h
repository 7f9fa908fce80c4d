#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "core/data/Expression.h"
#include "core/Interfaces.h"
#include "core/runtime/Delay.h"
#include "engine/animation/Curve.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "world/camera/GameCameraBorder.h"

namespace Tolvar::SDK {

class SceneData;

enum class ZoomLevel : uint8_t { Close, Normal, Far, Swipe, NearClose };

/// Bit flags for the map and UI interactions that are blocked.
enum class Restrictions {
    None = 0,
    Clicks = 1,
    Zoom = 2,
    Move = 4,
    UI = 8,
    Show = 16,  // camera moves made by the game
    Map = 7,
    Everything = 15,
    EveruthingAndShow = 31
};

constexpr Restrictions operator|(Restrictions a, Restrictions b) {
    return static_cast<Restrictions>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr Restrictions operator&(Restrictions a, Restrictions b) {
    return static_cast<Restrictions>(static_cast<int>(a) & static_cast<int>(b));
}
/// Returns the flags of `a` that are not in `b`.
constexpr Restrictions operator-(Restrictions a, Restrictions b) {
    return static_cast<Restrictions>(static_cast<int>(a) & ~static_cast<int>(b));
}

/// The map camera. It turns input into scrolling, zooming, taps and long presses, moves to objects on request, and
/// keeps the view inside the scene's border.
///
/// The camera is orthographic and looks at the ground plane (height 0) at a fixed angle. The scroll offset is the
/// ground point at the centre of the screen. Each map scene has its own camera and settings; restrictions persist
/// across scenes.
class GameCamera final : public Component {
public:
    static void Describe(TypeBuilder<GameCamera>& type);

    /// Per-scene camera settings, stored under the key "cam".
    struct SerializeData : Counted {
        static void Describe(TypeBuilder<SerializeData>& type);
        Ref<GameCameraBorder> Border;
        Vec3 StartingPoint;
    };
    struct ZoomInfo {
        static void Describe(TypeBuilder<ZoomInfo>& type);
        float Value = 0;             // 0 is near, 1 is far
        bool UseForSnapping = true;  // whether a pinch or the wheel may end here
    };

    static const Ref<GameCamera>& Instance() { return instance; }
    static const Ref<Engine::Camera>& Camera() { return camera; }
    const Shared<SerializeData>& SceneData() const { return sceneData; }
    /// Null stands for the defaults: no border, and a starting point at the origin.
    void SetSceneData(Shared<SerializeData> data) { sceneData = data ? std::move(data) : MakeShared<SerializeData>(); }

    // Events. A bool argument says whether taps are allowed. ---------------------------------------------------------

    static StaticEvent<> OnCameraInit, OnCameraUpdate;
    /// Raised when a press begins anywhere on the screen.
    static StaticEvent<bool> OnPreClick;
    static StaticEvent<bool> OnClick;
    /// Raised when a press begins on the map. The press is ignored unless all listeners return true.
    static StaticEvent<bool()> OnClickValidate;
    /// The press can become a long press if any listener returns true.
    static StaticEvent<bool()> OnClickBeginCharge;
    static StaticEvent<float> OnClickCharging;
    /// OnClickEndCharge is raised for every press, even one that was not a long press.
    static StaticEvent<> OnClickCharged, OnClickEndCharge;
    static StaticEvent<> OnScrollBegin, OnScrollEnd;
    static StaticEvent<float> OnZoom;
    /// Raised when a Show reaches its target or is superseded. All listeners are then removed, including those added
    /// during the call.
    static StaticEvent<> OnCameraReach;
    static StaticEvent<> OnStopFollow, OnUpdateRestrictions;
    /// Raised with the screen point when a hit test finds nothing on a canvas.
    static StaticEvent<Vec2> OnEmptyRaycast;
    /// Listeners may redirect a tap or long press to another object, or to null.
    static StaticEvent<Ref<SceneObject>&, bool> ClickTransfer;

    // Points ---------------------------------------------------------------------------------------------------------

    /// Returns the point where the view ray through `point` hits the ground.
    static Vec3 PointRaycast(Vec3 point) { return PointFlattenHeight(point); }
    static Vec3 PointRaycast(const Ray& ray);
    /// These return the ground point for a viewport or screen point. Points outside the view are clamped to its edge.
    static Vec3 PointViewport2World(Vec2 point);
    static Vec3 PointScreen2World(Vec2 point);
    /// Returns the ground point under the pointer, or zero if the pointer is off the screen.
    static Vec3 PointMouse();
    /// Returns the ground point at the centre of the view.
    static Vec3 PointCamera();
    static Vec2 PointObject2Screen(const Ref<SceneObject>& object);
    /// These return a world point on the view ray that is `FakeGUIDistance` from the camera.
    static constexpr float FakeGUIDistance = 100;
    static Vec3 PointScreen2FakeGUI(Vec2 point) { return camera->ScreenRay(point).At(FakeGUIDistance); }
    static Vec3 PointObject2FakeGUI(const Ref<SceneObject>& object) {
        return PointScreen2FakeGUI(PointObject2Screen(object));
    }
    /// Returns the offset from a ground point to the ground point that appears behind something `height` above it.
    static Vec3 PointHeightOffset(float height) { return heightPerCell * height; }
    /// Returns that offset for half of the object's height.
    static Vec3 PointHeightOffset(const ISizeDefine& object) { return PointHeightOffset(object.Size().y / 2); }
    /// Projects `point` onto the ground along the view direction.
    static Vec3 PointFlattenHeight(Vec3 point);
    /// Returns the vector along the view direction that descends by one unit.
    static Vec3 ScrollMod() { return heightPerCell - Up; }
    static Ref<Engine::Camera> GUICamera();

    // Showing --------------------------------------------------------------------------------------------------------

    /// Moves the view to `point` over `seconds`; with 0, the duration depends on the distance.
    void Show(Vec3 point, float seconds = 0, bool useCameraOffset = false);
    /// Moves the view to `object`, aiming at half its height if its size is known.
    void Show(SceneObject& object, float seconds = 0, bool useCameraOffset = false);
    void Show(SceneObject& object, float height, float seconds, bool useCameraOffset);
    void Show(const Ref<ISizeDefine>& target, float seconds = 0, bool useCameraOffset = false);
    void ShowInstant(Vec3 point, bool useCameraOffset = false);
    /// Sets the view position without stopping a move in progress.
    void SetPosition(Vec3 point);
    Vec3 GetPosition() const { return scrollOffset; }
    /// Sets the scroll offset as given. The border limits it at the end of the frame.
    void ScrollTo(Vec3 position) { SetScrollOffset(position); }
    /// Returns to the scene's starting point and plays the opening zoom.
    void ResetCamera();
    /// Returns the nearest scroll offset that the scene's border allows.
    Vec3 GetPointClamped(Vec3 point, SoftBorderMode mode = SoftBorderMode::Instant) const;
    void Follow(SceneObject& object, bool useCameraOffset = false);
    void Follow(const std::vector<Ref<SceneObject>>& objects, bool useCameraOffset = false);
    void StopFollow();
    /// Makes the move that has just begun show its target below `HeightOfSpeech`.
    void MakeRoomForSpeech() { isSpeechExpected = true; }
    /// Returns how many pixels at the top of the screen belong to a lesson's speech. This is 0 in wide windows, where a
    /// speech doesn't reach the middle.
    static float HeightOfSpeech();
    /// Returns whether the game is moving the view to a place, or following objects.
    bool IsShowing() const { return show.IsRunning(); }
    /// Returns whether the game is moving the view, so that the player can't.
    bool IsGameMoving() const { return (GetRestrictions(this) & Restrictions::Move) != Restrictions::None; }
    /// Lets the press that has just begun scroll and pinch, but neither tap nor lift anything. For listeners of
    /// OnPreClick.
    void IgnoreTap() { isTapIgnored = true; }
    /// Returns the objects that the camera is following.
    static std::vector<Ref<SceneObject>> CurrentShowTargets() {
        return instance ? instance->showTargets : std::vector<Ref<SceneObject>>();
    }
    /// Returns the duration of a move to `point`, in seconds.
    float ShowDuration(Vec3 point) const;
    float ShowDurationDefault() const { return showDuration; }
    /// Whether a resulting zoom outside 0 to 1 is animated back into that range.
    enum class FinalizeZoom { No, Yes };
    /// Moves the view to what a camera at `position` would see. Its distance from the ground along the view direction
    /// sets the zoom, in the units of `minZoom` and `maxZoom`. A position on the ground keeps the zoom.
    void MoveTo(Vec3 position, FinalizeZoom finalize = FinalizeZoom::Yes);
    /// Moves the view towards that of `other` by the fraction `weight`.
    void SyncCamera(const Engine::Camera& other, float weight = 1, FinalizeZoom finalize = FinalizeZoom::Yes);
    void ShakeUniform(float force = 0.25f, float seconds = 0.33f);
    void ShakeNoise(float force = 0.25f, float seconds = 0.33f);
    void ShakeStop();

    /// Returns the matching object nearest to the centre of the view. T is a scene object or has a position or an
    /// object.
    template<class T, class F>
    static Ref<T> FindNearest(const std::vector<Ref<T>>& objects, F&& match);
    template<class T>
    static Ref<T> FindNearest(const std::vector<Ref<T>>& objects) {
        return FindNearest(objects, [](const T&) { return true; });
    }
    template<class T>
    static void SortByDistance(std::vector<Ref<T>>& objects, Vec3 center = PointCamera());

    // Zoom -----------------------------------------------------------------------------------------------------------

    float GetZoom() const { return zoom; }
    /// Returns the target of the running zoom change, or the current zoom if there is none.
    float ZoomTarget() const { return zoomChange.IsRunning() ? zoomTarget : zoom; }
    void Zoom(ZoomLevel level, bool instant = false) { Zoom(GetZoomValue(level), instant); }
    void Zoom(float level, bool instant = false);
    /// Like Zoom, but `level` may lie outside 0 to 1.
    void FreeZoom(float level, bool instant = false);
    /// Sets the zoom at once, ignoring restrictions.
    void SetZoom(float value);
    /// Sets half the shorter side of the view at the zooms 0 and 1.
    void SetZoomMinMax(float nearest, float farthest);
    /// Returns the zoom at which the opening zoom ends.
    float DefaultZoom() const { return defaultZoom.value_or(GetZoomValue(defaultZoomLevel)); }
    void SetDefaultZoom(float value) { defaultZoom = value; }
    float GetZoomValue(ZoomLevel level) const { return zoomLevels.at(static_cast<size_t>(level)).Value; }
    void SetZoomValue(ZoomLevel level, float value) { zoomLevels.at(static_cast<size_t>(level)).Value = value; }
    /// Moves the view while something is dragged near the edge of the screen.
    void DoScreenBorderScroll(float area = 0.1f, float speed = 10);

    // Restrictions. Each owner has one set, which ends when the owner is destroyed. ----------------------------------

    using Owner = Ref<const Tracked>;
    /// The objects that a permission exempts from tap and UI restrictions. Call UpdateRestrictions after changing them.
    struct Allowed final : Counted {
        std::vector<Ref<SceneObject>> objects;
        std::vector<Ref<IObjectGetter>> getters;  // resolved to their current scene objects

        void NoteChange() const { UpdateRestrictions(); }
    };

    static void Block(const Owner& owner, Restrictions restrictions);
    static void Unblock(const Owner& owner) { Block(owner, Restrictions::None); }
    /// Replaces the restrictions of all owners with `restrictions`, which the camera's object then owns.
    static void BlockForced(Restrictions restrictions);
    static void UnblockForced() { BlockForced(Restrictions::None); }
    /// Lifts the restrictions in `permissions` for all owners, and exempts `objects` from the remaining ones.
    static void Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<SceneObject>> objects = {});
    static void Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<IObjectGetter>> objects);
    static void Allow(const Owner& owner, Restrictions permissions, Shared<Allowed> allowed);
    static void Disallow(const Owner& owner);
    /// Returns the restrictions currently in force.
    static Restrictions GetRestrictions() { return currentRestrictions; }
    static Restrictions GetRestrictions(const Owner& owner);
    static bool GotRestictions(const Owner& owner) { return GetRestrictions(owner) != Restrictions::None; }
    static bool GotPermissions(const Owner& owner);
    /// Returns whether any of the restrictions in `which` is in force.
    static bool IsRestricted(Restrictions which) { return (currentRestrictions & which) != Restrictions::None; }
    static void UpdateRestrictions();
    static void ClearRestrictions();
    static bool CheckClickAllowed(Ref<SceneObject>& target, bool isLongPress);
    /// Returns whether a permission exempts this object from the restrictions.
    static bool IsExempt(const Ref<SceneObject>& object);
    static bool CheckUIClickBlocked(const SceneObject& object, bool checkChildObjects = true);

    // Frame rate -----------------------------------------------------------------------------------------------------

    /// Returns the frame rate chosen by the player, which is stored on the device. A value below 1 lowers the rate
    /// while the screen isn't touched.
    int TargetFPS() const { return targetFPS; }
    void SetTargetFPS(int framesPerSecond);
    bool IsFPSDynamic() const { return targetFPS < 1; }

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    // The view -------------------------------------------------------------------------------------------------------

    void SetScrollOffset(Vec3 point);
    /// Scrolls by `way` and returns the distance actually moved.
    Vec3 ScrollBy(Vec3 way);
    static Vec3 GroundAt(Vec2 screenPoint) { return PointRaycast(camera->ScreenRay(screenPoint)); }
    void FitToScreen();

    // Input ----------------------------------------------------------------------------------------------------------

    /// Handles a finger that has gone down. While the game moves the view, it can tap, but not scroll.
    Routine<> HandlePress();
    /// Handles a finger whose press was ended by a camera move. It can go on scrolling, but not tap.
    Routine<> ResumePress();
    enum class Gestures { All, ScrollAndPinch };
    Routine<> FollowFinger(Gestures allowed);
    /// Handles a pinch and returns the last midpoint between the fingers.
    Routine<Vec2> Pinch();
    Routine<> Glide(Vec3 velocity);
    void EndGlide();
    void HandleWheel();

    // Zoom -----------------------------------------------------------------------------------------------------------

    // Convert between zoom and camera size (half the view's height). Zoom refers to the shorter screen side, so objects
    // are the same size in portrait and landscape.
    float ZoomToSize(float value) const;
    float SizeToZoom(float size) const;
    /// Like SizeToZoom, but the result may exceed 1.
    float SizeToFreeZoom(float size) const;
    void CalculateMaxZoom();
    void TakeZoom(float value, FinalizeZoom finalize);
    bool IsGameZooming() const { return (GetRestrictions(this) & Restrictions::Zoom) != Restrictions::None; }
    /// Zooms while keeping the ground under `screenPoint` in place.
    void ZoomAround(Vec2 screenPoint, float value);
    /// Returns the sorted zoom values that a manual zoom snaps to.
    std::vector<float> SnapZooms() const;
    void SnapZoom(Vec2 screenPoint);
    // Starts a zoom change to `target`, replacing any running change.
    void ChangeZoom(float target, Routine<> change);
    void EndZoomChange();
    Routine<> OpenZoom();
    Routine<> AnimateZoom();
    Routine<> EaseZoom(Vec2 screenPoint);

    // Showing --------------------------------------------------------------------------------------------------------

    Vec3 ShowCameraOffset() const;
    Vec3 RoomForSpeech() const;
    /// Returns the scroll offset that shows `point`.
    Vec3 TransformToScrollOffset(Vec3 point) const;
    void StopMoves();
    void TakeFromPlayer();
    void GiveToPlayer();
    static void TellReach();
    Routine<> ShowRoutine(Vec3 point, float seconds);
    Routine<> FollowRoutine();
    /// Computes the centre of the followed objects. Returns false if none of them exists any more.
    bool PointCenter(Vec3& center) const;
    Routine<> ShakeUniformRoutine(float force, float seconds);
    Routine<> ShakeNoiseRoutine(float force, float seconds);

    // For designer events --------------------------------------------------------------------------------------------

    void ShowObject(SceneObject& object) { Show(object); }
    void FollowObject(SceneObject& object) { Follow(object); }
    void ZoomToLevel(ZoomLevel level) { Zoom(level); }
    // Uses the camera's object as the owner, because the component itself owns the temporary restrictions of Show.
    void Restrict(Restrictions restrictions) { Block(&GetObject(), restrictions); }

    // Other ----------------------------------------------------------------------------------------------------------

    static void BlockUI(const Canvas::HitTest& test);
    void FollowSceneData(const Ref<SDK::SceneData>& main);
    void NoteHits(const Canvas::HitTest& test);
    void BlockOwn(Restrictions restrictions) { Block(this, GetRestrictions(this) | restrictions); }
    void UnblockOwn(Restrictions restrictions) { Block(this, GetRestrictions(this) - restrictions); }
    /// Ends what destroyed owners have restricted and permitted.
    static void CheckOwners();

    void LoadTargetFPS();
    void SetFPS(bool isPressed);
    /// Raises the frame rate for a while, as a touch does.
    void RaiseFPS() { SetFPS(true), SetFPS(false); }
    Routine<> LowerFPS();

    template<class T>
    static Vec3 PlaceOf(const T& object);

    static constinit Ref<GameCamera> instance;
    static constinit Ref<Engine::Camera> camera;
    static constinit Vec3 heightPerCell;
    static constinit Restrictions currentRestrictions;

    // Settings -------------------------------------------------------------------------------------------------------

    Ref<SceneObject> audioListener;
    float scrollSpeed = 5;
    float scrollDeadzone = 1;
    float minZoom = 2.8f, maxZoom = 12;  // half the shorter side of the view
    ZoomLevel defaultZoomLevel = ZoomLevel::Normal;
    float zoomSpeed = 8;
    bool limitZoomToBorders = false;
    bool changeZoomByTouch = true;
    // Indexed by ZoomLevel.
    std::array<ZoomInfo, 5> zoomLevels{{{0.15f}, {0.55f}, {0.7f}, {0.9f}, {0.35f}}};
    float longPressDuration = 1;
    Vec2 showCameraOffset;
    Curve showApproachCurve{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
    float showDuration = 0.5f;
    Expression showDurationAdd = "sqrt(max(0, D-10))*0.1";
    int targetFPS = -1;
    int fpsMax = 60, fpsMid = 60, fpsMin = 60;

    Shared<SerializeData> sceneData;
    std::optional<float> defaultZoom;
    Vec3 scrollOffset, cameraOffset, shakeOffset;
    Vec2 pressPlace;  // of the last press, on the screen
    float zoom = 0, zoomPrev = 0, zoomTarget = 0, maxZoomCalculated = 1, wheelSteps = 0;
    bool useCameraOffset = false, isSpeechExpected = false, isTapIgnored = false;
    std::vector<Ref<SceneObject>> showTargets;
    RoutineRef<> press, glide, show, zoomChange, shake, frameRate;
};

/// Blocks queued calls while the UI is restricted.
class QueueConditionRestrictions final : public Delay::Condition {
public:
    bool IsValid() const override { return !GameCamera::IsRestricted(Restrictions::UI); }
    void Subscribe() override;
    void Unsubscribe() override;
};

template<class T>
Vec3 GameCamera::PlaceOf(const T& object) {
    if constexpr (std::is_same_v<T, SceneObject> || std::is_base_of_v<IPositionDefine, T>) {
        return object.Position();
    } else {
        const Ref<SceneObject> shown = object.GetGameObject();
        return shown ? shown->Position() : Vec3();
    }
}

template<class T, class F>
Ref<T> GameCamera::FindNearest(const std::vector<Ref<T>>& objects, F&& match) {
    const Vec3 center = PointCamera();
    Ref<T> nearest;
    float least = 0;
    for (const Ref<T>& object : objects) {
        if (!object || !match(*object)) continue;
        const float distance = (PlaceOf(*object) - center).SquaredLength();
        if (nearest && distance >= least) continue;
        nearest = object;
        least = distance;
    }
    return nearest;
}

template<class T>
void GameCamera::SortByDistance(std::vector<Ref<T>>& objects, Vec3 center) {
    std::ranges::stable_sort(objects, {},
                             [&](const Ref<T>& object) { return (PlaceOf(*object) - center).SquaredLength(); });
}

}  // namespace Tolvar::SDK
