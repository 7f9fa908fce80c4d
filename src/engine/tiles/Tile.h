#pragma once

#include <vector>

#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"
#include "engine/tiles/Cells.h"

namespace Engine {

class Tilemap;

/// A locked colour or transform can't be changed with `Tilemap::SetColor` or `Tilemap::SetTransform`.
enum class TileFlags : uint8_t { None = 0, LockColor = 1, LockTransform = 2, LockAll = 3 };

constexpr TileFlags operator|(TileFlags a, TileFlags b) {
    return static_cast<TileFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HasFlag(TileFlags flags, TileFlags flag) {
    return (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
}

/// The shape with which a tile is an obstacle: none, the outline of its sprite, or its whole cell.
enum class TileCollider : uint8_t { None = 0, Sprite = 1, Grid = 2 };

/// What one cell shows, as its tile describes it.
struct TileData {
    Ref<Sprite> sprite;
    Color color;
    Matrix4 transform;         // in the plane of the sprite, around its pivot
    Ref<Template> gameObject;  // spawned at the cell
    TileFlags flags = TileFlags::None;
    TileCollider collider = TileCollider::None;
    /// When not empty, these are drawn in a loop in place of `sprite`.
    std::vector<Ref<Sprite>> frames;
    float animationSpeed = 1;  // multiplies the tile map's frame rate
};

/// An asset that can be placed in the cells of tile maps. It holds no state of any cell.
class TileBase : public Asset {
public:
    static void Describe(TypeBuilder<TileBase>& type);

    /// Requests the refreshes that are due when this tile is put into or taken out of the cell at `position`.
    virtual void RefreshTile(Cell3 position, Tilemap& tilemap) const;
    /// Writes the look of the cell at `position` into `data`.
    virtual void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const = 0;
    /// Called when the tile map has spawned the `gameObject` of a cell. Returns whether that succeeded.
    virtual bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const;

    static constexpr int NoReach = -1;
    /// How many cells along x and y `GetTileData` looks around itself, on any layer. The tile map refreshes the cell
    /// after every change within this distance.
    virtual int Reach() const { return NoReach; }
};

/// A tile that looks the same in every cell.
class Tile : public TileBase {
public:
    static void Describe(TypeBuilder<Tile>& type);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;

    Ref<Sprite> sprite;
    Color color;
    Vec2 shift, scale{1, 1};
    float angle = 0;  // in degrees, anticlockwise
    Ref<Template> gameObject;
    TileFlags flags = TileFlags::None;
    TileCollider collider = TileCollider::None;
};

/// A content file that holds tiles as its parts. A part without a `type` is a plain `Tile`.
class TileSet final : public Asset {
public:
    static void Describe(TypeBuilder<TileSet>& type);

    const Type* PartType() const override { return &Type::Of<Tile>(); }
};

/// Returns a matrix that turns a tile anticlockwise.
Matrix4 TileRotation(float degrees);
/// Returns a matrix that scales a tile, or mirrors it with a negative factor.
Matrix4 TileScale(float x, float y);

}  // namespace Engine
