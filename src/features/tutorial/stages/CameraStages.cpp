/*
 * Moves and zooms the shared GameCamera for tutorial stages, or ends its following. Stages that
 * only give an order complete inside Begin, while the others complete from a routine that spans
 * several frames. MoveAt and Path stop their routine in End; Move doesn't, so its remaining steps
 * go on after the stage and it has to check whether it may still complete. The camera can
 * disappear during a wait, so the routines test it again before they use it.
 */
#include "tutorial/stages/CameraStages.h"

#include "engine/animation/Spline.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

/// Returns the position for which GameCamera::MoveTo changes neither the view nor the zoom.
Vec3 PositionForCurrentZoom(const GameCamera& camera) {
    // A view narrower than it is high shortens the distance; a wider one uses Size as it is. With
    // Size 10 and Aspect 0.5 the distance is 5. If ScrollMod is (0, -3, 4), its length is 5, so
    // the result lies (0, 3, -4) from the camera's position.
    const float distance = GameCamera::Camera()->Size() * std::min(GameCamera::Camera()->Aspect(), 1.0f);
    return camera.GetPosition() - GameCamera::ScrollMod() * (distance / GameCamera::ScrollMod().Length());
}

}  // namespace

void TutorialActionCameraMove::Describe(TypeBuilder<TutorialActionCameraMove>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Camera/Move")
        .Constant("Description", "Двигает камеру к цели.")
        .Field("Zoom", &TutorialActionCameraMove::Zoom)
        .Field("offset", &TutorialActionCameraMove::offset)
        .Field("Follow", &TutorialActionCameraMove::Follow)
        .Field("ShowAll", &TutorialActionCameraMove::ShowAll)
        .Field("WaitForAnimation", &TutorialActionCameraMove::WaitForAnimation);
}

void TutorialActionCameraMove::Begin() {
    Start(PlayInOrder());
    // Completion happens in one of two places: here, or at the end of PlayInOrder if
    // WaitForAnimation is set.
    if (!WaitForAnimation) Complete();
}

Routine<> TutorialActionCameraMove::PlayInOrder() {
    // The stage can end, or begin again, while this routine is waiting. The last line compares the
    // phase so that an old routine doesn't complete a newer run.
    const uint32_t begunIn = Phase();
    const Ref<GameCamera> camera = GameCamera::Instance();
    const float change = camera->GetZoomValue(Zoom) - camera->GetZoom();
    // A positive change is a zoom out. Going from 5 to 8 gives 3, so the zoom comes first and has
    // half a second before the move; going from 8 to 5 moves first. A change below 0.05 skips the
    // wait as well.
    const bool playZoomFirst = change > 0, skipZoom = std::abs(change) < 0.05f;
    if (playZoomFirst) {
        camera->Zoom(Zoom, skipZoom);
        if (!skipZoom) co_await Seconds(0.5);
    }
    if (camera) {
        Move(*camera);
        camera->MakeRoomForSpeech();
        // The event is observed only now, because a new move first reports the end of the one that it replaces.
        doContinue = false;
        Listen(GameCamera::OnCameraReach, [this] { doContinue = true; });
        // The deadline keeps the routine going if no arrival is reported, for example because Move
        // found nothing to show.
        const double endTime = Time::RealNow() + camera->ShowDurationDefault();
        while (!doContinue && Time::RealNow() < endTime) co_await Frame();
        // Drops the listener, so that later camera moves no longer set the flag.
        subscriptions.Clear();
    }
    if (camera && !playZoomFirst) {
        camera->Zoom(Zoom, skipZoom);
        if (!skipZoom) co_await Seconds(1);
    }
    if (WaitForAnimation && Phase() == begunIn) Complete();
}

void TutorialActionCameraMove::Move(GameCamera& camera) {
    std::vector<Ref<EntityBase>> entities = GetTargets();
    if (entities.empty()) {
        const Ref<SceneObject> object = UITargets().empty() ? nullptr : UITargets().front();
        // An object with a Rect is part of the canvas, so the camera stays where it is.
        if (!object || object->Find<Rect>()) return;
        return Follow ? camera.Follow(*object) : camera.Show(object->Position());
    }
    if (Follow) {
        const std::vector<Ref<SceneObject>> views = TargetViews(*this);
        if (views.empty()) return;
        return views.size() == 1 ? camera.Follow(*views.front()) : camera.Follow(views);
    }
    // The list can't be empty here, so shrinking it to one is valid and the division below never
    // has a zero divisor.
    if (!ShowAll) entities.resize(1);
    Vec3 sum;
    for (const Ref<EntityBase>& entity : entities) {
        // The offset is added once per entity and divided out again, so it counts once. Entities
        // at x 2 and 6 with an offset of 1 give 3 + 7 = 10, halved to 5: their centre 4 plus 1.
        sum += entity->ViewObjectWorldPosition() + offset;
        const auto place = entity->GetData<ComponentMapObjectData>();
        if (place && place->GetMapObject()) sum += GameCamera::PointHeightOffset(*place->GetMapObject());
    }
    camera.Show(sum / static_cast<float>(entities.size()));
}

