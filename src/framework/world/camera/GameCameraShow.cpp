/*
 * Moves the camera on behalf of the game: to a place, along with a group of objects, or in a
 * shake. Show and Follow take scrolling from the player through the camera's own Move restriction,
 * run one routine kept in `show`, and write the scroll offset at the end of frames. On arrival
 * they lift the restriction and raise OnCameraReach. Shakes have their own routine and offset, so
 * they can run during a move.
 */
#include "engine/chance/Noise.h"
#include "engine/chance/Random.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/physics/Shape.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<> GameCamera::OnCameraReach;
constinit StaticEvent<> GameCamera::OnStopFollow;

namespace {

bool IsValidTarget(Vec3 point) {
    // The sum is NaN as soon as one coordinate is, so a single test covers all three.
    const bool isValid = !std::isnan(point.x + point.y + point.z);
    if (!isValid) Log::Warning("Invalid target position: ({}, {}, {})", point.x, point.y, point.z);
    return isValid;
}

// A size component takes precedence over the collision box. An object with neither has height 0
// and is shown at its position.
float HeightOf(const SceneObject& object) {
    if (const auto sized = object.Find<ISizeDefine>()) return sized->Size().y;
    const auto box = object.Find<BoxShape>();
    return box ? box->WorldBounds().size.y : 0;
}

// The part of a move that this frame covers: 0.02 seconds of a move of 0.5 seconds give 0.04. The
// lower bound prevents a division by zero.
float FrameShare(float seconds) { return static_cast<float>(Time::Delta()) / std::max(seconds, 0.001f); }

}  // namespace

// Control of the view -------------------------------------------------------------------------------------------------

void GameCamera::StopMoves() {
    // A press that began during a move still waits for its end. One that has just ended may still be a tap.
    if (press.IsRunning() && Input::IsHeld() && !IsGameMoving()) {
        Restart(press, ResumePress());
        OnClickEndCharge.Raise();  // lets listeners hide their long-press feedback
    }
    glide.Stop();
    show.Stop();
    // The list is emptied before the event, so listeners already find nothing being followed.
    if (!std::exchange(showTargets, {}).empty()) OnStopFollow.Raise();
}

void GameCamera::TakeFromPlayer() {
    // Must be asked before StopMoves ends the move. A replaced move won't arrive any more, so
    // those waiting for it are told now.
    const bool isReplacing = IsShowing();
    StopMoves();
    if (isReplacing) TellReach();
    isSpeechExpected = false;
    BlockOwn(Restrictions::Move);
}

void GameCamera::GiveToPlayer() {
    show = {};  // The routine may still have listeners to tell.
    UnblockOwn(Restrictions::Move);
}

void GameCamera::TellReach() {
    Guard(instance.Get(), [] { OnCameraReach.Raise(); });
    // Listeners are dropped after one call and have to subscribe again for the next move.
    OnCameraReach.Clear();
}

// Places --------------------------------------------------------------------------------------------------------------

void GameCamera::Show(Vec3 point, float seconds, bool withCameraOffset) {
    // A refused call returns before TakeFromPlayer, so a move that is already running goes on.
    if (IsRestricted(Restrictions::Show) || !IsValidTarget(point)) return;
    TakeFromPlayer();
    useCameraOffset = withCameraOffset;
    Restart(show, ShowRoutine(point, seconds));
}

void GameCamera::Show(SceneObject& object, float seconds, bool withCameraOffset) {
    Show(object, HeightOf(object), seconds, withCameraOffset);
}

void GameCamera::Show(SceneObject& object, float height, float seconds, bool withCameraOffset) {
    Show(object.Position() + PointHeightOffset(height / 2), seconds, withCameraOffset);
}

void GameCamera::Show(const Ref<ISizeDefine>& target, float seconds, bool withCameraOffset) {
    if (!target) {
        Log::Error("Null target!");
        return;
    }
    // The interface itself gives no position, so the object comes from the component that
    // implements it or from a getter. If it is neither, nothing is shown.
    Ref<SceneObject> object;
    if (const auto* component = dynamic_cast<Component*>(target.Get())) {
        object = &component->GetObject();
    } else if (const auto* getter = dynamic_cast<IObjectGetter*>(target.Get())) {
        object = getter->GetGameObject();
    }
    if (object) Show(*object, target->Size().y, seconds, withCameraOffset);
}

