#pragma once

#include <array>

#include "core/Core.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Owned.h"
#include "engine/scene/Component.h"
#include "world/map/Map.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

/// Tints the cells under the thing that the player carries: where it has room, and where not.
class CollisionHighlight final : public Component {
public:
    static void Describe(TypeBuilder<CollisionHighlight>& type);

    /// With the ring, also the cells around it, two deep.
    void Show(IMapObject& object, bool withRing);
    void ShowCollisions(IMapObject& object, const std::vector<Node*>& nodes, bool withRing = false);
    void HideCollisions();

    void OnCreate() override;
    void OnDisable() override;

private:
    // A grid with a margin around the footprint.
    static constexpr int GridSize = 10, Margin = 2;

    /// Which part of the picture a cell shows.
    enum class Quarter : uint8_t { Corner, Fill, Single };
    struct Tile {
        Color now = Transparent, target = Transparent;
        Quarter quarter = Quarter::Fill;
        uint8_t turns = 0;  // of its round corner, from the lowest x and z on
    };

    /// In cells of the footprint. A corner points to the side on which the cell is.
    void SetTile(int column, int row, Color color, Quarter quarter, bool isLeft, bool isNear);
    void ShowRing(int width, int depth);
    void NoteMode(MapControlMode mode);
    void NoteDrag(IMapObject& object, const std::vector<Node*>& nodes) { ShowCollisions(object, nodes); }
    Routine<> Fade();
    void FillMesh();

    Color normalColor = Color::FromHex(0xffffff, 0.5f), collisionColor = Color::FromHex(0xe8604c, 0.7f);
    Color bonusColor = Color::FromHex(0x4aa3e0, 0.4f);
    Ref<Sprite> cells;  // in quarters: the corner of an area, its inside, a cell for itself below the corner
    float lerpColorSpeed = 2;

    std::array<Tile, GridSize * GridSize> tiles;
    Owned<Mesh> mesh;
    RoutineRef<> fade;
};

}  // namespace Tolvar::SDK
