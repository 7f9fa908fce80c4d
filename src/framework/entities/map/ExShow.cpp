/*
 * Turns the various ways to name a target into one Request, which goes to a replacement handler
 * while one lives and to ShowObjectDefault() otherwise. The default keeps its single show in
 * runningShow: it ends the previous show, sets up the arrow and the camera, and then hooks
 * EndShow() to the camera's events. EndShow() undoes the set-up with the owner stored in the show.
 */
#include "entities/map/ExShow.h"

#include <algorithm>

#include "engine/physics/Shape.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/windows/GUIVignette.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneConnections.h"
#include "world/camera/GameCamera.h"
#include "world/map/Foreground.h"

namespace Tolvar::SDK {

namespace {

constexpr float ZoomPerShownCell = 0.7f * 0.05f;

struct RunningShow {
    Ref<SceneObject> target;
    ExShow::Owner owner;
    Ref<GameCamera> camera;
    std::optional<float> zoomBefore;
};

std::optional<RunningShow> runningShow;
Handler<void(const ExShow::Request&)> showOverride;

void OnTapDuringShow(bool areClicksAllowed);

// A tap on the way would end the show before the player has seen the target. The finger can still scroll afterwards.
void IgnoreEarlyTap() {
    const Ref<GameCamera> camera = runningShow ? runningShow->camera : nullptr;
    if (camera && camera->IsGameMoving()) camera->IgnoreTap();
}

void EndShow() {
    if (!runningShow) return;
    // The show is taken out of runningShow before anything is undone. If a call below leads back
    // here, it finds no show and returns.
    const RunningShow show = *std::exchange(runningShow, {});
    GameCamera::OnPreClick.Remove<&IgnoreEarlyTap>();
    GameCamera::OnClick.Remove<&OnTapDuringShow>();
    GameCamera::OnStopFollow.Remove<&EndShow>();
    GameCamera::OnCameraInit.Remove<&EndShow>();
    GameCamera::Disallow(show.owner);
    if (show.zoomBefore && show.camera) show.camera->Zoom(*show.zoomBefore);
    GUIVignette::Hide(1);
    FloatingGUI::Hide(show.owner);
    FloatingGUI::ClearVisible(show.owner);
}

void OnTapDuringShow(bool areClicksAllowed) {
    if (!runningShow) return;
    // Hides the arrow even if clicks are not allowed. It must come before EndShow(), which empties
    // runningShow and with it the owner.
    FloatingGUI::SetVisible(runningShow->owner, false);
    if (areClicksAllowed) EndShow();
}

// A handler whose owner has died stays stored but no longer counts, so requests fall back to the
// default by themselves.
bool IsShowOverridden() { return showOverride.IsSet() && showOverride.IsLiving(); }

void RequestShow(const ExShow::Request& request) {
    IsShowOverridden() ? showOverride(request) : ExShow::ShowObjectDefault(request);
}

void PointAtShown(const ExShow::Owner& owner, SceneObject& target, Vec3 offset) {
    if (FloatingGUI::GetTarget(owner) == &target) return;
    if (offset == Vec3()) offset = Up;
    if (const Ref<IObjectGetter> thing = target.Find<IObjectGetter>(); thing && thing->GetGameObject()) {
        return FloatingGUI::ArrowShow(owner, *thing, offset);
    }
    // Lifts the arrow above tall targets: an offset with y = 1 becomes 3 for a target 3 high and
    // stays 1 for one 0.5 high.
    if (const Ref<ISizeDefine> sized = target.Find<ISizeDefine>()) offset.y *= std::max(sized->Size().y, 1.0f);
    FloatingGUI::ArrowShow(owner, &target, offset);
}

}  // namespace

void ExShow::Reset() {
    runningShow = {};
    showOverride = {};
}

Ref<SceneObject> ExShow::Target() { return runningShow ? runningShow->target : nullptr; }

void ExShow::OverrideShowObject(const Action<const Request&>& handler) { showOverride = handler.AsHandler(); }

void ExShow::ShowObject(const Owner& owner, const EntityData& record) {
    const std::vector<Ref<EntityBase>>& entities = PlayerEntities::Current()->GetEntities(record);
    if (entities.empty()) {
        ShowWayHome(owner);
    } else {
        ShowObject(owner, std::vector<Ref<IObjectGetter>>(entities.begin(), entities.end()));
    }
}

void ExShow::ShowObject(const Owner& owner, const std::vector<Ref<IObjectGetter>>& things) {
    std::vector<Ref<SceneObject>> objects;
    for (const Ref<IObjectGetter>& thing : things) {
        if (thing && thing->GetGameObject()) objects.push_back(thing->GetGameObject());
    }
    if (objects.empty() && !things.empty() && things.front()) return ShowObject(owner, *things.front());
    // While the owner already has an arrow, the first object is shown instead of the nearest, so
    // the choice does not depend on where the camera is.
    if (!objects.empty() && FloatingGUI::DoesExists(owner)) objects.resize(1);
    ShowObject(owner, objects);
}

void ExShow::ShowObject(const Owner& owner, const IObjectGetter& thing) {
    if (thing.GetGameObject()) return ShowObject(owner, thing.GetGameObject());
    const auto* const placed = dynamic_cast<const IPositionDefine*>(&thing);
    // Without a replacement handler nothing happens here, not even a camera move to the position.
    if (placed != nullptr && IsShowOverridden()) ShowObject(placed->Position(), owner, Options());
}

void ExShow::ShowObject(const Owner& owner, const std::vector<Ref<SceneObject>>& objects) {
    if (!objects.empty()) ShowObject(owner, GameCamera::FindNearest(objects));
}

bool ExShow::ShowWayHome(const Owner& owner) {
    if (PlayerSceneManager::IsMainScene()) return false;
    const auto exits = SceneConnectionData::GetConnections(PlayerSceneManager::Instance()->Main());
    if (!exits.empty()) ShowObject(owner, Ref(&exits.front()->GetObject()));
    // True means only that this is not the main scene; it is also returned if there was no exit to
    // show.
    return true;
}

void ExShow::ShowObject(const Ref<SceneObject>& object, const Owner& owner, const Options& options) {
    if (object) RequestShow({object, object->Position(), owner, options});
}

void ExShow::ShowObject(Vec3 position, const Owner& owner, const Options& options) {
    RequestShow({nullptr, position, owner, options});
}

void ExShow::ShowObject(const IPositionDefine& source, const Owner& owner, const Options& options) {
    const auto* thing = dynamic_cast<const IObjectGetter*>(&source);
    RequestShow({thing != nullptr ? thing->GetGameObject() : nullptr, source.Position(), owner, options});
}

void ExShow::ShowObjectDefault(const Request& request) {
    const Ref<GameCamera> camera = GameCamera::Instance();
    if (!camera) return;
    if (!request.target) return camera->Show(request.position);
    GUIManager::CloseAllWindows(true);
    EndShow();
    // Closing windows and ending the old show run other code, which may leave this reference
    // empty, so it is tested again before it is dereferenced.
    if (!request.target) return;

    SceneObject& target = *request.target;
    // The show stores this owner and not the request's, which may be empty: EndShow() needs the
    // key that was really used.
    const Owner owner = request.owner ? request.owner : Owner(camera);
    Foreground::Bring(target);
    PointAtShown(owner, target, request.options.offset);
    FloatingGUI::SetVisible(owner, true);
    runningShow = {&target, owner, camera, {}};
    // Must be read before Zoom() is called below, or the show would later restore its own
    // close-up. EndShow() has already asked for the zoom from before a replaced show.
    if (request.options.needGetBackZoom) runningShow->zoomBefore = camera->ZoomTarget();

    GameCamera::Allow(owner, Restrictions::None, std::vector<Ref<SceneObject>>{&target});
    camera->Follow(target);
    if (const Ref<Shape> shape = target.Find<Shape>()) {
        const Vec3 size = shape->WorldBounds().size;
        // Bounds of 4 by 6 give 10 * 0.035 = 0.35.
        camera->Zoom((size.x + size.z) * ZoomPerShownCell);
    } else {
        camera->Zoom(ZoomLevel::Close);
    }
    if (request.options.showVignette) GUIVignette::Show(1);
    // Hooked last, so that camera events raised by the set-up above do not reach these handlers
    // and end the new show at once.
    GameCamera::OnPreClick.Add<&IgnoreEarlyTap>();
    GameCamera::OnClick.Add<&OnTapDuringShow>();
    GameCamera::OnStopFollow.Add<&EndShow>();
    GameCamera::OnCameraInit.Add<&EndShow>();  // the player has travelled to another map
}

}  // namespace Tolvar::SDK
