#pragma once

#include <algorithm>
#include <array>

#include "core/data/Expression.h"
#include "core/Interfaces.h"
#include "core/runtime/Delay.h"
#include "engine/animation/Curve.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "world/camera/GameCameraBorder.h"

namespace Tolvar::SDK {

enum class ZoomLevel : uint8_t { Close, Normal, Far, Swipe, NearClose };

/// What the player may not do with the map and the interface, as bits.
enum class Restrictions {
    None = 0,
    Clicks = 1,
    Zoom = 2,
    Move = 4,
    UI = 8,
    Show = 16,  // by the game itself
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
/// The first ones without the others.
constexpr Restrictions operator-(Restrictions a, Restrictions b) {
    return static_cast<Restrictions>(static_cast<int>(a) & ~static_cast<int>(b));
}

/// The eye over the map. Turns touches into scrolling, zooming, taps and long presses, shows things to the player, and
/// keeps the view inside the border of the scene.
///
/// It is orthographic and looks down at the ground, the plane of height 0, at a fixed angle. The point of the ground in
/// the middle of the picture is the scroll offset. Each scene with a map has one, with its own settings; restrictions
/// outlive it.
class GameCamera final : public Component {
public:
    static void Describe(TypeBuilder<GameCamera>& type);

    /// What designers say of a scene under the key "cam".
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

    // Events; a flag tells whether taps are allowed. -----------------------------------------------------------------

    static StaticEvent<> OnCameraInit, OnCameraUpdate;
    /// A press begins, wherever it is.
    static StaticEvent<bool> OnPreClick;
    static StaticEvent<bool> OnClick;
    /// A press on the map begins; it is dropped unless all say yes.
    static StaticEvent<bool()> OnClickValidate;
    /// One yes makes a long press of it, if it lasts.
    static StaticEvent<bool()> OnClickBeginCharge;
    static StaticEvent<float> OnClickCharging;
    /// The end comes with every press, also when nothing was charged.
    static StaticEvent<> OnClickCharged, OnClickEndCharge;
    static StaticEvent<> OnScrollBegin, OnScrollEnd;
    static StaticEvent<float> OnZoom;
    /// What was to be shown is, or something else is shown instead. Handlers hear it once; what they add themselves
    /// is forgotten, too.
    static StaticEvent<> OnCameraReach;
    static StaticEvent<> OnStopFollow, OnUpdateRestrictions;
    /// May point a tap, or a long press, to another object, or to none.
    static StaticEvent<Ref<SceneObject>&, bool> ClickTransfer;

    // Points ---------------------------------------------------------------------------------------------------------

    /// Where the view through a point of the world meets the ground.
    static Vec3 PointRaycast(Vec3 point) { return PointFlattenHeight(point); }
    static Vec3 PointRaycast(const Ray& ray);
    /// Points beside the view count as on its edge.
    static Vec3 PointViewport2World(Vec2 point);
    static Vec3 PointScreen2World(Vec2 point);
    /// The ground under the pointer; zero when that is off the screen.
    static Vec3 PointMouse();
    /// The middle of the view.
    static Vec3 PointCamera();
    static Vec2 PointObject2Screen(const Ref<SceneObject>& object);
    /// From a point of the ground to the one hidden by what stands there so high.
    static Vec3 PointHeightOffset(float height) { return heightPerCell * height; }
    /// The same for the middle of an object.
    static Vec3 PointHeightOffset(const ISizeDefine& object) { return PointHeightOffset(object.Size().y / 2); }
    /// The ground that a point hides.
    static Vec3 PointFlattenHeight(Vec3 point);
    /// The way along the view that leads one unit down.
    static Vec3 ScrollMod() { return heightPerCell - Up; }
    static Ref<Engine::Camera> GUICamera();

    // Showing --------------------------------------------------------------------------------------------------------