Routine<> GameCamera::ShowRoutine(Vec3 point, float seconds) {
    co_await Frame();
    // Read after a frame has passed, so scrolling up to then is included and the move starts
    // without a jump.
    const Vec3 start = scrollOffset;
    if (seconds <= 0) seconds = ShowDuration(TransformToScrollOffset(point));
    // The middle of the view can come closer to the border while the view zooms in.
    const auto isOutOfReach = [&] {
        const Vec3 middle = point + RoomForSpeech();
        return TransformToScrollOffset(middle) != PointFlattenHeight(middle);
    };
    // Usually ends when `way` reaches 1. While a zoom still runs and the border keeps the view off
    // the point, it goes on with `way` at 1, so the view closes in as the zoom makes room.
    for (float way = 0; way < 1 || (zoomChange.IsRunning() && isOutOfReach());) {
        co_await EndOfFrame();
        way = std::min(way + FrameShare(seconds), 1.0f);
        // Computed anew in each pass, because the zoom shifts the limits and a speech may become
        // expected during the move.
        const Vec3 target = TransformToScrollOffset(point + RoomForSpeech());
        SetScrollOffset(Lerp(start, target + ShowCameraOffset(), Clamp01(showApproachCurve.At(way))));
    }
    // Control goes back before the listeners are told. In the other order, a listener that starts
    // a new move would have its routine and its restriction removed here.
    GiveToPlayer();
    TellReach();
}

// Unlike Show, this also works under Restrictions::Show, and it doesn't raise OnCameraReach.
void GameCamera::ShowInstant(Vec3 point, bool withCameraOffset) {
    if (!IsValidTarget(point)) return;
    StopMoves();
    useCameraOffset = withCameraOffset;
    SetPosition(point);
    GiveToPlayer();
}

void GameCamera::SetPosition(Vec3 point) {
    if (IsValidTarget(point)) SetScrollOffset(TransformToScrollOffset(point) + ShowCameraOffset());
}

Vec3 GameCamera::TransformToScrollOffset(Vec3 point) const {
    return GetPointClamped(PointFlattenHeight(point), SoftBorderMode::Instant);
}

Vec3 GameCamera::ShowCameraOffset() const {
    if (!useCameraOffset) return {};
    // Half of the offset goes to each ground axis: with limits 2 and 6, zoom 0.5 gives 4, hence 2
    // along x and 2 along z.
    const float offset = Lerp(showCameraOffset.x, showCameraOffset.y, zoom) / 2;
    return {offset, 0, offset};
}

float GameCamera::HeightOfSpeech() {
    constexpr float Narrow = 1.55f;
    constexpr float Height = 455;  // of the counters, the speech and an arrow below them, in canvas units
    const Vec2 size = Screen::Size();
    // 1920 by 1080 is wide, as 1920 exceeds 1674, and needs no room. 1024 by 768 doesn't exceed
    // 1190.4 and gets the scaled height.
    return size.x > size.y * Narrow ? 0 : Height * Canvas::ScaleOn(size);
}

// Returns the way along the ground from what is shown to the middle of the view.
Vec3 GameCamera::RoomForSpeech() const {
    const Vec2 middle = Screen::Size() / 2;
    const float height = isSpeechExpected ? HeightOfSpeech() : 0;
    // On a screen 1000 high, a speech of 600 passes the middle by 100, and the view moves by the
    // ground distance between those heights. A speech of 400 leaves the view centred.
    return height > middle.y ? PointScreen2World({middle.x, height}) - PointScreen2World(middle) : Vec3();
}

float GameCamera::ShowDuration(Vec3 point) const {
    const float distance = Distance(PointFlattenHeight(point), scrollOffset);
    return showDuration + static_cast<float>(showDurationAdd.Evaluate({{"D", distance}}));
}

void GameCamera::MoveTo(Vec3 position, FinalizeZoom finalize) {
    showTargets.clear();
    const float distance = position.y * ScrollMod().Length();
    // The zoom comes first, because the limits applied to the scroll offset below depend on it. A
    // height of zero or less keeps the current zoom.
    if (distance > 0) TakeZoom(SizeToFreeZoom(distance / std::min(camera->Aspect(), 1.0f)), finalize);
    SetScrollOffset(TransformToScrollOffset(position));
}

void GameCamera::SyncCamera(const Engine::Camera& other, float weight, FinalizeZoom finalize) {
    showTargets.clear();
    weight = Clamp01(weight);
    SetScrollOffset(Lerp(scrollOffset, PointFlattenHeight(other.GetObject().Position()), weight));
    TakeZoom(Lerp(zoom, SizeToFreeZoom(other.Size()), weight), finalize);
}

// Following objects ---------------------------------------------------------------------------------------------------

void GameCamera::Follow(SceneObject& object, bool withCameraOffset) {
    if (object.IsActiveInScene()) Follow(std::vector<Ref<SceneObject>>{&object}, withCameraOffset);
}

