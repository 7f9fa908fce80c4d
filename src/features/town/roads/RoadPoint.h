#pragma once

#include <span>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

class RoadBase;

/// The piece that a road cell shows. The values up to 15 are sums of the sides that have a neighbour: `Left` is toward
/// +x, `Right` toward -x, `Top` toward -z and `Bottom` toward +z. The higher values are crossings.
enum class RoadPointType : int {
    None = 0,
    Left = 1,
    Right = 2,
    LineLR = 3,
    Top = 4,
    TurnLT = 5,
    TurnRT = 6,
    CrossRLT = 7,
    Bottom = 8,
    TurnLB = 9,
    TurnRB = 10,
    CrossRLB = 11,
    LineUD = 12,
    CrossLTB = 13,
    CrossRTB = 14,
    Cross4 = 15,
    CrossRailway = 16,  // set only by designers
    CrossLeft = 17,
    CrossRight = 18,
    CrossTop = 19,
    CrossBottom = 20,
    CrossLR = 21,
    CrossTB = 22
};

/// The picture of one piece type, and how it is turned and mirrored.
struct RoadPointSettings {
    static void Describe(TypeBuilder<RoadPointSettings>& type);

    std::string Name;
    RoadPointType Type = RoadPointType::None;
    Ref<Sprite> sprite;
    bool rotateRight = false, rotateLeft = false, flipX = false, flipY = false;
};

/// One square cell of a road.
class RoadPoint final : public Counted {
public:
    static void Describe(TypeBuilder<RoadPoint>& type);

    RoadPoint() = default;
    RoadPoint(RoadBase& road, Vec2 point, bool isCross = false, bool notDeleted = false);

    /// Returns whether a road may be laid on `node`: it must be free, walkable and on unlocked land.
    static bool IsNodeAvailiable(const Node& node);

    Ref<RoadBase> Road;
    /// The centre's x and z, relative to the road's object.
    Vec2 Point;
    bool IsCross = false;
    /// Whether the cell is part of the fixed layout, which the player can't delete.
    bool NotDeleted = false;
    RoadPointType Type = RoadPointType::None;

    Vec2 PointToWorld() const;
    Vec3 PointToWorld3D() const;
    void SetPointToWorld3D(Vec3 position);
    /// Returns the cell's square in the road's space.
    Rectangle GetPointRect() const;
    /// Returns the entry for the cell's type, or else the first entry. Returns null if there are no entries.
    const RoadPointSettings* GetPointSetting(std::span<const RoadPointSettings> settings) const;

    /// Returns the map nodes under the cell, from the highest x and z to the lowest, column by column.
    const std::vector<Node*>& GetPointNodes() const;
    bool IsAvailible() const;
    /// Returns whether the two cells share a node.
    bool NodesContainPoint(const RoadPoint& other) const;

private:
    mutable std::vector<Node*> cachedNodes;
    mutable bool hasCachedNodes = false;
};

}  // namespace Tolvar::SDK
