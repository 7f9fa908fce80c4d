/*
 * Connects the two overlays to their lock grids. Each passes its grid's flag changes on to the
 * base class and looks up a cell's flags for it. They start to paint at different moments: one
 * when its grid is initialised, the other when the map has built its cells.
 */
#include "land/overlays/LockOverlays.h"

#include "land/areas/AreaLocking.h"
#include "land/locking/MapLocking.h"

namespace Tolvar::SDK {

void MapLockingTilemap::OnStart() {
    LockOverlay::OnStart();
    MapLocking::OnInitialized.Add(this, [this] { Init(); });
    MapLocking::OnDeInitialized.Add(this, [this] { DeInit(); });
    MapLocking::OnFlagsSubscribe({this, [this](const NodeFlagsChange& change) { OnStatusChanged(change); }});
    // The grid may have been initialised before this object started, and the event above then came
    // too early for it.
    if (MapLocking::IsInitialized()) Init();
}

std::optional<NodeFlags> MapLockingTilemap::FlagsAt(Cell position) const {
    MapLocking::INode* const node = MapLocking::Instance() ? MapLocking::Instance()->GetNodeInfo(position) : nullptr;
    return node != nullptr ? std::optional(node->Flags) : std::nullopt;
}

void AreaTilemap::OnStart() {
    LockOverlay::OnStart();
    AreaLocking::OnFlagsSubscribe({this, [this](const NodeFlagsChange& change) { OnStatusChanged(change); }});
}

void AreaTilemap::InitGrid() {
    LockOverlay::InitGrid();
    Init();
}

std::optional<NodeFlags> AreaTilemap::FlagsAt(Cell position) const {
    const auto* const node = AreaLocking::Instance() ? AreaLocking::Instance()->GetNodeInfo(position) : nullptr;
    return node != nullptr ? std::optional(node->Flags) : std::nullopt;
}

}  // namespace Tolvar::SDK