    /// Moves the view there, in so many seconds or as long as it takes.
    void Show(Vec3 point, float seconds = 0, bool useCameraOffset = false);
    /// The middle of its height, if that is known.
    void Show(SceneObject& object, float seconds = 0, bool useCameraOffset = false);
    void Show(SceneObject& object, float height, float seconds, bool useCameraOffset);
    void Show(const Ref<ISizeDefine>& target, float seconds = 0, bool useCameraOffset = false);
    void ShowInstant(Vec3 point, bool useCameraOffset = false);
    /// Leaves alone what is under way.
    void SetPosition(Vec3 point);
    Vec3 GetPosition() const { return scrollOffset; }
    void Follow(SceneObject& object, bool useCameraOffset = false);
    void Follow(const std::vector<Ref<SceneObject>>& objects, bool useCameraOffset = false);
    void StopFollow();
    bool IsShowing() const { return isShowing; }
    /// What is being followed.
    static std::vector<Ref<SceneObject>> CurrentShowTargets() {
        return instance ? instance->showTargets : std::vector<Ref<SceneObject>>();
    }
    /// How long the way there takes.
    float ShowDuration(Vec3 point) const;
    /// Sees what a camera at this place would see.
    void MoveTo(Vec3 position);
    /// Goes a share of the way to what another camera sees.
    void SyncCamera(const Engine::Camera& other, float weight = 1);
    void ShakeUniform(float force = 0.25f, float seconds = 0.33f);
    void ShakeNoise(float force = 0.25f, float seconds = 0.33f);
    void ShakeStop();

    /// Of scene objects, or of things with a place or an object, that nearest to the middle of the view.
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
    /// Where a running change will end.
    float ZoomTarget() const { return zoomChange.IsRunning() ? zoomTarget : zoom; }
    void Zoom(ZoomLevel level, bool instant = false) { Zoom(GetZoomValue(level), instant); }
    void Zoom(float level, bool instant = false);
    float GetZoomValue(ZoomLevel level) const { return zoomLevels.at(static_cast<size_t>(level)).Value; }
    void SetZoomValue(ZoomLevel level, float value) { zoomLevels.at(static_cast<size_t>(level)).Value = value; }
    /// Moves the view while something is dragged near the edge of the screen.
    void DoScreenBorderScroll(float area = 0.1f, float speed = 10);

    // Restrictions: each owner has one, and it ends with its owner. --------------------------------------------------

    using Owner = Ref<const Tracked>;
    /// What a permission lets through the restrictions of taps and of the interface. Whoever changes it later calls
    /// UpdateRestrictions.
    struct Allowed final : Counted {
        std::vector<Ref<SceneObject>> objects;
        std::vector<Ref<IObjectGetter>> getters;  // whatever shows them at the time

        void NoteChange() const { UpdateRestrictions(); }
    };

    static void Block(const Owner& owner, Restrictions restrictions);
    static void Unblock(const Owner& owner) { Block(owner, Restrictions::None); }
    /// Lifts restrictions, whoever set them, and lets these objects through those that stay.
    static void Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<SceneObject>> objects = {});
    static void Allow(const Owner& owner, Restrictions permissions, std::vector<Ref<IObjectGetter>> objects);
    static void Allow(const Owner& owner, Restrictions permissions, Shared<Allowed> allowed);
    static void Disallow(const Owner& owner);
    /// Those in force.
    static Restrictions GetRestrictions() { return currentRestrictions; }
    static Restrictions GetRestrictions(const Owner& owner);
    static bool GotRestictions(const Owner& owner) { return GetRestrictions(owner) != Restrictions::None; }
    static bool GotPermissions(const Owner& owner);
    /// Whether one of these is in force.
    static bool IsRestricted(Restrictions which) { return (currentRestrictions & which) != Restrictions::None; }
    static void UpdateRestrictions();
    static void ClearRestrictions();
    static bool CheckClickAllowed(Ref<SceneObject>& target, bool isLongPress);
    static bool CheckUIClickBlocked(const SceneObject& object, bool checkChildObjects = true);

    // Frame rate -----------------------------------------------------------------------------------------------------

    /// The player's choice, which the device remembers; below 1 it falls while nobody touches the screen.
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