void TutorialActionCameraMoveAt::Describe(TypeBuilder<TutorialActionCameraMoveAt>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Camera/MoveAt")
        .Field("CameraTransformPosition", &TutorialActionCameraMoveAt::CameraTransformPosition)
        .Field("Duration", &TutorialActionCameraMoveAt::Duration)
        .Field("TransformCamera", &TutorialActionCameraMoveAt::TransformCamera);
}

void TutorialActionCameraMoveAt::Begin() {
    const Ref<GameCamera>& camera = GameCamera::Instance();
    camera->StopFollow();
    if (TransformCamera) {
        camera->ShowInstant(camera->GetPosition());  // Ends a running move, which would pull the view away.
        Start(Mover());
        return;
    }
    camera->Show(CameraTransformPosition, Duration);
    // Show takes over the Duration by itself, so this variant doesn't hold up the stage.
    Complete();
}

void TutorialActionCameraMoveAt::End() { StopAll(); }

Routine<> TutorialActionCameraMoveAt::Mover() {
    const Ref<GameCamera> camera = GameCamera::Instance();
    const Vec3 goal = CameraTransformPosition;
    // A goal on the ground keeps the zoom, so the whole move stays on the ground.
    const Vec3 start = goal.y > 0 ? PositionForCurrentZoom(*camera) : camera->GetPosition();
    float progress = 0;
    Vec3 position;
    do {
        // A Duration of zero or less jumps to the goal instead of dividing by it. With a Duration
        // of 2, a frame of 0.5 seconds adds 0.25; the limit of 1 keeps a long frame from
        // overshooting.
        progress = Duration > 0 ? std::min(1.0f, progress + static_cast<float>(Time::Delta()) / Duration) : 1;
        position = Lerp(start, goal, progress);
        camera->MoveTo(position, GameCamera::FinalizeZoom::No);
        co_await Frame();
    } while (camera && progress < 1 && (position - goal).SquaredLength() > 0.25f);
    co_await Frame();
    // The loop also ends within half a unit of the goal, since 0.25 is a squared distance. This
    // call covers the rest.
    if (camera) camera->MoveTo(goal, GameCamera::FinalizeZoom::No);
    Complete();
}

void TutorialActionCameraPath::Describe(TypeBuilder<TutorialActionCameraPath>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Camera/Path")
        .Field("path", &TutorialActionCameraPath::path)
        .Field("easing", &TutorialActionCameraPath::easing);
}

void TutorialActionCameraPath::PathElement::Describe(TypeBuilder<PathElement>& type) {
    type.Field("Position", &PathElement::Position).Field("Time", &PathElement::Time);
}

void TutorialActionCameraPath::Begin() {
    // A curve needs points, so an empty path counts as already flown.
    if (path.empty()) return Complete();
    Start(PathRoutine());
}

void TutorialActionCameraPath::End() { StopAll(); }

Routine<> TutorialActionCameraPath::PathRoutine() {
    std::vector<Vec3> points;
    float seconds = 0;
    for (const PathElement& element : path) {
        points.push_back(element.Position);
        seconds += element.Time;
    }
    const Spline curve(std::move(points));
    for (float progress = 0; progress < 1 && GameCamera::Instance();) {
        GameCamera::Instance()->ShowInstant(curve.Place(Eased(easing, progress)));
        // Times of 1, 2 and 3 add up to 6 seconds, so a frame of 0.03 seconds adds 0.005. A sum of
        // zero sets the progress to 1, and the loop runs only once.
        progress += seconds > 0 ? static_cast<float>(Time::Delta()) / seconds : 1;
        co_await Frame();
    }
    Complete();
}

void TutorialActionCameraStopFollow::Describe(TypeBuilder<TutorialActionCameraStopFollow>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Camera/StopFollow")
        .Constant("Description", "Отменяет следование за целью.");
}

void TutorialActionCameraStopFollow::Begin() {
    GameCamera::Instance()->StopFollow();
    Complete();
}

void TutorialActionCameraZoom::Describe(TypeBuilder<TutorialActionCameraZoom>& type) {
    type.Base<TutorialAction>().Constant("Name", "Camera/Zoom").Field("Zoom", &TutorialActionCameraZoom::Zoom);
}

void TutorialActionCameraZoom::Begin() {
    GameCamera::Instance()->Zoom(Zoom);
    Complete();
}

}  // namespace Tolvar::SDK
