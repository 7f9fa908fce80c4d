/*
 * Covers cells with tiles according to a rule on their flags, and keeps the tiles in step with the
 * lock grid. The rule is worked out in advance for each combination of flags, so GotTile needs
 * just a table lookup before it checks blocked and ignored cells. InitGrid aligns the tile maps
 * and prepares the handle, but painting waits until Init sets `isPainting`. From then on,
 * ResetTiles repaints everything, while flag changes and ignored areas touch single cells.
 */
#include "land/overlays/LockOverlay.h"

#include <algorithm>

#include "engine/tiles/Tilemap.h"
#include "engine/types/TypeBuilder.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

bool CombineConditions(LockOverlay::CombineMode mode, bool a, bool b) {
    using enum LockOverlay::CombineMode;
    switch (mode) {
        case Or:
            return a || b;
        case And:
            return a && b;
        case Xor:
            return a != b;
        case Nor:
            return !a && !b;
        case Nand:
            return !(a && b);
        case Nxor:
            return a == b;
    }
    // Reached only by a value outside the enum, which gives no tile.
    return false;
}

// Any usage other than NeedTrue asks for the flag to be absent. `Any` would be read that way too,
// so MakeGotTileMethod rules it out beforehand.
bool MeetsUsage(NodeFlags flags, NodeFlags flag, LockOverlay::FlagUsage usage) {
    return HasAll(flags, flag) == (usage == LockOverlay::FlagUsage::NeedTrue);
}

}  // namespace

void LockOverlay::TilemapReference::Describe(TypeBuilder<TilemapReference>& type) {
    type.Field("Tilemap", &TilemapReference::Tilemap).Field("Tile", &TilemapReference::Tile);
}

void LockOverlay::Describe(TypeBuilder<LockOverlay>& type) {
    type.Name("Tolvar.SDK.World.Locking.LockOverlay")
        .Base<Component>()
        .Field("tilemaps", &LockOverlay::tilemaps)
        .Field("handle", &LockOverlay::handle)
        .Field("noTilesOnBlocked", &LockOverlay::noTilesOnBlocked)
        .Field("availableFlag", &LockOverlay::availableFlag)
        .Field("visibleFlag", &LockOverlay::visibleFlag)
        .Field("combineFlag", &LockOverlay::combineFlag);
}

// Life cycle ----------------------------------------------------------------------------------------------------------

void LockOverlay::OnStart() {
    // Subscribing covers grids that are initialised later, and the check below covers one that is
    // already there.
    Map::OnGridInitialized.Add(this, [this] { InitGrid(); });
    if (Map::IsInitialized()) InitGrid();
}

void LockOverlay::OnDestroy() {
    if (handle) handle->DeInit();
}

void LockOverlay::InitGrid() {
    // Tiles start at their corner, so the tile maps are shifted by half a cell. Tile (0, 0) then
    // spans -0.5 to 0.5 around the map's point (0, 0).
    const Vec3 corner = Map::Instance()->Map2World(Vec2{-0.5f, -0.5f});
    for (const TilemapReference& layer : tilemaps) layer.Tilemap->GetObject().SetPosition(corner);
    // A handle set in the data is kept, and the plain one is the fallback. The owner is assigned
    // before Init, so the handle knows its overlay by then.
    if (!handle) handle = MakeShared<ModificationHandle>();
    handle->Owner = this;
    handle->Init();
}

void LockOverlay::Init() {
    isPainting = true;
    ResetTiles();
}

// The rule ------------------------------------------------------------------------------------------------------------

void LockOverlay::OnRulesChanged() {
    // The table has to be rebuilt first, because ResetTiles reads it through GotTile.
    MakeGotTileMethod();
    if (isPainting) ResetTiles();
}

// The index into the table is the value of the flags. If both flags use NeedTrue and are combined
// with And, only entry 3 is true. If availableFlag is NeedTrue and visibleFlag is Any, entries 1
// and 3 are true. If both are Any, no cell gets a tile.
void LockOverlay::MakeGotTileMethod() {
    const bool usesAvailable = availableFlag != FlagUsage::Any, usesVisible = visibleFlag != FlagUsage::Any;
    for (size_t value = 0; value < gotTile.size(); ++value) {
        const auto flags = static_cast<NodeFlags>(value);
        const bool available = usesAvailable && MeetsUsage(flags, NodeFlags::Available, availableFlag);
        const bool visible = usesVisible && MeetsUsage(flags, NodeFlags::Visible, visibleFlag);
        // An unused flag counts as false, and Or lets the other one decide alone. With And, that
        // false would suppress every tile.
        gotTile[value] =
            CombineConditions(usesAvailable && usesVisible ? combineFlag : CombineMode::Or, available, visible);
    }
}

bool LockOverlay::GotTile(Cell position) const {
    const std::optional<NodeFlags> flags = FlagsAt(position);
    // A position without flags gets no tile. The mask keeps the index between 0 and 3.
    if (!flags || !gotTile[static_cast<size_t>(*flags & NodeFlags::All)]) return false;
    // This tests for equality, so a node whose tags are anything other than exactly Blocked keeps
    // its tile.
    if (noTilesOnBlocked && Map::Instance()->At(position)->Tags() == Node::Tag::Blocked) return false;
    return !Ignored().Contains(position);
}

// Painting ------------------------------------------------------------------------------------------------------------

