#pragma once

#include "entities/map/NodeCheckers.h"
#include "land/areas/Area.h"
#include "world/map/IOpenLand.h"
#include "world/navigation/MapObstacles.h"

namespace Tolvar::SDK {

/// Allows placement only on open land. In a scene without an `AreaManager`, all land is open.
class NodeCheckerArea final : public NodeCheckerBase {
public:
    static void Describe(TypeBuilder<NodeCheckerArea>& type);

    bool IsAvailable(const IMapObject& object, const Node& node) const override;
};

/// Keeps a navigation obstacle on each locked area.
class AreaObstacleGenerator final : public MapObstacleGenerator<Area> {
public:
    static void Describe(TypeBuilder<AreaObstacleGenerator>& type);

    void Load(Player& player) override;
    void Unload(Player& player) override;

private:
    void OnUnlocked(Area& area, bool isUnlocked) { UpdateObstacle(area, !isUnlocked); }
    Ref<NavObstacle> CreateObstacle(Area& area) override { return &AddObstacle(area.GetObject(), area.Size()); }
};

/// Answers the framework's questions about open land from the current scene's areas and lock grid.
class OpenLandProvider final : public Counted, public IOpenLand {
public:
    /// Start-up hook, before the first scene.
    static void Install();
    static void Reset() { installed = nullptr; }

    bool IsOpen(Vec3 point) const override;
    std::vector<OpenZone> OpenZones() const override;
    std::optional<Vec3> GetVisiblePoint(std::optional<int> areaIndex) const override;
    std::optional<Vec3> StartPoint() const override;
    Ref<Component> ClosedAreaAt(Vec3 point) const override;
    void ShowHighlight(const Ref<Component>& area) override;

private:
    static Shared<OpenLandProvider> installed;
};

}  // namespace Tolvar::SDK
