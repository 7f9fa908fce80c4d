/*
 * Decides whether a neighbouring cell satisfies a tiling rule when tiles can stand in for one
 * another through shared group masks. Both rule tiles judge a single tile in RuleMatch. The
 * isometric one also spreads some conditions over the layers of a cell in CellMatches, which asks
 * RuleMatch layer by layer until the answer is settled. The override tile stores no mask and reads
 * that of its instance tile. Group tests depend on loaded TileExSettings, since no masks match
 * before that.
 */
#include "world/tiles/RuleTileEx.h"

#include "engine/tiles/Tilemap.h"
#include "world/tiles/GridNoise.h"
#include "world/tiles/ITileGameObject.h"

namespace Tolvar::SDK {

void RuleTileEx::Describe(TypeBuilder<RuleTileEx>& type) {
    type.Name("Tolvar.SDK.Tilemaps.RuleTileEx").Base<RuleTile>().Field("groupMask", &RuleTileEx::groupMask);
}

bool RuleTileEx::RuleMatch(int neighbor, const TileBase* other) const {
    switch (neighbor) {
        case This:
            // The group test takes the tile as placed, so an override tile answers with its own
            // GroupMask. Only the identity test looks at the unwrapped tile.
            return CheckGroups(other) || Unwrap(other) == this;
        case NotThis:
            return !RuleMatch(This, other);
        case Any:
            return other != nullptr;
        case Empty:
            return other == nullptr;
        default:
            return true;
    }
}

void IsometricRuleTileEx::Describe(TypeBuilder<IsometricRuleTileEx>& type) {
    type.Name("Tolvar.SDK.Tilemaps.IsometricRuleTileEx")
        .Base<IsometricRuleTile>()
        .Field("groupMask", &IsometricRuleTileEx::groupMask)
        .Field("rotationMode", &IsometricRuleTileEx::rotationMode);
}

bool IsometricRuleTileEx::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    const bool result = IsometricRuleTile::StartUp(position, tilemap, object);
    ITileGameObject::TryInit(object, position, tilemap);
    return result;
}

bool IsometricRuleTileEx::RuleMatch(int neighbor, const TileBase* other) const {
    // Unlike in RuleTileEx, the group tests below see the unwrapped tile too.
    other = Unwrap(other);
    switch (neighbor) {
        case This:
        case ThisAnyZ:
            return other == this || CheckGroups(other);
        case NotThis:
        case NoThisOnAnyZ:
            return other != this && !CheckGroups(other);
        case Any:
        case AnyAllZ:
            return other != nullptr;
        case Empty:
        case EmptyAllZ:
            return other == nullptr;
        case ThisOnly:
            return other == this;
        case NotThisOnly:
            return other != this;
        case AnyButThisAnyZ:
            return other != nullptr && !CheckGroups(other);
        default:
            return true;
    }
}

bool IsometricRuleTileEx::CellMatches(int neighbor, Cell3 target, const Tilemap& tilemap) const {
    const bool needsOneLayer = neighbor == AnyAllZ || neighbor == ThisAnyZ || neighbor == AnyButThisAnyZ;
    const bool needsAllLayers = neighbor == EmptyAllZ || neighbor == NoThisOnAnyZ;
    if (!needsOneLayer && !needsAllLayers) return RuleMatch(neighbor, tilemap.GetTile(target));
    const CellBox& bounds = tilemap.CellBounds();
    for (int z = bounds.position.z; z < bounds.End().z; ++z) {
        // Stops at the first layer that settles the answer: a match for one-layer conditions, a
        // mismatch for all-layer ones. With a tile only on layer 1 of 0 to 2, AnyAllZ returns true
        // at z = 1, and EmptyAllZ returns false there.
        if (RuleMatch(neighbor, tilemap.GetTile({target.x, target.y, z})) == needsOneLayer) return needsOneLayer;
    }
    return needsAllLayers;
}

Matrix4 IsometricRuleTileEx::GetRotationMatrix(int angle) const {
    const auto has = [&](RotationMode flag) { return (static_cast<int>(rotationMode) & static_cast<int>(flag)) != 0; };
    const auto degrees = static_cast<float>(has(RotationMode::Reverse) ? -angle : angle);
    // FlipNegative has no effect without Mirror.
    if (!has(RotationMode::Mirror)) return TileRotation(-degrees);
    const Quaternion turn = Quaternion::AxisAngle(Forward, degrees);
    const bool flips = has(RotationMode::FlipNegative) && (turn * Vec3{1, -1, 0}).x < 0;
    // The turned corner serves as the scale, which is a pure mirroring only for quarter turns: 90
    // gives (-1, 1), and 180 gives (-1, -1), or (-1, 1) with FlipNegative.
    const Vec3 scale = turn * Vec3{1, flips ? -1.0f : 1.0f, 1};
    return TileScale(scale.x, scale.y);
}

float IsometricRuleTileEx::GetSpriteNoise(const TilingRule& rule, Cell3 position, const Tilemap& tilemap) const {
    return GridNoise::GetNoise(tilemap, position, rule.perlinScale, GridNoise::SpriteOffset);
}

void RuleOverrideTileEx::Describe(TypeBuilder<RuleOverrideTileEx>& type) {
    type.Name("Tolvar.SDK.Tilemaps.RuleOverrideTileEx").Base<RuleOverrideTile>();
}

// The instance copy got the base tile's mask along with its other fields.
int RuleOverrideTileEx::GroupMask() const {
    const auto* grouped = dynamic_cast<const IGroupTile*>(InstanceTile());
    // A mask of 0 shares no group, so an instance without groups only matches by identity.
    return grouped != nullptr ? grouped->GroupMask() : 0;
}

}  // namespace Tolvar::SDK