    void ResetCamera();
    Vec3 GetPointClamped(Vec3 point, SoftBorderMode mode) const;
    void SetScrollOffset(Vec3 point);
    /// How far it could go.
    Vec3 ScrollBy(Vec3 way);
    static Vec3 GroundAt(Vec2 screenPoint) { return PointRaycast(camera->ScreenRay(screenPoint)); }
    void FitToScreen();

    // Input ----------------------------------------------------------------------------------------------------------

    Routine<> HandlePress();
    /// Ends with what was between the fingers.
    Routine<Vec2> Pinch();
    Routine<> Glide(Vec3 velocity);
    void EndGlide();
    void HandleWheel();

    // Zoom -----------------------------------------------------------------------------------------------------------

    // Sizes are half the height of the view. The zoom is about the shorter side: things are as large on a tall screen
    // as on a wide one.
    float ZoomToSize(float value) const;
    float SizeToZoom(float size) const;
    void CalculateMaxZoom();
    void SetZoom(float value);
    /// The ground under a point of the screen stays there.
    void ZoomAround(Vec2 screenPoint, float value);
    /// The values where a zoom by hand may end, in order.
    std::vector<float> SnapZooms() const;
    void SnapZoom(Vec2 screenPoint);
    // One change at a time, to zoomTarget.
    void ChangeZoom(float target, Routine<> change);
    void EndZoomChange();
    Routine<> OpenZoom();
    Routine<> AnimateZoom();
    Routine<> EaseZoom(Vec2 screenPoint);

    // Showing --------------------------------------------------------------------------------------------------------

    Vec3 ShowCameraOffset() const;
    /// Where the view belongs to show a point.
    Vec3 TransformToScrollOffset(Vec3 point) const;
    void StopMoves();
    void TakeFromPlayer();
    void GiveToPlayer();
    static void TellReach();
    Routine<> ShowRoutine(Vec3 point, float seconds);
    Routine<> FollowRoutine();
    /// Of what is being followed; false when nothing of that is left.
    bool PointCenter(Vec3& center) const;
    Routine<> ShakeUniformRoutine(float force, float seconds);
    Routine<> ShakeNoiseRoutine(float force, float seconds);

    // For designer events --------------------------------------------------------------------------------------------

    void ShowObject(SceneObject& object) { Show(object); }
    void FollowObject(SceneObject& object) { Follow(object); }
    void ZoomToLevel(ZoomLevel level) { Zoom(level); }
    // In the name of its object: the camera itself has restrictions that come and go with what it shows.
    void Restrict(Restrictions restrictions) { Block(&GetObject(), restrictions); }

    // The rest -------------------------------------------------------------------------------------------------------

    static void BlockUI(Canvas& canvas, std::vector<Canvas::Hit>& hits);
    void BlockOwn(Restrictions restrictions) { Block(this, GetRestrictions(this) | restrictions); }
    void UnblockOwn(Restrictions restrictions) { Block(this, GetRestrictions(this) - restrictions); }

    void LoadTargetFPS();
    void SetFPS(bool isPressed);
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
    // By the numbers of ZoomLevel.
    std::array<ZoomInfo, 5> zoomLevels{{{0.15f}, {0.55f}, {0.7f}, {0.9f}, {0.35f}}};
    float longPressDuration = 1;
    Vec2 showCameraOffset;
    Curve showApproachCurve{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
    float showDuration = 0.5f;
    Expression showDurationAdd = "sqrt(max(0, D-10))*0.1";
    int targetFPS = -1;
    int fpsMax = 60, fpsMid = 60, fpsMin = 60;

    Shared<SerializeData> sceneData;
    Vec3 scrollOffset, cameraOffset, shakeOffset;
    float zoom = 0, zoomPrev = 0, zoomTarget = 0, maxZoomCalculated = 1, wheelSteps = 0;
    bool isShowing = false;  // the view is led by the game
    bool hasControl = true;  // by the player
    bool useCameraOffset = false;
    std::vector<Ref<SceneObject>> showTargets;
    RoutineRef<> press, glide, show, zoomChange, shake, frameRate;
};

/// Holds queued calls while the interface is restricted.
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
