#pragma once

#include <array>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

class UIWorldMapLocation;

/// Footsteps that walk along a random curve between two places of the world map while a scene loads.
class UIWorldMapTrack final : public Component {
public:
    static void Describe(TypeBuilder<UIWorldMapTrack>& type);

    /// Replaces the footsteps with hidden ones. There are none if a place is null or both are the same.
    void PreparePath(const Ref<UIWorldMapLocation>& from, const Ref<UIWorldMapLocation>& to);
    void PreviewPath(const Ref<UIWorldMapLocation>& from, const Ref<UIWorldMapLocation>& to);
    /// Shows the given share of the footsteps, from 0 to 1, and hides the others.
    void SetProgress(float share);
    /// Shows the footsteps one by one over the estimated loading time.
    RoutineRef<> Play();
    /// Hurries through the remaining footsteps, and raises the estimate if the load took longer.
    RoutineRef<> SpeedUp();
    void CleanUp();

    void OnDisable() override { CleanUp(); }

private:
    /// A cubic Bezier curve in world space.
    struct Route {
        Vec3 At(float t) const;
        float Length() const;

        std::array<Vec3, 4> points;
    };

    Route GeneratePath(Vec3 from, Vec3 to) const;
    void GeneratePrefabs(const Route& route);
    RoutineRef<> AnimateSteps(double interval);
    Routine<> ShowSteps(double interval);

    // Read from the data file. Distances are in local units, and times in seconds.
    Ref<SceneObject> stepPrefab;
    float stepDistance = 32, stepSideDistance = 16;
    float pathCurve = 0.5f;  // how far the curve may bulge, as a share of the straight distance
    double approximateLoadingTime = 2, minLoadingTime = 1, animationMinInterval = 0.06;

    std::vector<Ref<SceneObject>> generated;
    RoutineRef<> animationRoutine;
    size_t shownElements = 0;
    double loadingStartTime = 0;
};

/// A mark on the world map that can take a random look.
class UIWorldMapMark final : public Component {
public:
    static void Describe(TypeBuilder<UIWorldMapMark>& type);

    /// Picks a sprite and an angle, and moves the mark onto its parent. Returns false without sprites or an image.
    bool Randomize();

private:
    std::vector<Ref<Sprite>> sprites;
};

}  // namespace Tolvar::SDK
