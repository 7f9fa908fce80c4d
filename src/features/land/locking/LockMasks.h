#pragma once

#include "engine/navigation/Navigation.h"
#include "land/locking/MapLocking.h"

namespace Tolvar::SDK {

class Area;

/// Blocks the cells that belong to no area.
class MapAreaMask final : public MapLocking::Mask {
public:
    static void Describe(TypeBuilder<MapAreaMask>& type);

    bool IsAreaAvailable(const Ref<Area>& area) const;
    NodeFlags GetObstacleMask(const Node& node) const override;

private:
    bool skipUnlocked = false;  // If set, areas that are unlocked by default are blocked too.
    NodeFlags obstacleMask = NodeFlags::All;
};

/// Blocks whatever any of its masks blocks.
class MapCompositeMask final : public MapLocking::Mask {
public:
    static void Describe(TypeBuilder<MapCompositeMask>& type);

    void Init() override;
    void DeInit() override;
    NodeFlags GetObstacleMask(const Node& node) const override;

private:
    std::vector<Shared<Mask>> masks;
};

/// Blocks the cells that are not on the navigation mesh.
class MapNavigationMask final : public MapLocking::Mask {
public:
    static void Describe(TypeBuilder<MapNavigationMask>& type);

    NodeFlags GetObstacleMask(const Node& node) const override;

private:
    float maxDistance = 0.25f;
    int mask = NavFilter::AllAreas;
    NodeFlags obstacleMask = NodeFlags::All;
};

/// Blocks the cells that aren't walkable, and passes later changes of the ground to the grid once a frame.
class MapWalkableMask final : public MapLocking::Mask {
public:
    static void Describe(TypeBuilder<MapWalkableMask>& type);

    void Init() override;
    void DeInit() override;
    NodeFlags GetObstacleMask(const Node& node) const override;

private:
    void OnTagChanged(const Node& node);
    void OnDelayCall();

    NodeFlags obstacleMask = NodeFlags::All;
    std::vector<Cell> delayedNodes;
};

}  // namespace Tolvar::SDK
