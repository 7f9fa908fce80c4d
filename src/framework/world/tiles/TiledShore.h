#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SpriteView.h"
#include "engine/tiles/Tilemap.h"
#include "world/tiles/ITileGameObject.h"

namespace Tolvar::SDK {

/// Replaces the shore tiles of each tile map with one mesh, whose tangents tell the material which way the shore faces.
/// The tiles register through the `TiledShorePart` on their spawned objects.
class TiledShore final : public Component {
public:
    /// The shore sprites that face one way.
    struct TileDirections {
        /// The directions in which the ground's x and z run in an isometric picture.
        static constexpr Vec2 IsoRight{0.70710677f, 0.70710677f}, IsoForward{-0.70710677f, 0.70710677f};

        static void Describe(TypeBuilder<TileDirections>& type);
        static Vec2 From3D(Vec3 isoVector) { return (IsoRight * isoVector.x + IsoForward * isoVector.z).Normalized(); }
        static Vec3 To3D(Vec2 spriteVector) { return {Dot(spriteVector, IsoRight), 0, Dot(spriteVector, IsoForward)}; }

        Vec2 Direction2D() const { return From3D(Direction); }
        Vec3 GetDirection(Quaternion rotation) const { return rotation * Direction; }

        std::vector<Ref<Sprite>> Sprites{nullptr};
        Vec3 Direction{1, 0, 0};
    };

    static void Describe(TypeBuilder<TiledShore>& type);

    /// Registers the shore tile in a cell. Both forms are ignored once the meshes have been built.
    static void Add(Tilemap& tilemap, Cell3 position);
    /// Registers a loose sprite with its world position and its local-to-world matrix.
    static void Add(Tilemap& tilemap, Ref<Sprite> sprite, Vec3 position, const Matrix4& matrix);
    /// Returns the rotation on the ground that corresponds to the mirroring of an isometric tile.
    static Quaternion GetIsoRotation(const Matrix4& matrix);

    /// Returns the last entry that lists `sprite`, or null.
    const TileDirections* GetTileDirections(const Ref<Sprite>& sprite) const;
    /// Builds the meshes of all registered tile maps.
    void MeshesCreate();
    void MeshesClear();

    void OnCreate() override { started = false; }
    void OnStart() override;
    void OnDestroy() override;

private:
    struct PointData {
        Cell3 Position;
        Ref<Engine::Sprite> Sprite;
        Matrix4 Matrix;
    };
    struct SpriteData {
        Ref<Engine::Sprite> Sprite;
        Vec3 Position;
        Matrix4 Matrix;
    };
    struct ShoreData {
        Ref<Engine::Tilemap> Tilemap;
        std::vector<PointData> Positions = {};
        std::vector<SpriteData> Sprites = {};
    };
    struct ShoreMesh {
        Ref<MeshView> view;
        Owned<Mesh> mesh;
        Owned<Material> material;
    };

    static ShoreData& GetShoreData(Tilemap& tilemap);
    void MeshCreate(Tilemap& tilemap, const ShoreData& shoreData);

    static inline bool started = false;
    static std::vector<ShoreData> pending;

    std::vector<TileDirections> directions;
    Ref<Material> material;
    std::vector<ShoreMesh> meshes;
};

/// Hands its cell, or a loose sprite, to `TiledShore`, and removes what the shore mesh replaces.
class TiledShorePart final : public Component, public ITileGameObject {
public:
    enum class Mode : uint8_t { Tile = 0, Sprite = 1 };

    static void Describe(TypeBuilder<TiledShorePart>& type);

    void Init(Cell3 position, Tilemap& tilemap) override;

private:
    Mode mode = Mode::Tile;
    Ref<SpriteView> shoreRenderer;  // for the mode `Sprite`
};

}  // namespace Tolvar::SDK