void GameCamera::Follow(const std::vector<Ref<SceneObject>>& objects, bool withCameraOffset) {
    if (IsRestricted(Restrictions::Show)) return;
    const std::vector<Ref<SceneObject>> targets = objects;  // copied, because `objects` may be showTargets itself
    TakeFromPlayer();
    // Set only after TakeFromPlayer, because its StopMoves empties this list.
    showTargets = targets;
    useCameraOffset = withCameraOffset;
    Restart(show, FollowRoutine());
}

// Once the camera has arrived, the player can scroll again, which ends the following.
Routine<> GameCamera::FollowRoutine() {
    Vec3 center;
    if (!PointCenter(center)) {
        showTargets.clear();
        GiveToPlayer();
        co_return;
    }
    const Vec3 start = scrollOffset;
    const float seconds = ShowDuration(center);
    // Has no end of its own: `way` stays at 1, and the view keeps up with the moving targets until
    // none is left or the player takes over.
    for (float way = 0;; way = std::min(way + FrameShare(seconds), 1.0f)) {
        co_await EndOfFrame();
        if (!PointCenter(center)) break;
        const Vec3 goal = GetPointClamped(center + RoomForSpeech(), SoftBorderMode::Instant) + ShowCameraOffset();
        SetScrollOffset(Lerp(start, goal, Clamp01(showApproachCurve.At(way))));
        if (!IsGameMoving()) {
            if (Input::IsHeld() && !IsRestricted(Restrictions::Map)) break;
        } else if (way >= 1 || (goal - scrollOffset).SquaredLength() < 0.25f) {
            // Reached on arrival or within 0.5 units of the goal, since 0.25 bounds the squared
            // distance. The player may scroll from here on, although the routine continues.
            UnblockOwn(Restrictions::Move);
            TellReach();
        }
    }
    showTargets.clear();
    GiveToPlayer();
    OnStopFollow.Raise();
}

void GameCamera::StopFollow() {
    if (showTargets.empty()) return;
    StopMoves();
    GiveToPlayer();
}

bool GameCamera::PointCenter(Vec3& center) const {
    Vec3 sum;
    int count = 0;
    for (const Ref<SceneObject>& object : showTargets) {
        if (!object || !object->IsActiveInScene()) continue;
        const Vec3 point = PointFlattenHeight(object->Position()) + PointHeightOffset(HeightOf(*object) / 2);
        if (std::isnan(point.x + point.z)) continue;
        sum += point;
        ++count;
    }
    // The mean of the active targets: x 2 and 6 give 4. If none is left, `center` keeps its value
    // and the result is false.
    if (count > 0) center = sum / static_cast<float>(count);
    return count > 0;
}

// Shakes --------------------------------------------------------------------------------------------------------------

void GameCamera::ShakeUniform(float force, float seconds) {
    ShakeStop();
    Restart(shake, ShakeUniformRoutine(force, seconds));
}

void GameCamera::ShakeNoise(float force, float seconds) {
    ShakeStop();
    Restart(shake, ShakeNoiseRoutine(force, seconds));
}

void GameCamera::ShakeStop() {
    shake.Stop();
    // A routine stopped midway doesn't reach its own reset, and the view would stay displaced.
    shakeOffset = {};
}

Routine<> GameCamera::ShakeUniformRoutine(float force, float seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end;) {
        const float angle = Random::Shared().Between(0, 2 * Pi);
        shakeOffset = Vec3{std::cos(angle), std::sin(angle), 0} * force;
        // Holds a direction for three physics steps. The end time is tested only between
        // directions, so the shake can last slightly longer than `seconds`.
        for (int step = 0; step < 3; ++step) co_await FixedStep();
    }
    shakeOffset = {};
}

Routine<> GameCamera::ShakeNoiseRoutine(float force, float seconds) {
    const auto moveTowards = [&](Vec3 goal, float rate) {
        shakeOffset += (goal - shakeOffset) * Clamp01(static_cast<float>(Time::Delta()) * rate);
    };
    for (const double end = Time::Now() + seconds; Time::Now() < end; co_await Frame()) {
        const float place = static_cast<float>(Time::Now()) * force;
        // `force` sets how fast the noise is traversed and followed, not how far it reaches: a
        // noise value of 0.75 gives 0.025 at any force.
        moveTowards({Noise(0, place) * 0.1f - 0.05f, 0, Noise(place, place) * 0.1f - 0.05f}, force);
    }
    // Eases back after `seconds` have passed, until the offset is shorter than about 0.03.
    for (; shakeOffset.SquaredLength() > 0.001f; co_await Frame()) moveTowards({}, 1);
    shakeOffset = {};
}

}  // namespace Tolvar::SDK
