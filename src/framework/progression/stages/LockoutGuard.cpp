#include "progression/stages/LockoutGuard.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/input/Pointers.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "entities/base/EntityBase.h"
#include "progression/stages/StageTargets.h"
#include "progression/stages/Tutorial.h"
#include "progression/stages/Tutorials.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

struct Watched {
    std::vector<Ref<Component>> owners;
    Vec3 view;              // in the last frame
    double idleSince = 0;   // when the view last moved
    double lastChance = 0;  // when a stage last began or ended, or a press found something to tap
} watched;

// Other roots, such as the observers of achievements, run stages even while the player can do nothing.
void NoteStep(TutorialStage& stage) {
    const auto restrictsInput = [root = stage.Root()](const Ref<Component>& owner) {
        return owner && dynamic_cast<ITutorialStageController&>(*owner).Root() == root;
    };
    if (std::ranges::any_of(watched.owners, restrictsInput)) watched.lastChance = Time::Now();
}

bool IsInSight(const Ref<SceneObject>& object) {
    const Vec2 size = Screen::Size(), margin = size * 0.05f;
    return Rectangle{margin, size - margin * 2}.Contains(GameCamera::PointObject2Screen(object));
}

/// Moves the view to the targets of a lesson that restricts the camera, if none of them can be seen.
void KeepInSight(ITutorialStageController& owner) {
    if (dynamic_cast<Tutorial*>(owner.Root()) == nullptr) return;  // The acts of quests may show other places.
    std::vector<Ref<SceneObject>> objects;
    for (const Ref<EntityBase>& entity : owner.TargetLists().Entities) {
        if (entity && entity->ViewGameObject()) objects.push_back(entity->ViewGameObject());
    }
    if (objects.empty() || std::ranges::any_of(objects, IsInSight)) return;
    GameCamera::Instance()->StopFollow();
    GameCamera::Instance()->Show(*GameCamera::FindNearest(objects));
    GameCamera::Instance()->MakeRoomForSpeech();
}

void WatchCamera() {
    std::erase_if(watched.owners,
                  [](const Ref<Component>& owner) { return !owner || !GameCamera::GotRestictions(owner); });
    const Ref<GameCamera>& camera = GameCamera::Instance();
    if (watched.owners.empty() || !camera) return;
    constexpr double StartingTime = 0.25;  // A move that has been requested takes a few frames to begin.
    if (std::exchange(watched.view, camera->GetPosition()) != camera->GetPosition()) watched.idleSince = Time::Now();
    if (Time::Now() < watched.idleSince + StartingTime || !GameCamera::IsRestricted(Restrictions::Move)) return;
    watched.idleSince = Time::Now();
    for (const Ref<Component>& owner : std::vector(watched.owners)) {
        if (owner) KeepInSight(dynamic_cast<ITutorialStageController&>(*owner));
    }
}

bool CanTapAt(Vec2 point) {
    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(point);
    if (!hits.empty()) {
        const Ref<SceneObject>& front = hits.front().object;
        return front && (front->FindAbove<IPointerClick>() || front->FindAbove<IPointerDrag>());
    }
    Ref<SceneObject> object = Map::GetObjectAt(point, 0);
    return GameCamera::CheckClickAllowed(object, false);
}

/// Tries points that are closer to each other than the smallest button is wide.
bool CanTapAnything() {
    constexpr float ButtonsAcross = 18;  // the shorter side of the screen
    const Vec2 size = Screen::Size();
    const float step = std::min(size.x, size.y) / ButtonsAcross;
    for (float y = step / 2; y < size.y; y += step) {
        for (float x = step / 2; x < size.x; x += step) {
            if (CanTapAt({x, y})) return true;
        }
    }
    return false;
}

void GiveInputBack() {
    Log::Error("The input was restricted with nothing to tap");
    for (const Ref<Tutorial>& lesson : std::vector(Tutorials::ActiveTutorials())) {
        if (lesson && !lesson->IsWeak()) lesson->Stop();
    }
    GameCamera::UnblockForced();
}

// A cutscene that the player only watches isn't interrupted.
void NotePress() {
    constexpr double Patience = 15;  // seconds
    // A carried object can always be moved, because a tap on the map brings it back into view.
    if (!GameCamera::IsRestricted(Restrictions::UI) || !GameCamera::Instance() || Map::DraggedObject()) return;
    if (CanTapAnything()) {
        watched.lastChance = Time::Now();
    } else if (Time::Now() - watched.lastChance >= Patience) {
        GiveInputBack();
    }
}

}  // namespace

void LockoutGuard::SubscribeEvents() {
    Tutorials::OnStageUpdate.Add<&WatchCamera>();
    TutorialStage::OnStageBegin.Add<&NoteStep>();
    TutorialStage::OnStageEnd.Add<&NoteStep>();
    Pointers::OnPressBegins.Add<&NotePress>();
}

void LockoutGuard::Reset() { watched = {}; }

void LockoutGuard::Watch(Component& owner) {
    if (std::ranges::count(watched.owners, Ref(&owner)) == 0) watched.owners.emplace_back(&owner);
}

}  // namespace Tolvar::SDK
