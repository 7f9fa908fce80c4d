/*
 * Lays footsteps along a random curve between two map places and reveals them while a scene loads.
 * PreparePath fills `generated` with hidden copies of the prefab, Play starts to reveal them at an
 * estimated pace, and SpeedUp goes on from the same `shownElements` at a new interval. One routine
 * at a time does the revealing, and CleanUp stops it before the footsteps go. A separate component
 * gives a map mark a random sprite and angle.
 */
#include "game/travel/UIWorldMapTrack.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/chance/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/travel/UIWorldMapLocation.h"

namespace Tolvar::SDK {

void UIWorldMapTrack::Describe(TypeBuilder<UIWorldMapTrack>& type) {
    using Self = UIWorldMapTrack;
    type.Name("Tolvar.SDK.UIWorldMapTrack")
        .Base<Component>()
        .Field("stepPrefab", &Self::stepPrefab)
        .Field("stepDistance", &Self::stepDistance)
        .Field("stepSideDistance", &Self::stepSideDistance)
        .Field("pathCurve", &Self::pathCurve)
        .Field("approximateLoadingTime", &Self::approximateLoadingTime)
        .Field("minLoadingTime", &Self::minLoadingTime)
        .Field("animationMinInterval", &Self::animationMinInterval)
        .Operation("SetProgress", &Self::SetProgress)
        .Operation("CleanUp", &Self::CleanUp);
}

// The path ------------------------------------------------------------------------------------------------------------

Vec3 UIWorldMapTrack::Route::At(float t) const {
    const float u = 1 - t;
    return points[0] * (u * u * u) + points[1] * (3 * u * u * t) + points[2] * (3 * u * t * t) +
           points[3] * (t * t * t);
}

float UIWorldMapTrack::Route::Length() const {
    // Adds up 29 straight chords, so the result can fall slightly short of the true curve.
    constexpr int Chords = 29;
    float length = 0;
    for (int i = 0; i < Chords; ++i) {
        length += (At(static_cast<float>(i + 1) / Chords) - At(static_cast<float>(i) / Chords)).Length();
    }
    return length;
}

void UIWorldMapTrack::PreparePath(const Ref<UIWorldMapLocation>& from, const Ref<UIWorldMapLocation>& to) {
    // Comes before the checks, so that a rejected pair of places still clears the old footsteps.
    CleanUp();
    if (!from || !to || from == to || !stepPrefab) return;
    GeneratePrefabs(GeneratePath(from->GetObject().Position(), to->GetObject().Position()));
}

void UIWorldMapTrack::PreviewPath(const Ref<UIWorldMapLocation>& from, const Ref<UIWorldMapLocation>& to) {
    PreparePath(from, to);
    SetProgress(1);
}

UIWorldMapTrack::Route UIWorldMapTrack::GeneratePath(Vec3 from, Vec3 to) const {
    // `bulge` is at right angles to the way. For a way of (100, 0) and a curve of 0.5 it is (0,
    // -50), and a factor of 0.2 then moves a control point by (0, -10). The two factors are drawn
    // separately, so the path can bend in an S.
    const Vec3 way = to - from, bulge = Vec3{way.y, -way.x, 0} * pathCurve;
    const float first = Random::Shared().Unit() - 0.5f, second = Random::Shared().Unit() - 0.5f;
    return {{from, from + way * 0.25f + bulge * first, to - way * 0.25f + bulge * second, to}};
}

void UIWorldMapTrack::GeneratePrefabs(const Route& route) {
    const float scale = std::abs(GetObject().Scale().x), stepLength = std::abs(stepDistance) * scale;
    // Keeps a zero distance or scale out of the division below.
    if (stepLength <= 0) return;
    // Both ends stay free. A route of 320 with steps of 32 gives 10 - 1 = 9 sections and thus 8
    // footsteps; one that rounds to 2 or less gets none.
    const int count = std::max(static_cast<int>(std::nearbyint(route.Length() / stepLength)), 2) - 1;
    Vec3 previous = route.At(0);
    for (int i = 1; i < count; ++i) {
        const Vec3 point = route.At(static_cast<float>(i) / static_cast<float>(count));
        // The exchange returns the point before and stores this one for the next round.
        const Vec3 direction = (point - std::exchange(previous, point)).Normalized();
        const float side = i % 2 == 0 ? 1 : -1;
        SceneObject& step = stepPrefab->Copy(&GetObject());
        // Odd and even footsteps fall on opposite sides of the curve, and the local scale below
        // mirrors them like left and right feet.
        step.SetPosition(point + Vec3{-direction.y, direction.x, 0} * (stepSideDistance * scale * side));
        step.SetRotation(Quaternion::Look({0, 0, -1}, direction));
        step.SetLocalScale({side, 1, 1});
        step.SetActive(false);
        generated.emplace_back(&step);
    }
}

void UIWorldMapTrack::CleanUp() {
    // A routine left running would go on to reveal the footsteps of the next path.
    animationRoutine.Stop();
    for (const Ref<SceneObject>& step : std::exchange(generated, {})) {
        if (step) step->Destroy();
    }
    shownElements = 0;
}

// The pace ------------------------------------------------------------------------------------------------------------

void UIWorldMapTrack::SetProgress(float share) {
    // Of 8 footsteps, a share of 0.5 shows the first 4. `shownElements` stays as it is.
    const auto shown = static_cast<ptrdiff_t>(std::nearbyint(static_cast<float>(generated.size()) * share));
    for (ptrdiff_t i = 0; const Ref<SceneObject>& step : generated) step->SetActive(i++ < shown);
}

RoutineRef<> UIWorldMapTrack::Play() {
    shownElements = 0;
    SetProgress(0);
    loadingStartTime = Time::Now();
    // 2 seconds for 8 footsteps give one every 0.25 seconds. The lower bound of 1 avoids a
    // division by zero on an empty path.
    return AnimateSteps(approximateLoadingTime / static_cast<double>(std::max<size_t>(generated.size(), 1)));
}

RoutineRef<> UIWorldMapTrack::SpeedUp() {
    const double elapsed = Time::Now() - loadingStartTime;
    // An estimate of 2 seconds and a load of 3 give 2.5 for the next Play.
    if (elapsed > approximateLoadingTime) approximateLoadingTime = (approximateLoadingTime + elapsed) / 2;
    const size_t remaining = std::max<size_t>(generated.size() - shownElements, 1);
    // With a minimum of 1 second, 0.4 elapsed and 6 footsteps left, the interval is 0.1 seconds.
    // Past the minimum it turns negative, and AnimateSteps raises it to the smallest interval.
    return AnimateSteps((minLoadingTime - elapsed) / static_cast<double>(remaining));
}

RoutineRef<> UIWorldMapTrack::AnimateSteps(double interval) {
    animationRoutine.Stop();
    return animationRoutine = Start(ShowSteps(std::max(interval, animationMinInterval)));
}

Routine<> UIWorldMapTrack::ShowSteps(double interval) {
    // `next` grows by the interval and not from the current time, so several footsteps appear at
    // once after a long frame.
    for (double next = Time::Now(); shownElements < generated.size(); next += interval) {
        while (Time::Now() < next) co_await Frame();
        generated[shownElements++]->SetActive(true);
    }
}

// UIWorldMapMark ------------------------------------------------------------------------------------------------------

void UIWorldMapMark::Describe(TypeBuilder<UIWorldMapMark>& type) {
    type.Name("Tolvar.SDK.UIWorldMapMark")
        .Base<Component>()
        .Field("sprites", &UIWorldMapMark::sprites)
        .Operation("Randomize", &UIWorldMapMark::Randomize);
}

bool UIWorldMapMark::Randomize() {
    const Ref<Image> image = GetObject().FindBelow<Image>(Search::All);
    if (sprites.empty() || !image) return false;
    image->SetSprite(Random::Shared().Pick(sprites));
    image->GetObject().SetLocalRotation(Quaternion::Euler({0, 0, Random::Shared().Between(0, 360)}));
    // Without a parent the mark stays where it is, and the call still succeeds.
    if (const SceneObject* const parent = GetObject().Parent()) GetObject().SetPosition(parent->Position());
    return true;
}

}  // namespace Tolvar::SDK
