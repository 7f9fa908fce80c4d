/*
 * Decides what a cell with a random tile shows. `GetTileData` picks the sprite, the template and
 * the transform, and `StartUp` later moves the spawned object in the same way. Neither stores its
 * choice: both derive the noise from the cell again, so they must use the same offset and scale,
 * or object and sprite drift apart. `RandomTile` asks the tile map for its noise, while the other
 * two tiles use the coordinates alone.
 */
#include "world/tiles/RandomTile.h"

#include <fmt/format.h>

#include "world/tiles/GridNoise.h"
#include "world/tiles/ITileGameObject.h"

namespace Tolvar::SDK {

void VariantTile::Describe(TypeBuilder<VariantTile>& type) {
    type.Base<TileBase>()
        .Field("Sprites", &VariantTile::Sprites)
        .Field("uniqueGameObjects", &VariantTile::uniqueGameObjects)
        .Field("gameObjects", &VariantTile::gameObjects);
}

Ref<Template> VariantTile::GetGameObject(size_t index) const {
    if (!uniqueGameObjects) return gameObjectInstance();
    // The list can be shorter than `Sprites` until `ValidateGameObjectList` has run; the sprites
    // beyond its end have no template.
    return index < gameObjects.size() ? gameObjects[index] : nullptr;
}

std::string VariantTile::GetGameObjectLabel(size_t index) const {
    return index < Sprites.size() && Sprites[index] ? Sprites[index]->Name() : fmt::format("??? [{}]", index);
}

void VariantTile::PickVariant(float noise, TileData& data) const {
    // These three are set before the check for an empty list, so that nothing from an earlier use
    // of `data` stays. Transform and collider are left to the caller.
    data.flags = TileFlags::LockTransform;
    data.sprite = nullptr;
    data.gameObject = nullptr;
    if (Sprites.empty()) return;
    const size_t index = IndexFromNoise(noise, Sprites.size());
    data.sprite = Sprites[index];
    // Uses the index of the sprite, which keeps each sprite together with its own template.
    data.gameObject = GetGameObject(index);
}

// RandomTile ----------------------------------------------------------------------------------------------------------

void RandomTile::Describe(TypeBuilder<RandomTile>& type) {
    type.Name("Tolvar.SDK.Tilemaps.RandomTile").Base<VariantTile>();
    // `TileJitter` is not declared as a base above, so its fields are listed as the tile's own.
    DescribeFields(type);
    type.Field("RandomColor", &RandomTile::RandomColor)
        .Field("Colors", &RandomTile::Colors)
        .Field("groupMask", &RandomTile::groupMask)
        .Field("bigTileData", &RandomTile::bigTileData);
}

float RandomTile::GetNoise(const Tilemap& tilemap, Cell3 position) const {
    return GridNoise::GetNoise(tilemap, position, PerlinScale, GridNoise::TransformOffset);
}

Matrix4 RandomTile::ApplyRandomTransform(const Matrix4& matrix, Cell3 position, const Tilemap& tilemap) const {
    // One number drives shift, turn and scale together, so cells with equal noise are placed
    // alike.
    const float noise = GetNoise(tilemap, position);
    return matrix * Matrix4::Placement(GetPosition(noise), GetRotation(noise), GetScale(noise));
}

void RandomTile::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    PickVariant(GridNoise::GetNoise(tilemap, position, PerlinScale, GridNoise::SpriteOffset), data);
    data.transform = ApplyRandomTransform(data.transform, position, tilemap);
    // This is the first entry of the list. `GetColliderType` answers for the single cells of a big
    // tile.
    data.collider = bigTileData.ColliderType();
    if (!RandomColor) return;
    // Replaces the flags from `PickVariant`. Without a random color, those flags and the incoming
    // color stay as they are.
    data.flags = TileFlags::LockAll;
    data.color = Colors.At(GridNoise::GetNoise(tilemap, position, PerlinScale, GridNoise::ColorOffset));
}

bool RandomTile::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    if (object == nullptr) return true;
    const float noise = GetNoise(tilemap, position);
    Place(*object, tilemap, noise, GetScale(noise));
    // Comes after `Place`, so that `Init` finds the object already shifted, turned and scaled.
    ITileGameObject::TryInit(object, position, tilemap);
    return true;
}

// SimpleRandomTile ----------------------------------------------------------------------------------------------------

void SimpleRandomTile::Describe(TypeBuilder<SimpleRandomTile>& type) {
    type.Name("Tolvar.SDK.Tilemaps.SimpleRandomTile").Base<VariantTile>().Field("Random", &SimpleRandomTile::Random);
}

void SimpleRandomTile::GetTileData(Cell3 position, const Tilemap&, TileData& data) const {
    // Does not use the tile map, so a cell with the same coordinates and settings looks the same
    // on each one.
    PickVariant(Random.GetNoise(position, GridNoise::SpriteOffset), data);
    data.transform = Random.ApplyRandomTransform(data.transform, position);
    data.collider = TileCollider::None;
}

bool SimpleRandomTile::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    // Must be the offset that `RandomTileData::ApplyRandomTransform` uses, so that the object
    // matches the sprite.
    const float noise = Random.GetNoise(position, GridNoise::TransformOffset);
    if (object != nullptr) Random.Place(*object, tilemap, noise, Random.GetScale(noise));
    return true;
}

// RandomRuleTile ------------------------------------------------------------------------------------------------------

void RandomRuleTile::Describe(TypeBuilder<RandomRuleTile>& type) {
    type.Name("Tolvar.SDK.Tilemaps.RandomRuleTile").Base<RuleTile>().Field("RandomData", &RandomRuleTile::RandomData);
}

void RandomRuleTile::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    // Must run first: the jitter is multiplied onto the transform that the rules leave in `data`,
    // and the flags set below have to replace theirs.
    RuleTile::GetTileData(position, tilemap, data);
    data.transform = RandomData.ApplyRandomTransform(data.transform, position);
    data.flags = TileFlags::LockTransform;
}

}  // namespace Tolvar::SDK
