#pragma once

#include "town/roads/RoadBase.h"

namespace Tolvar::SDK {

/// The town's wide road. Its cells cover 3 x 3 nodes, of which the outer ones become sidewalk.
class Highway final : public RoadBase {
public:
    static void Describe(TypeBuilder<Highway>& type) { type.Name("Tolvar.SDK.Road.Highway").Base<RoadBase>(); }
    static const Ref<Highway>& Instance() { return instance; }

    /// Returns the centre of the highway cell nearest to `position`, or `position` itself if there is none.
    static Vec3 GetNearestRoadPoint(Vec3 position, bool fixedOnly);

    /// The path cells that the highway has absorbed since its edit mode last ended.
    Cells PathInside;

    std::vector<Node*> SidewalkNodes() const;
    /// Rebuilds the path and the highway, and removes the crossings that no path uses any more.
    void RefreshCrosses();

    void SetTags(const RoadPoint& point, NodeTags& tags) const override;
    void ReCalPointTypes() override;
    void OnCreate() override { instance = this; }

private:
    bool IsSavedAsCross(const RoadPoint& point) const override;
    void RefreshFlags() override;
    void EditModeOff() override;
    void ReBuildAll() override { RefreshCrosses(); }

    static inline constinit Ref<Highway> instance;
};

/// The town's footpath, whose cells cover one node. Where it is drawn over the highway, it forms a crossing for free.
class Path final : public RoadBase {
public:
    static void Describe(TypeBuilder<Path>& type) { type.Name("Tolvar.SDK.Road.Path").Base<RoadBase>(); }
    static const Ref<Path>& Instance() { return instance; }

    /// Returns the highway cells that the current edit has turned into crossings.
    const Cells& RoadCrossPoints() const { return roadCrossPoints; }
    /// Makes all of the designer's cells deletable, from the next load on.
    void SetAllNotDeleted();

    bool HaveNeiberhoods(const RoadPoint& point) const override;
    void SetTags(const RoadPoint& point, NodeTags& tags) const override;
    void ReCalPointTypes() override;
    int CountPaidCells() const override;
    void ConfirmChanges(bool forced) override;
    void CancelChanges() override;
    void OnCreate() override;

private:
    bool Accept(RoadPoint& point) override;
    void CheckCross(const RoadPoint& point) override;
    /// The player may lay the highway over a path, which shows again when the highway is deleted.
    bool IsDrawn(const RoadPoint& point) const override;
    void RefreshFlags() override { ShowFlagsAtDefault(); }
    void ReBuildAll() override;

    static inline constinit Ref<Path> instance;
    Cells roadCrossPoints;
};

/// A hint that is drawn along a route within one second and disappears by itself. It answers `Map::OnShowRoute`.
class HelpPath final : public RoadBase {
public:
    static void Describe(TypeBuilder<HelpPath>& type);

    /// Draws a route through the world positions, over any earlier one. An empty route clears the hint.
    void ShowPath(const std::vector<Vec3>& route);
    void Clear(bool rebuild);

    void TryCreatePoint(Vec3 position) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine<> BuildAnimated(std::vector<Vec3> route);

    int showTime = 5;  // in seconds
    RoutineRef<> buildCorroutine;
};

/// A single cell that looks like the scene's highway, for the view of the shop's entity. The highway must exist first.
class HighwayFragment final : public RoadBase {
public:
    static void Describe(TypeBuilder<HighwayFragment>& type) { type.Base<RoadBase>(); }

    void OnCreate() override;
    void OnStart() override {}
};

/// Like HighwayFragment, for the path.
class PathFragment final : public RoadBase {
public:
    static void Describe(TypeBuilder<PathFragment>& type) { type.Base<RoadBase>(); }

    void OnCreate() override;
    void OnStart() override {}
};

}  // namespace Tolvar::SDK
