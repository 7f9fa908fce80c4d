#pragma once

#include <vector>

#include "engine/animation/Spline.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "entities/map/ExShow.h"
#include "exploring/guidance/PathIndicatorNode.h"
#include "land/locking/MapLocking.h"
#include "world/navigation/AstarPathFinder.h"

namespace Tolvar::SDK {

/// Takes over every "show me" while it is enabled. It lays a trail of markers from the avatar to the target, and moves
/// the camera to the target or to the first thing that blocks the way. A scene has at most one.
class PathIndicator final : public Component {
public:
    static void Describe(TypeBuilder<PathIndicator>& type);

    /// What happens to a blocking object once the camera has reached it: nothing, a tap, or an offer to the avatar.
    enum class AutoSelectionOption { None, IMapObject, UIEntityAvatar };
    enum class GenerationMethod { AStar, NavMesh };

    /// The separator of a route is the point at which it leaves the ground that the player has opened.
    struct Route {
        Spline curve;
        /// The separator's parameter on the curve. It is negative if not even the start is open.
        float separatorPosition = 0;
        /// The cell that blocks the route, or the target's cell if none does. It may be null.
        MapLocking::INode* separatorNode = nullptr;
        bool isPartial = true;
    };

    static const Ref<PathIndicator>& Instance() { return instance; }

    /// Shows `target` with the scene's indicator, and logs an error if there is none.
    static void ShowPath(const IPositionDefine& target);
    /// These only lay a trail, which replaces the current one. The default start is the avatar, without which nothing
    /// happens, and the default end is this object.
    Route ShowPath(Vec3 from, Vec3 to);
    void ShowPath(Vec3 to);
    void ShowPath() { ShowPath(GetObject().Position()); }
    void PathRemoveAll();

    Route BuildPathAStar(Vec3 from, Vec3 to) const;
    Route BuildPathNavigation(Vec3 from, Vec3 to) const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnShowCalled(const ExShow::Request& request);
    /// Returns whether the camera was sent to `blocker`.
    bool Select(const Ref<Tracked>& blocker);

    /// Returns the cells that the search must not enter. `start` is never one of them.
    static std::vector<Node*> GetObstacles(const Node& start);
    std::vector<AstarPathFinder::Cost> GetCostMask() const;
    Spline CreateSpline(const std::vector<Node*>& nodes) const;

    Routine<> LayTrail(Spline curve, float separatorPosition);
    /// Returns the opacity of a marker from its distances, in markers, to the separator and to the end.
    float MarkerAlpha(int pastSeparator, int beforeEnd) const;

    static constinit Ref<PathIndicator> instance;

    AutoSelectionOption autoSelection = AutoSelectionOption::IMapObject;
    float tension = 1;
    // The markers before and after the separator, and the last marker in both cases.
    Ref<PathIndicatorNode> pathNode, pathNodeAfter, pathEnd, pathEndAfter;
    // The distances over which markers fade out past the separator and back in before the end. Negative means never.
    float pathAfterHideStartIn = -1, pathAfterShowEndIn = -1;
    bool keepPrefabRotation = true;
    float interval = 1;  // the distance between markers
    bool syncWithGameCamera = false;
    float delay = 0.08f, destroyTime = 4;  // the seconds between markers, and the life of each
    GenerationMethod method = GenerationMethod::AStar;
    // The extra costs of a closed cell, and of one with objects that the lock grid doesn't know.
    float garbageCost = 1, entityCost = 0;

    Ref<SceneObject> root;  // holds the markers of the current trail
    RoutineRef<> animationRoutine;
};

}  // namespace Tolvar::SDK
