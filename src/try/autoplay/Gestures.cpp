/*
 * Writes gestures as script lines for `run` and computes the screen points in them. Places in the
 * world are projected by the camera and objects are located by Stage, so a point holds only until
 * the view moves: scrolling has to come before computing. A drag is a press, some moves and a
 * release, spread over several lines; Build and PutDown begin one and leave its end to Drop.
 */
#include "try/autoplay/Gestures.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Screen.h"
#include "engine/scene/Scene.h"
#include "try/Screenplay.h"
#include "try/Stage.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Try {

namespace {

constexpr int SearchRings = 40;  // how many cells away free ground is looked for

std::string AsTarget(Vec2 point) { return fmt::format("{:.0f} {:.0f}", point.x, point.y); }

Vec2 OnScreen(Vec3 place) {
    const Vec3 point = Camera::Main()->WorldToScreen(place);
    return {point.x, point.y};
}

}  // namespace

std::string Gestures::Labelled(std::string_view key) { return fmt::format("\"{}\"", SDK::Language::Get(key)); }

std::string Gestures::PointOf(const SceneObject& object) { return AsTarget(Stage::PlaceOf(object)); }

// Runs no line; the lookup alone gives the answer, by throwing a Failure or not.
bool Gestures::CanTap(const std::string& target) {
    try {
        size_t next = 0;
        Stage::Find({target}, next);
        return true;
    } catch (const Failure&) {
        return false;
    }
}

void Gestures::Tap(const std::string& target) const {
    Do("tap " + target);
    Do("wait 0.45");
}

bool Gestures::TryTap(const std::string& target) const {
    try {
        Tap(target);
        return true;
    } catch (const Failure&) {
        return false;
    }
}

bool Gestures::TryTapButton(std::string_view key) const {
    const std::string& text = SDK::Language::Get(key);
    // When a tap fails, any_of goes on to the next label, and it stops after the first success, so
    // one button is tapped at most.
    return std::ranges::any_of(Scenes::FindAll<Label>(), [&](const Ref<Label>& label) {
        return label->Text() == text && label->GetObject().FindAbove<Button>() &&
               Stage::IsReachable(label->GetObject()) && TryTap(PointOf(label->GetObject()));
    });
}

void Gestures::LookAt(Vec3 place) const {
    if (!SDK::GameCamera::IsRestricted(SDK::Restrictions::Move)) Do(fmt::format("look {} {}", place.x, place.z));
}

void Gestures::Tap(const SDK::EntityBase& entity) {
    constexpr Vec3 Roof{0, 0.9f, 0};  // visible even if other buildings stand in front
    constexpr Vec3 Spots[] = {{0, 0, 0}, {-0.3f, 0, -0.3f}, {0.3f, 0, -0.3f}, {0.1f, 0, 0.1f}, {-0.3f, 0, 0.3f}, Roof};
    // The count in `taps` runs on over all entities, and the six spots take turns. For an entity
    // at 10,0,10 with the size 2,2,2, the second spot is 9.4,0,9.4.
    const Vec3 place = entity.Position() + entity.Size() * Spots[taps++ % std::size(Spots)];
    LookAt(place);
    // Projected only now, because LookAt may have moved the camera.
    Tap(AsTarget(OnScreen(place)));
}

void Gestures::Sweep(const Ref<SceneObject>& card, const std::vector<Ref<SceneObject>>& objects) const {
    if (!card) throw Failure("The panel has no such card");
    const Vec2 start = Stage::PlaceOf(*card);
    Do("press " + AsTarget(start));
    Do("move " + AsTarget(start + Vec2{0, 80}) + " 0.05");
    // On a screen of 1000 by 500 the margin is 120 by 60, so objects between 120,60 and 880,440
    // are touched.
    const Vec2 margin = Screen::Size() * 0.12f;  // Nearer to the edge, the view would scroll.
    const Rectangle reach{margin, Screen::Size() - margin * 2};
    for (const Ref<SceneObject>& object : objects) {
        if (!object || !reach.Contains(Stage::PlaceOf(*object))) continue;
        Do("move " + PointOf(*object) + " 0.03");
        Do("wait 0.05");
    }
    Do("release");
    Do("wait 0.4");
}

void Gestures::Build(const SceneObject& offer, const Ref<SDK::EntityBase>& home, Vec3 place) const {
    const Vec2 finger = Screen::Size() * Vec2{0.6f, 0.4f};
    Do("press " + PointOf(offer));
    Do("move " + AsTarget(finger) + " 0.3");
    Do("wait 0.3");
    if (home) place = home->Position();
    // Zero rings skip the search for free ground, so the offer goes to the home's own position.
    Drop(place, home ? 0 : SearchRings);
}

void Gestures::PutDown(const SDK::IMapObject& carried) const {
    const Vec3 place = carried.GetObject().Position();
    LookAt(place);
    Do("press " + PointOf(carried.GetObject()));
    Drop(place, SearchRings);
}

// Moves the finger until the carried object is at the place, or on the nearest free ground within `searchRings` cells.
void Gestures::Drop(Vec3 place, int searchRings) const {
    constexpr int Corrections = 3;
    // If nothing is being dragged, only the release is left to do.
    if (const Ref<SDK::IMapObject> carried = SDK::Map::DraggedObject()) {
        if (searchRings == 0 || SDK::Map::FindFreeSpace(*carried, place, place, searchRings)) LookAt(place);
        Vec2 finger = Screen::Size() * 0.5f;
        Do("move " + AsTarget(finger) + " 0.1");
        // The object needn't sit right under the finger, so the finger moves by the gap still seen
        // on the screen. With the place at 520,240 and the object at 505,260, that is 15,-20. The
        // wait lets the object follow before it is measured.
        for (int i = 0; i < Corrections && carried; ++i) {
            Do("wait 0.05");
            finger += OnScreen(place) - OnScreen(carried->GetObject().Position());
            Do("move " + AsTarget(finger) + " 0.03");
        }
    }
    Do("release");
    Do("wait 0.5");
}

}  // namespace Try
