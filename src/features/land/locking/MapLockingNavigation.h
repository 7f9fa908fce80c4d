#pragma once

#include "engine/navigation/Navigation.h"
#include "land/locking/NodeFlags.h"
#include "world/navigation/NavMeshCollector.h"

namespace Tolvar::SDK {

/// Keeps walking characters off the cells that the lock grid hasn't made available. The scene's `MapNavigation` must
/// allow rebuilds.
class MapLockingNavigation final : public NavMeshCollector {
public:
    static void Describe(TypeBuilder<MapLockingNavigation>& type);

    void Collect(const NavSurface& surface, std::vector<NavBox>& sources) override;
    /// Adds the boxes of a design tool's preview, for which no profile is loaded: one on each cell that the grid's
    /// obstacle mask leaves free. Adds none while "runtimeOnly" is set.
    void CollectPreview(std::vector<NavBox>& sources) const;

    void OnStart() override;

private:
    void OnAvailable(const NodeFlagsChange& change);

    bool runtimeOnly = true;
    int navigationTag = NavBox::NotWalkable;  // the navigation area of closed cells
};

}  // namespace Tolvar::SDK
