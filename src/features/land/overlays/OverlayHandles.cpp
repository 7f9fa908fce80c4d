/*
 * Shows the erasing of overlay tiles as a burst of particles or as a cross-fade. The cross-fade
 * keeps its work in two containers: the cells still to be erased, and the share that each fading
 * cell has reached. An animated change fills these and starts one routine, which advances them
 * each frame until both are empty. A change without animation bypasses the routine and first
 * cancels what is pending for its cell.
 */
#include "land/overlays/OverlayHandles.h"

#include <algorithm>

#include "engine/particles/Particles.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"
#include "land/locking/MapLocking.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

constexpr Cell3 ToCopyLevel{0, 0, 1};

}  // namespace

// Particles -----------------------------------------------------------------------------------------------------------

void OverlayParticles::Describe(TypeBuilder<OverlayParticles>& type) {
    type.Base<ModificationHandle>()
        .Field("cleanupParticles", &OverlayParticles::cleanupParticles)
        .Field("particleCount", &OverlayParticles::particleCount);
}

void OverlayParticles::Init() {
    if (cleanupParticles) cleanupParticles->SetInWorld(true);
}

void OverlayParticles::TileErase(Cell position, bool animated) {
    if (animated && cleanupParticles) {
        cleanupParticles->Emit(particleCount.GetRandom(), Map::Instance()->Map2World(position));
    }
    ModificationHandle::TileErase(position, animated);
}

// The cross-fade ------------------------------------------------------------------------------------------------------

void OverlayTileAnimation::Describe(TypeBuilder<OverlayTileAnimation>& type) {
    type.Base<ModificationHandle>().Field("speed", &OverlayTileAnimation::speed);
}

void OverlayTileAnimation::DeInit() {
    run.Stop();
    erased.clear();
    progress.clear();
    tileCache.clear();
}

void OverlayTileAnimation::TilePlace(Cell position, bool animated) {
    const Cell3 cell{position.x, position.y};
    // This must be asked before the base class places the tile. A cell that already has one
    // doesn't fade in, as it would blink.
    const bool fadesIn = animated && Owner->IsActiveAndEnabled() && !HasTile(cell);
    // A waiting erasure would otherwise remove the new tile on the routine's next step.
    Cancel(cell);
    ModificationHandle::TilePlace(position, animated);
    if (!fadesIn) return;
    for (const LockOverlay::TilemapReference& layer : GetTilemaps()) layer.Tilemap->SetTileFlags(cell, TileFlags::None);
    SetVisibility(position, 0);
    progress[cell] = 0;
    Run();
}

void OverlayTileAnimation::TileErase(Cell position, bool animated) {
    const Cell3 cell{position.x, position.y};
    if (!animated || !Owner->IsActiveAndEnabled()) {
        Cancel(cell);
        ModificationHandle::TileErase(position, animated);
    } else if (HasTile(cell)) {
        erased.push_back(cell);
        Run();
    }
}

bool OverlayTileAnimation::HasTile(Cell3 cell) const {
    return std::ranges::any_of(GetTilemaps(), [&](const auto& layer) { return layer.Tilemap->HasTile(cell); });
}

void OverlayTileAnimation::Cancel(Cell3 cell) {
    std::erase(erased, cell);
    if (progress.erase(cell) > 0) EndFade(cell);
}

void OverlayTileAnimation::EndFade(Cell3 cell) const {
    TileSet(cell + ToCopyLevel, nullptr);
    AlphaSet(cell, 1);
}

void OverlayTileAnimation::Run() {
    // A running routine finds new entries by itself, and a second one would advance each fade
    // twice per frame.
    if (!run.IsRunning()) run = Owner->Start(AnimationRoutine());
}

Routine<> OverlayTileAnimation::AnimationRoutine() {
    while (!erased.empty() || !progress.empty()) {
        for (const Cell3 cell : erased) {
            // The copies must be taken before the tile goes, as they show the old look. If two
            // neighbours that aren't fading yet are erased together, the pass for the first copies
            // both, and the pass for the second leaves its copy alone.
            TileCopy(cell);
            for (const Cell offset : MapLocking::DirOffsets) TileCopy(cell + Cell3{offset.x, offset.y});
            TileSet(cell, nullptr);
        }
        erased.clear();

        // At speed 2, a frame of 0.125 seconds adds 0.25, so a fade takes four such frames. A
        // speed of 0 or less completes it in one step.
        const float step = speed > 0 ? static_cast<float>(Time::Delta()) * speed : 1;
        for (auto& [cell, share] : progress) {
            share += step;
            if (share >= 1) {
                EndFade(cell);
            } else {
                AlphaSet(cell + ToCopyLevel, 1 - share);
                AlphaSet(cell, share);
            }
        }
        // Finished fades are removed only now, because erasing them inside the loop would
        // invalidate its iterator.
        std::erase_if(progress, [](const auto& fade) { return fade.second >= 1; });
        co_await Frame();
    }
}

void OverlayTileAnimation::TileCopy(Cell3 cell) {
    if (!HasTile(cell) || !progress.try_emplace(cell, 0.0f).second) return;
    for (const LockOverlay::TilemapReference& layer : GetTilemaps()) {
        Tilemap& tilemap = *layer.Tilemap;
        tilemap.SetTileFlags(cell, TileFlags::None);
        const TileData& look = tilemap.GetData(cell);
        // A layer without a sprite here gets no copy, though the cell still fades. The tile
        // carries just the sprite, so cells can share it while each keeps its own colour and
        // transform.
        if (look.sprite) tilemap.SetTile({cell + ToCopyLevel, &GetMimicTile(look.sprite), look.color, look.transform});
    }
}

Tile& OverlayTileAnimation::GetMimicTile(const Ref<Sprite>& sprite) {
    Owned<Tile>& tile = tileCache[sprite];
    if (!tile) {
        tile = MakeOwned<Tile>();
        tile->sprite = sprite;
    }
    return *tile;
}

}  // namespace Tolvar::SDK
