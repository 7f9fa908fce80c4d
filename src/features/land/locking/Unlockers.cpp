/*
 * Opens preset cells on the lock grid, widens the flags a reveal gives to grouped cells, and
 * uncovers decorative tiles where cells become visible. MapUnlocker pushes flags into MapLocking
 * whenever the grid initialises, whereas GroupedUnlocking waits to be asked and answers from a
 * table built on first use. VisibilityLocker listens instead: its rules replay the present state
 * of the grid and then follow its changes. Components that start after the grid is ready catch up
 * by checking IsInitialized themselves.
 */
#include "land/locking/Unlockers.h"

#include "engine/tiles/Tilemap.h"
#include "engine/types/TypeBuilder.h"
#include "land/overlays/LockOverlays.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

// MapUnlocker ---------------------------------------------------------------------------------------------------------

void MapUnlocker::NodeProvider::Describe(TypeBuilder<NodeProvider>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapUnlocker+NodeProvider");
}

void MapUnlocker::RectProvider::Describe(TypeBuilder<RectProvider>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapUnlocker+RectProvider")
        .Base<NodeProvider>()
        .Field("size", &RectProvider::size);
}

CellRect MapUnlocker::RectProvider::GetBounds(const SceneObject& unlocker) const {
    // World positions can't be converted without a map, so the area is empty and GetNodes returns
    // no cells.
    if (!Map::IsInitialized()) return {};
    // The box lies flat on the ground: the y of `size` becomes the depth along z.
    const Bounds box{unlocker.Position(), {size.x, 0, size.y}};
    const Cell lower = Map::Instance()->World2Map(box.Minimum()), upper = Map::Instance()->World2Map(box.Maximum());
    // The upper cell is exclusive. Corners at (3, 4) and (13, 14) give a width and height of 10,
    // so x runs from 3 to 12.
    return {lower.x, lower.y, upper.x - lower.x, upper.y - lower.y};
}

std::vector<Cell> MapUnlocker::RectProvider::GetNodes(const SceneObject& unlocker) const {
    const CellRect area = GetBounds(unlocker);
    std::vector<Cell> cells;
    for (int y = 0; y < area.height; ++y) {
        for (int x = 0; x < area.width; ++x) cells.push_back({area.x + x, area.y + y});
    }
    return cells;
}

void MapUnlocker::ListProvider::Describe(TypeBuilder<ListProvider>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapUnlocker+ListProvider")
        .Base<NodeProvider>()
        .Field("nodes", &ListProvider::nodes);
}

void MapUnlocker::Group::Describe(TypeBuilder<Group>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapUnlocker+Group")
        .Field("Provider", &Group::provider)
        .Field("Flags", &Group::flags);
}

void MapUnlocker::Group::SetEnabled(const SceneObject& unlocker, bool isEnabled) {
    const std::vector<Cell> cells = provider->GetNodes(unlocker);
    const int bits = static_cast<int>(flags);
    // The mask strips RemoveTiles, which the grid doesn't know. The default VisibleWithoutTiles is
    // 6: 6 & 3 = 2 gives the cells Visible, and 6 & 4 = 4 makes the code below exclude the tiles.
    for (const Cell cell : cells) MapLocking::Instance()->SetFlags(cell, NodeFlags{bits} & NodeFlags::All, true);
    if ((bits & static_cast<int>(ClearFlags::RemoveTiles)) == 0) return;
    if (isEnabled) {
        // The group is its own key, so the removal below names the area of this group and leaves
        // those of other groups alone.
        AreaTilemap::IgnoredAreaAdd(cells, this, true);
    } else {
        AreaTilemap::IgnoredAreaRemove(this, true);
    }
}

void MapUnlocker::Describe(TypeBuilder<MapUnlocker>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapUnlocker").Base<Component>().Field("groups", &MapUnlocker::groups);
}

// The subscription covers later initialisations of the grid, and the routine covers one that has
// already happened.
void MapUnlocker::OnEnable() {
    MapLocking::OnInitialized.Add<&MapUnlocker::Init>(this);
    if (MapLocking::IsInitialized()) Start(InitDelayed());
}

void MapUnlocker::OnDisable() { MapLocking::OnInitialized.Remove<&MapUnlocker::Init>(this); }

void MapUnlocker::Init() {
    for (const Shared<Group>& group : groups) group->SetEnabled(GetObject(), true);
}

Routine<> MapUnlocker::InitDelayed() {
    co_await Frame();
    // The grid may have been torn down during the frame of waiting, so it is checked again.
    if (MapLocking::IsInitialized()) Init();
}

// GroupedUnlocking ----------------------------------------------------------------------------------------------------

void GroupedUnlocking::Describe(TypeBuilder<GroupedUnlocking>& type) {
    type.Name("Tolvar.SDK.World.Locking.GroupedUnlocking")
        .Base<UnlockingHandle>()
        .Field("groupedVisibilityTiles", &GroupedUnlocking::groupedVisibilityTiles)
        .Field("groupedAvailableTiles", &GroupedUnlocking::groupedAvailableTiles);
}

