#pragma once

#include "engine/objects/Owned.h"
#include "engine/tiles/Tile.h"

namespace Engine {

/// A pattern of neighbours, and what a cell shows where the pattern fits.
struct TilingRule {
    /// The condition codes that every rule tile knows. Subclasses add their own.
    enum Neighbor : int { This = 1, NotThis = 2 };
    enum class Transform : uint8_t { Fixed, Rotated, MirrorX, MirrorY, MirrorXY };
    enum class Output : uint8_t { Single, Random, Animation };

    static void Describe(TypeBuilder<TilingRule>& type);

    /// A condition code for each entry of `offsets`. The code 0 always holds.
    std::vector<int> neighbors;
    /// By default the eight cells around, row by row from the upper left.
    std::vector<Cell3> offsets{{-1, 1, 0}, {0, 1, 0},   {1, 1, 0},  {-1, 0, 0},
                               {1, 0, 0},  {-1, -1, 0}, {0, -1, 0}, {1, -1, 0}};
    /// Which turned or mirrored forms of the pattern also fit. The sprite is turned or mirrored to match.
    Transform ruleTransform = Transform::Fixed;

    Output output = Output::Single;
    std::vector<Ref<Sprite>> sprites;
    Ref<Template> gameObject;
    TileCollider collider = TileCollider::None;
    float perlinScale = 0.5f;                      // for `Random`
    Transform randomTransform = Transform::Fixed;  // for `Random`
    float animationSpeed = 1;                      // for `Animation`
};

/// A tile that shows the output of the first rule that fits its neighbours, or its default when none does.
class RuleTile : public TileBase {
public:
    static void Describe(TypeBuilder<RuleTile>& type);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    /// Turns and mirrors the spawned object like the cell's sprite.
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;
    int Reach() const override;

    /// Tests one condition code against the tile of a neighbour, which is null for an empty cell.
    virtual bool RuleMatch(int neighbor, const TileBase* other) const;
    /// Tests a rule in all of its forms. When one fits, sets `transform` to the matrix to draw with.
    bool RuleMatches(const TilingRule& rule, Cell3 position, const Tilemap& tilemap, Matrix4& transform) const;
    /// Returns the matrix for a rule that fits when its pattern is turned clockwise by `angle` degrees.
    virtual Matrix4 GetRotationMatrix(int angle) const;
    static Cell3 GetRotatedOffset(Cell3 offset, int angle);
    virtual Cell3 GetMirroredOffset(Cell3 offset, bool mirrorX, bool mirrorY) const;
    /// Mirrors `transform`, or replaces it with a rotation, as the Perlin noise of the cell decides.
    static Matrix4 ApplyRandomTransform(TilingRule::Transform kind, const Matrix4& transform, float perlinScale,
                                        Cell3 position);

    Ref<Sprite> defaultSprite;
    Ref<Template> defaultGameObject;
    TileCollider defaultCollider = TileCollider::None;
    std::vector<TilingRule> rules;

protected:
    /// Tests one condition code against the cell `target`.
    virtual bool CellMatches(int neighbor, Cell3 target, const Tilemap& tilemap) const;
    /// Returns the number from 0 to 1 that picks the sprite of a random rule.
    virtual float GetSpriteNoise(const TilingRule& rule, Cell3 position, const Tilemap& tilemap) const;
    /// Returns the instance copy of an override tile, and any other tile as it is.
    static const TileBase* Unwrap(const TileBase* tile);
};

/// A rule tile for diamond-shaped cells. Its mirrors swap the axes of the grid, which mirrors the picture on the
/// screen.
class IsometricRuleTile : public RuleTile {
public:
    static void Describe(TypeBuilder<IsometricRuleTile>& type);

    Cell3 GetMirroredOffset(Cell3 offset, bool mirrorX, bool mirrorY) const override;
};

/// Uses the rules of another rule tile with other sprites and objects. It draws through a changed copy of that tile.
class RuleOverrideTile : public TileBase {
public:
    static void Describe(TypeBuilder<RuleOverrideTile>& type);

    /// Applies the replacements to the instance copy, which is made first if it is missing.
    virtual void Override();
    /// Null until the override has been applied.
    RuleTile* InstanceTile() const { return instanceTile.Get(); }

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;
    int Reach() const override { return instanceTile ? instanceTile->Reach() : NoReach; }

    void OnLoaded() override { Override(); }
    void OnUnloaded() override { instanceTile = {}; }

    Ref<RuleTile> tile;
    /// Pairs of an original and its replacement.
    std::vector<std::pair<Ref<Sprite>, Ref<Sprite>>> sprites;
    std::vector<std::pair<Ref<Template>, Ref<Template>>> gameObjects;

private:
    Owned<RuleTile> instanceTile;
};

/// Returns floor(`noise` x `count`) clamped to the indices of a list. `count` must not be 0.
size_t IndexFromNoise(float noise, size_t count);

}  // namespace Engine