void LockOverlay::ResetTiles() {
    const Cell size = Map::Instance()->Size();
    for (const TilemapReference& layer : tilemaps) {
        layer.Tilemap->ClearAllTiles();
        layer.Tilemap->SetCellBounds({{}, {size.x, size.y, 1}});
    }
    for (const Node& node : Map::Instance()->GetNodes()) {
        // A full repaint isn't a change to show, so the tiles are placed without animation.
        if (GotTile(node.Position)) TilePlace(node.Position, false);
    }
}

void LockOverlay::OnStatusChanged(const NodeFlagsChange& change) {
    // Changes before Init can be dropped, since ResetTiles then paints from the flags as they are.
    if (!isPainting) return;
    bool isWanted = false;
    if (availableFlag != FlagUsage::Any && visibleFlag != FlagUsage::Any) {
        isWanted = GotTile(change.position);
    } else {
        // A rule on a single flag follows that flag alone, even on blocked and ignored cells.
        const bool isAvailable = availableFlag != FlagUsage::Any;
        const NodeFlags flag = isAvailable ? NodeFlags::Available : NodeFlags::Visible;
        // With a rule on Available (1), a change of Visible (2) alone can't alter the outcome, so
        // the tile stays untouched.
        if (!HasAll(change.changed, flag)) return;
        isWanted = MeetsUsage(change.current, flag, isAvailable ? availableFlag : visibleFlag);
    }
    // What a load restores is not a change that the player should see.
    const bool animated = !Player::Active() || Player::Active()->IsLoaded();
    if (isWanted) {
        TilePlace(change.position, animated);
    } else {
        TileErase(change.position, animated);
    }
}

// GotTile is asked again for each cell, because its flags may have changed meanwhile or another
// ignored area may still cover it.
void LockOverlay::RestoreTiles(const std::unordered_set<Cell3>& cells, bool animated) {
    for (const Cell3 cell : cells) {
        if (GotTile({cell.x, cell.y})) TilePlace({cell.x, cell.y}, animated);
    }
}

// Ignored areas -------------------------------------------------------------------------------------------------------

void LockOverlay::IgnoredAreas::Add(std::span<const Cell> positions, const Ref<const Tracked>& key, bool animated,
                                    LockOverlay* overlay) {
    // Adding under a key that is in use replaces its area. If the old area is {A, B} and the new
    // one {B, C}, A gets its tile back, while B and C are cleared. RestoreTiles must run after the
    // new area is stored, or it would place a tile on B first.
    const std::unordered_set<Cell3> replaced = Take(key);
    areas.push_back({key, {}});
    for (const Cell position : positions) areas.back().Nodes.insert({position.x, position.y});
    if (overlay == nullptr || !overlay->isPainting) return;
    overlay->RestoreTiles(replaced, animated);
    for (const Cell position : positions) overlay->TileErase(position, animated);
}

void LockOverlay::IgnoredAreas::Remove(const Ref<const Tracked>& key, bool animated, LockOverlay* overlay) {
    const std::unordered_set<Cell3> cells = Take(key);
    if (overlay != nullptr && overlay->isPainting) overlay->RestoreTiles(cells, animated);
}

// Removes the area of the key and returns its cells, or an empty set if the key is unknown. Areas
// whose key object no longer exists are dropped along the way.
std::unordered_set<Cell3> LockOverlay::IgnoredAreas::Take(const Ref<const Tracked>& key) {
    std::unordered_set<Cell3> cells;
    for (IgnoredArea& area : areas) {
        if (area.Key == key) cells = std::move(area.Nodes);
    }
    std::erase_if(areas, [&](const IgnoredArea& area) { return !area.Key || area.Key == key; });
    return cells;
}

// An area stops counting as soon as its key object is gone, even before Take erases it.
bool LockOverlay::IgnoredAreas::Contains(Cell position) const {
    return std::ranges::any_of(
        areas, [&](const IgnoredArea& area) { return area.Key && area.Nodes.contains({position.x, position.y}); });
}

// The base handle -----------------------------------------------------------------------------------------------------

void LockOverlay::ModificationHandle::Describe(TypeBuilder<ModificationHandle>& type) {
    type.Name("Tolvar.SDK.World.Locking.LockOverlay+ModificationHandle");
}

// The base handle ignores the animation argument and changes tiles at once. Each layer has its own
// tile, so TileSet, which gives all layers the same one, can't be used here.
void LockOverlay::ModificationHandle::TilePlace(Cell position, bool) {
    for (const TilemapReference& layer : GetTilemaps()) layer.Tilemap->SetTile({position.x, position.y}, layer.Tile);
}

// A null tile clears the cell, and it is the same for all layers.
void LockOverlay::ModificationHandle::TileErase(Cell position, bool) { TileSet({position.x, position.y}, nullptr); }

void LockOverlay::ModificationHandle::TileSet(Cell3 cell, const Ref<TileBase>& tile) const {
    for (const TilemapReference& layer : GetTilemaps()) layer.Tilemap->SetTile(cell, tile);
}

void LockOverlay::ModificationHandle::AlphaSet(Cell3 cell, float alpha) const {
    for (const TilemapReference& layer : GetTilemaps()) {
        // The colour is read from each layer separately, so layers keep their own tint and just
        // the opacity changes.
        layer.Tilemap->SetColor(cell, layer.Tilemap->GetColor(cell).WithAlpha(alpha));
    }
}

}  // namespace Tolvar::SDK