// Flags are only added to `flagsBase`, so a cell that is in neither list keeps what it had. A cell
// that already has both flags can gain nothing and skips the lookup.
NodeFlags GroupedUnlocking::GetNodeFlags(Cell position, NodeFlags flagsBase) {
    if (flagsBase == NodeFlags::All) return flagsBase;
    if (cachedFlags.empty()) {
        // New entries start at None, and `|=` merges the lists: a cell in both ends up with 2 | 1
        // = 3. Once the table has entries, later changes to the lists have no effect.
        for (const Cell cell : groupedVisibilityTiles) cachedFlags[{cell.x, cell.y}] |= NodeFlags::Visible;
        for (const Cell cell : groupedAvailableTiles) cachedFlags[{cell.x, cell.y}] |= NodeFlags::Available;
    }
    const auto found = cachedFlags.find({position.x, position.y});
    return found != cachedFlags.end() ? flagsBase | found->second : flagsBase;
}

// VisibilityLocker ----------------------------------------------------------------------------------------------------

void VisibilityLocker::Handle::Describe(TypeBuilder<Handle>& type) {
    type.Name("Tolvar.SDK.World.Locking.VisibilityLocker+Handle");
}

void VisibilityLocker::Tileset::Describe(TypeBuilder<Tileset>& type) {
    type.Name("Tolvar.SDK.World.Locking.VisibilityLocker+Tileset")
        .Base<Handle>()
        .Field("Target", &Tileset::target)
        .Field("GroupedTiles", &Tileset::groupedTiles);
}

// The order matters: all tiles are made transparent first, then the cells that are already visible
// bring theirs back. The subscription comes last and handles what changes from then on.
void VisibilityLocker::Tileset::Init() {
    if (!target) return;
    for (const Cell3 tile : target->UsedCells()) SetAlpha(tile, 0);
    for (MapLocking::INode& node : MapLocking::Instance()->GetAllNodes()) {
        // Passing the present flags as the changed ones makes each flag that is set look new. A
        // visible cell thus shows its tiles, and a cell with no flags is skipped.
        OnChanged({node.MapNode->Position, node.Flags, node.Flags});
    }
    MapLocking::OnFlagsSubscribe(Bind<&Tileset::OnChanged>(this));
}

void VisibilityLocker::Tileset::DeInit() { MapLocking::OnFlagsUnsubscribe(Bind<&Tileset::OnChanged>(this)); }

void VisibilityLocker::Tileset::OnChanged(const NodeFlagsChange& change) {
    if (!target || !HasAll(change.changed, NodeFlags::Visible)) return;
    // The tile map may use a different grid from the map, so the cell is converted by way of its
    // world position.
    const Cell3 center =
        target->WorldToCell(ExTilemap::GetProjectedPoint(*target, Map::Instance()->Map2World(change.position)));
    // The square reaches `groupedTiles` to each side of the centre. With 1, the side is 3 and a
    // centre at x = 5 covers 4 to 6. With 0, just the centre remains. The box spans all levels of
    // the tile map.
    const int side = 2 * groupedTiles + 1;
    const CellBox& layers = target->CellBounds();
    const CellBox group{{center.x - groupedTiles, center.y - groupedTiles, layers.position.z},
                        {side, side, layers.size.z}};
    for (size_t i = 0; i < group.Count(); ++i) SetAlpha(group.CellAt(i), 1);
}

void VisibilityLocker::Tileset::SetAlpha(Cell3 tile, float alpha) const {
    target->SetColor(tile, target->GetColor(tile).WithAlpha(alpha));
}

void VisibilityLocker::Describe(TypeBuilder<VisibilityLocker>& type) {
    type.Name("Tolvar.SDK.World.Locking.VisibilityLocker").Base<Component>().Field("rules", &VisibilityLocker::rules);
}

void VisibilityLocker::OnCreate() {
    MapLocking::OnInitialized.Add<&VisibilityLocker::Init>(this);
    MapLocking::OnDeInitialized.Add<&VisibilityLocker::DeInit>(this);
    if (MapLocking::IsInitialized()) Init();
}

// The exchange makes a second call harmless. Without it, each rule would run its setup again, and
// a Tileset would hide its tiles and subscribe a second time.
void VisibilityLocker::Init() {
    if (std::exchange(isInitialized, true)) return;
    for (const Shared<Handle>& rule : rules) rule->Init();
}

void VisibilityLocker::DeInit() {
    // OnDestroy may follow a DeInit that the grid has already triggered, and then nothing is left
    // to undo.
    if (!std::exchange(isInitialized, false)) return;
    for (const Shared<Handle>& rule : rules) rule->DeInit();
}

}  // namespace Tolvar::SDK
