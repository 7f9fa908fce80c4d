/*
 * Keeps the tiles of a map in a hash map of slots and works out what each cell shows. Tile writes
 * other than a full clear pass through `Edit`: `Put` changes slots and collects stale cells, then
 * `Evaluate` asks the tile of each stale cell for its data, and `SpawnObjects` builds the objects
 * that changed. A colour or transform set for a single cell goes straight into its slot, with a
 * mark that lets later refreshes keep it. Two counters tell readers such as the renderer when to
 * rebuild or sort again.
 */
#include "engine/tiles/Tilemap.h"

#include "engine/log/Log.h"

namespace Engine {

void Tilemap::Describe(TypeBuilder<Tilemap>& type) {
    type.Name("Tilemap")
        .Base<Component>()
        .Order(-1000)  // Other components read the tiles as soon as they are created.
        .Field("grid", &Tilemap::grid)
        .Field("tileAnchor", &Tilemap::tileAnchor)
        .Field("orientation", &Tilemap::orientationAngles)
        .Field("color", &Tilemap::color)
        .Field("animationFrameRate", &Tilemap::animationFrameRate)
        .Field("painting", &Tilemap::painting)
        .Field("layers", &Tilemap::layers);
}

// Where layers share a cell, the later layer wins. Objects only queue up in `toSpawn` here,
// because `hasStarted` is still false; `OnStart` builds them.
void Tilemap::OnCreate() {
    Edit([&] {
        for (const TileLayer& layer : layers) {
            layer.ForEachTile(painting.Get(), [&](Cell3 cell, TileBase& tile) { Put(cell, &tile); });
        }
    });
}

void Tilemap::OnStart() {
    hasStarted = true;
    SpawnObjects();
}

// Tiles ---------------------------------------------------------------------------------------------------------------

Tilemap::Slot* Tilemap::FindSlot(Cell3 position) {
    const auto found = slots.find(position);
    return found != slots.end() ? &found->second : nullptr;
}

TileBase* Tilemap::GetTile(Cell3 position) const {
    const auto found = slots.find(position);
    return found != slots.end() ? found->second.tile.Get() : nullptr;
}

void Tilemap::SetTile(Cell3 position, Ref<TileBase> tile) {
    Edit([&] { Put(position, tile.Get()); });
}

void Tilemap::SetTiles(std::span<const TileChange> changes) {
    // Objects are spawned last, because their start-up may read the transform of their cell.
    const bool spawns = std::exchange(hasStarted, false);
    Edit([&] {
        for (const TileChange& change : changes) Put(change.position, change.tile.Get());
    });
    hasStarted = spawns;
    // This has to follow the edit, since `Put` replaces the slot when the tile differs and would
    // lose these values. Writing to the slot directly also passes over the lock flags, which
    // `SetColor` and `SetTransform` obey.
    for (const TileChange& change : changes) {
        Slot* const slot = FindSlot(change.position);
        if (slot == nullptr) continue;
        slot->data.color = change.color;
        slot->data.transform = change.transform;
        slot->hasOwnColor = slot->hasOwnTransform = true;
        ++version;
    }
    SpawnObjects();
}

std::vector<Ref<TileBase>> Tilemap::GetTilesBlock(const CellBox& area) const {
    std::vector<Ref<TileBase>> tiles(area.Count());
    for (size_t i = 0; i < tiles.size(); ++i) tiles[i] = GetTile(area.CellAt(i));
    return tiles;
}

void Tilemap::SetTilesBlock(const CellBox& area, std::span<const Ref<TileBase>> tiles) {
    Edit([&] {
        for (size_t i = 0; i < std::min(area.Count(), tiles.size()); ++i) Put(area.CellAt(i), tiles[i].Get());
    });
}

// Positions left in `stale` or `toSpawn` need no clearing, as both lists are looked up again
// through `FindSlot` before use.
void Tilemap::ClearAllTiles() {
    for (const auto& [position, slot] : slots) {
        if (slot.spawned) slot.spawned->Destroy();
    }
    slots.clear();
    bounds = {};
    reach = TileBase::NoReach;
    ++version;
    ++cellsVersion;
}

void Tilemap::RefreshTile(Cell3 position) {
    // Outside an edit, the call wraps itself in one and comes back here with `isEditing` set, so
    // that the cell is evaluated before it returns.
    if (!isEditing) return Edit([&] { RefreshTile(position); });
    if (Slot* slot = FindSlot(position)) MarkStale(position, *slot);
}

void Tilemap::RefreshAllTiles() {
    Edit([&] {
        for (auto& [position, slot] : slots) MarkStale(position, slot);
    });
}

void Tilemap::CompressBounds() {
    bounds = {};
    for (const auto& [position, slot] : slots) bounds = bounds.Including(position);
}

std::vector<Cell3> Tilemap::UsedCells() const {
    std::vector<Cell3> cells;
    cells.reserve(slots.size());
    for (const auto& [position, slot] : slots) cells.push_back(position);
    return cells;
}

// Refreshing ----------------------------------------------------------------------------------------------------------

void Tilemap::Edit(const std::function<void()>& write) {
    // A nested edit only writes. The outermost one refreshes, so tiles are asked for their look
    // after all changes are in place.
    if (isEditing) return write();
    isEditing = true;
    Guard(this, write);
    isEditing = false;
    // The list is taken out first, so a cell marked during evaluation goes into a fresh one. A
    // cell filled and then emptied in the same edit is still listed but has no slot.
    for (const Cell3 position : std::exchange(stale, {})) {
        if (Slot* slot = FindSlot(position)) Guard(this, [&] { Evaluate(position, *slot); });
    }
    SpawnObjects();
}

void Tilemap::Put(Cell3 position, TileBase* tile) {
    const Slot* const old = FindSlot(position);
    if (old == nullptr && tile == nullptr) return;
    const TileBase* const oldTile = old != nullptr ? old->tile.Get() : nullptr;
    // Putting the same tile again is no change: the cell keeps its own colour, transform, flags
    // and spawned object.
    if (tile != nullptr && tile == oldTile) return;

    if (old != nullptr && old->spawned) old->spawned->Destroy();
    // Erasing the whole slot is what resets the cell's own look. From here on `old` dangles and
    // may only be compared with null.
    if (old != nullptr) slots.erase(position);
    // Swapping one tile for another leaves this counter alone, so the renderer can keep its sorted
    // list of cells.
    if (old == nullptr || tile == nullptr) ++cellsVersion;
    ++version;
    if (tile != nullptr) {
        Slot& slot = slots[position];
        slot.tile = tile;
        MarkStale(position, slot);
        // Bounds and reach must grow before `MarkWatchersStale` below, which takes its search
        // range from them.
        bounds = bounds.Including(position);
        reach = std::max(reach, tile->Reach());
        tile->RefreshTile(position, *this);
    }
    if (oldTile != nullptr) oldTile->RefreshTile(position, *this);
    MarkWatchersStale(position);
}

void Tilemap::MarkStale(Cell3 position, Slot& slot) {
    // The flag keeps a slot from being listed twice. A position can still appear twice if its slot
    // was replaced during the edit; `Evaluate` then clears the flag the first time and returns
    // early the second.
    if (!std::exchange(slot.isStale, true)) stale.push_back(position);
}

// Searches a square around the changed cell on each layer within the bounds. With a `reach` of 1
// that is 9 cells per layer; with `NoReach`, -1, the loops don't run at all. As `reach` is the
// longest of all tiles, each tile found is tested against its own: one with reach 1 ignores a
// change 2 cells away.
void Tilemap::MarkWatchersStale(Cell3 changed) {
    for (int y = -reach; y <= reach; ++y) {
        for (int x = -reach; x <= reach; ++x) {
            for (int z = bounds.position.z; z < bounds.End().z; ++z) {
                const Cell3 position{changed.x + x, changed.y + y, z};
                Slot* const slot = FindSlot(position);
                if (slot == nullptr || slot->isStale || !slot->tile) continue;
                if (slot->tile->Reach() >= std::max(std::abs(x), std::abs(y))) MarkStale(position, *slot);
            }
        }
    }
}

void Tilemap::Evaluate(Cell3 position, Slot& slot) {
    if (!std::exchange(slot.isStale, false)) return;
    TileData data;
    if (slot.tile) slot.tile->GetTileData(position, *this, data);
    // The cell's own flags replace those of the tile before any lock is tested, so a cell can be
    // unlocked although its tile asks for a lock.
    data.flags = slot.ownFlags.value_or(data.flags);
    // A transform lock drops the cell's own transform for good, whereas a colour lock leaves a
    // colour that was set earlier in force.
    if (HasFlag(data.flags, TileFlags::LockTransform)) slot.hasOwnTransform = false;
    if (slot.hasOwnColor) data.color = slot.data.color;
    if (slot.hasOwnTransform) data.transform = slot.data.transform;
    slot.data = std::move(data);
    // This also holds when the tile no longer names an object, so that `SpawnObjects` removes the
    // old one.
    if (slot.data.gameObject != slot.spawnedFrom) toSpawn.push_back(position);
    ++version;
}

void Tilemap::SpawnObjects() {
    if (!hasStarted) return;
    // Start-up hooks may edit the map and so enter this method again. Each call works through a
    // list of its own.
    for (const Cell3 position : std::exchange(toSpawn, {})) {
        // The hooks of a new object may write to this tile map, so no slot is kept across them.
        Slot* slot = FindSlot(position);
        // A cell may be queued more than once; after the first turn its object matches and the
        // rest are skipped.
        if (slot == nullptr || slot->spawnedFrom == slot->data.gameObject) continue;
        if (slot->spawned) slot->spawned->Destroy();
        slot->spawned = nullptr;
        slot->spawnedFrom = slot->data.gameObject;
        if (!slot->spawnedFrom || !slot->tile) continue;

        // Held here because the hook may replace the tile in the slot.
        const Ref<TileBase> tile = slot->tile;
        const bool isActive = slot->spawnedFrom->Root().IsActive();
        const Ref<SceneObject> object = &slot->spawnedFrom->Build(&GetObject());
        slot->spawned = object;
        object->SetLocalPosition(AnchorOf(position));
        object->SetActive(isActive);
        Guard(this, [&] { tile->StartUp(position, *this, object.Get()); });
    }
}

// The look of a cell --------------------------------------------------------------------------------------------------

const TileData& Tilemap::GetData(Cell3 position) const {
    // Shared by all empty cells. For a filled cell the result refers into its slot, so it must not
    // be kept across a write that replaces or clears the cell.
    static const TileData empty;
    const auto found = slots.find(position);
    return found != slots.end() ? found->second.data : empty;
}

void Tilemap::SetColor(Cell3 position, Color newColor) {
    Slot* const slot = FindSlot(position);
    if (slot == nullptr || HasFlag(slot->data.flags, TileFlags::LockColor)) return;
    slot->data.color = newColor;
    slot->hasOwnColor = true;
    ++version;
}

void Tilemap::SetTransform(Cell3 position, const Matrix4& transform) {
    Slot* const slot = FindSlot(position);
    if (slot == nullptr || HasFlag(slot->data.flags, TileFlags::LockTransform)) return;
    slot->data.transform = transform;
    slot->hasOwnTransform = true;
    ++version;
}

void Tilemap::SetTileFlags(Cell3 position, TileFlags flags) {
    // Both are set: `data.flags` makes a lock work at once, and `ownFlags` carries it through the
    // next `Evaluate`.
    if (Slot* slot = FindSlot(position)) slot->ownFlags = slot->data.flags = flags;
}

Ref<SceneObject> Tilemap::GetSpawnedObject(Cell3 position) const {
    const auto found = slots.find(position);
    return found != slots.end() ? found->second.spawned : nullptr;
}

// Spaces --------------------------------------------------------------------------------------------------------------

void Tilemap::SetLayoutGrid(const TileGrid& newGrid) {
    grid = newGrid;
    ++version;
}

Vec3 Tilemap::CellToLocal(Cell3 position) const {
    return grid.CellToLocal(
        {static_cast<float>(position.x), static_cast<float>(position.y), static_cast<float>(position.z)});
}

// With the default grid and anchor, cell (2, 3, 0) starts at (2, 0, 3) and its anchor is (2.5, 0,
// 3.5).
Vec3 Tilemap::AnchorOf(Cell3 position) const { return CellToLocal(position) + grid.CellToLocal(tileAnchor); }

void Tilemap::SetOrientation(Vec3 degrees) {
    orientationAngles = degrees;
    orientation = Quaternion::Euler(degrees);
    ++version;
}

void Tilemap::CopySettings(const Tilemap& source) {
    grid = source.grid;
    tileAnchor = source.tileAnchor;
    color = source.color;
    animationFrameRate = source.animationFrameRate;
    // Comes last because it also raises `version`, which covers the fields copied above.
    SetOrientation(source.orientationAngles);
}

}  // namespace Engine
