#pragma once

#include <unordered_map>

#include "core/extensions/Pairs.h"
#include "engine/objects/Owned.h"
#include "engine/tiles/Tile.h"
#include "land/overlays/LockOverlay.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// Emits a burst of particles from each cell whose tile is erased with animation.
class OverlayParticles : public LockOverlay::ModificationHandle {
public:
    static void Describe(TypeBuilder<OverlayParticles>& type);

    void Init() override;
    void TileErase(Cell position, bool animated) override;

private:
    Ref<Particles> cleanupParticles;
    IntPair particleCount{1, 1};
};

/// Fades tiles in and out. When a tile is erased, it and its four neighbours are copied to level 1 as they look now.
/// The copies fade out while the neighbours' new look fades in below them.
class OverlayTileAnimation : public LockOverlay::ModificationHandle {
public:
    static void Describe(TypeBuilder<OverlayTileAnimation>& type);

    void DeInit() override;
    void TilePlace(Cell position, bool animated) override;
    void TileErase(Cell position, bool animated) override;
    /// Sets the opacity of a cell's own tile.
    void SetVisibility(Cell position, float visibility) const { AlphaSet({position.x, position.y}, visibility); }

private:
    bool HasTile(Cell3 cell) const;
    /// Drops a cell's waiting erasure and ends its fade.
    void Cancel(Cell3 cell);
    void EndFade(Cell3 cell) const;
    void Run();
    Routine<> AnimationRoutine();
    /// Copies a cell to level 1 and starts its fade, unless it is empty or fading already.
    void TileCopy(Cell3 cell);
    Tile& GetMimicTile(const Ref<Sprite>& sprite);

    float speed = 2;  // fades per second

    std::vector<Cell3> erased;                  // the cells that the next step takes
    std::unordered_map<Cell3, float> progress;  // of the fading cells, from 0 to 1
    std::unordered_map<Ref<Sprite>, Owned<Tile>> tileCache;
    RoutineRef<> run;
};

}  // namespace Tolvar::SDK
