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

/// Tints the cells under the dragged object to show which are free and which are blocked.
class CollisionHighlight final : public Component {
public:
    static void Describe(TypeBuilder<CollisionHighlight>& type);

    /// With `withRing`, also shows a ring two cells wide around the object.
    void Show(IMapObject& object, bool withRing);
    void ShowCollisions(IMapObject& object, const std::vector<Node*>& nodes, bool withRing = false);
    void HideCollisions();

    void OnCreate() override;
    void OnDisable() override;

private:
    // A grid with a margin around the footprint.
    static constexpr int GridSize = 10, Margin = 2;

    /// The quarter of the sprite that a cell shows.
    enum class Quarter : uint8_t { Corner, Fill, Single };
    struct Tile {
        Color now = Transparent, target = Transparent;
        Quarter quarter = Quarter::Fill;
        uint8_t turns = 0;  // quarter turns of the rounded corner, from the lowest x and z
    };

    /// `column` and `row` are relative to the footprint. `isLeft` and `isNear` orient a corner tile.
    void SetTile(int column, int row, Color color, Quarter quarter, bool isLeft, bool isNear);
    void ShowRing(int width, int depth);
    void NoteMode(MapControlMode mode);
    Routine<> Fade();
    void FillMesh();

    Color normalColor = Color::FromHex(0xffffff, 0.5f), collisionColor = Color::FromHex(0xe8604c, 0.7f);
    Color bonusColor = Color::FromHex(0x4aa3e0, 0.4f);
    Ref<Sprite> cells;  // quarters: a corner, the fill, and a single cell below the corner
    float lerpColorSpeed = 2;

    std::array<Tile, GridSize * GridSize> tiles;
    Owned<Mesh> mesh;
    RoutineRef<> fade;
};

}  // namespace Tolvar::SDK
