#pragma once

#include "engine/tiles/RuleTile.h"
#include "world/tiles/TileExSettings.h"

namespace Tolvar::SDK {

/// A rule tile that accepts a neighbour of a shared group as if it were the same tile.
class RuleTileEx final : public RuleTile, public IGroupTile {
public:
    enum Neighbor : int { This = 1, NotThis = 2, Any = 3, Empty = 4 };

    static void Describe(TypeBuilder<RuleTileEx>& type);

    int GroupMask() const override { return groupMask; }
    void SetGroupMask(int mask) { groupMask = mask; }
    bool CheckGroups(const TileBase* tile) const { return TileExSettings::SharesGroup(groupMask, tile); }

    bool RuleMatch(int neighbor, const TileBase* other) const override;

private:
    int groupMask = 0;
};

/// An isometric rule tile with groups, conditions on all layers of a cell, and random sprites from the grid noise.
class IsometricRuleTileEx final : public IsometricRuleTile, public IGroupTile {
public:
    enum Neighbor : int {
        This = 1,
        NotThis = 2,
        Any = 3,
        Empty = 4,
        ThisOnly = 5,  // groups don't count
        NotThisOnly = 6,
        AnyAllZ = 7,  // some layer has a tile
        EmptyAllZ = 8,
        ThisAnyZ = 9,
        NoThisOnAnyZ = 10,
        AnyButThisAnyZ = 11  // some layer has a tile that shares no group with this one
    };
    /// Flags that say how a rule that fits at an angle is drawn.
    enum class RotationMode : int { Default = 0, Mirror = 1, FlipNegative = 2, Reverse = 4 };

    static void Describe(TypeBuilder<IsometricRuleTileEx>& type);

    int GroupMask() const override { return groupMask; }
    bool CheckGroups(const TileBase* tile) const { return TileExSettings::SharesGroup(groupMask, tile); }
    bool CheckGroupsWithOverride(const TileBase* tile) const { return CheckGroups(tile); }

    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;
    bool RuleMatch(int neighbor, const TileBase* other) const override;
    Matrix4 GetRotationMatrix(int angle) const override;

protected:
    bool CellMatches(int neighbor, Cell3 target, const Tilemap& tilemap) const override;
    float GetSpriteNoise(const TilingRule& rule, Cell3 position, const Tilemap& tilemap) const override;

private:
    int groupMask = 0;
    RotationMode rotationMode = RotationMode::Default;
};

/// An override tile that keeps the groups that its base tile had when the instance copy was made.
class RuleOverrideTileEx final : public RuleOverrideTile, public IGroupTile {
public:
    static void Describe(TypeBuilder<RuleOverrideTileEx>& type);

    int GroupMask() const override;
};

}  // namespace Tolvar::SDK
