#pragma once

#include "engine/animation/ColorGradient.h"
#include "engine/tiles/RuleTile.h"
#include "world/tiles/BigTileData.h"
#include "world/tiles/RandomTileData.h"
#include "world/tiles/TileExSettings.h"

namespace Tolvar::SDK {

/// A tile with several sprites, and with one object template for all of them or one for each.
class VariantTile : public TileBase {
public:
    static void Describe(TypeBuilder<VariantTile>& type);

    /// The first template, or none.
    Ref<Template> gameObjectInstance() const { return gameObjects.empty() ? nullptr : gameObjects[0]; }
    void SetGameObjectInstance(Ref<Template> instance) {
        if (!gameObjects.empty()) gameObjects[0] = instance;
    }
    /// Returns the template that goes with the sprite at `index`, or none.
    Ref<Template> GetGameObject(size_t index) const;
    /// Resizes the list of templates to the number that is used.
    void ValidateGameObjectList() { gameObjects.resize(uniqueGameObjects ? Sprites.size() : 1); }
    /// Returns the name of the sprite at `index`, as a label for its template.
    std::string GetGameObjectLabel(size_t index) const;

    /// The noise has eight distinct values, so at most eight sprites are ever shown. An entry may be none.
    std::vector<Ref<Sprite>> Sprites;

protected:
    /// Sets the sprite and the template that `noise` picks. A tile without sprites shows nothing.
    void PickVariant(float noise, TileData& data) const;

private:
    bool uniqueGameObjects = false;
    std::vector<Ref<Template>> gameObjects{nullptr};
};

/// Scatters variety over the ground: each cell gets a sprite, a jitter and perhaps a tint from its grid noise.
class RandomTile final : public VariantTile, public TileJitter, public IBigTile, public IGroupTile {
public:
    static void Describe(TypeBuilder<RandomTile>& type);

    static float ConvertNoise(float noise, float scale) { return std::fmod(noise * scale, 1.0f); }
    /// Returns the noise that decides the transform of a cell.
    float GetNoise(const Tilemap& tilemap, Cell3 position) const;
    Vec3 GetScale(float noise) const { return TileJitter::GetScale(noise, &ConvertNoise); }
    Matrix4 ApplyRandomTransform(const Matrix4& matrix, Cell3 position, const Tilemap& tilemap) const;

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;

    int GroupMask() const override { return groupMask; }
    int Offset() const override { return bigTileData.Offset(); }
    CellRect Extends() const override { return bigTileData.Extends(); }
    bool GetColliderType(Cell localPosition, TileCollider& type) const override {
        return bigTileData.GetColliderType(localPosition, type);
    }

    bool RandomColor = false;
    ColorGradient Colors;

private:
    int groupMask = 0;
    BigTileData bigTileData;
};

/// A random tile without groups, collider or tint. It ignores a tile map's `GridNoise`, and derives its flips and
/// scales with other formulas than `RandomTile`.
class SimpleRandomTile final : public VariantTile {
public:
    static void Describe(TypeBuilder<SimpleRandomTile>& type);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;

    RandomTileData Random;
};

/// A rule tile whose result is jittered.
class RandomRuleTile final : public RuleTile {
public:
    static void Describe(TypeBuilder<RandomRuleTile>& type);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;

    RandomTileData RandomData;
};

}  // namespace Tolvar::SDK
