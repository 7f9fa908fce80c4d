/*
 * Keeps the flags that each map cell has gained, along with those that obstacles block, and
 * announces new ones. Setup needs both a loaded player and an initialized map grid, and runs when
 * the later of the two arrives. `InitObjects` then builds the cells, applies the obstacle mask,
 * starts the handles and opens the start point; `Deinit` takes this down before the next load.
 * Flag changes go through `SetFlags`, which tells the subscribers of the cell first and those of
 * the whole map second. The static subscription methods act on the current instance.
 */
#include "land/locking/MapLocking.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit Ref<MapLocking> MapLocking::instance;
constinit StaticEvent<> MapLocking::OnInitialized, MapLocking::OnDeInitialized;
constinit StaticEvent<const NodeFlagsChange&> MapLocking::OnFlagsChanged;

void MapLocking::Describe(TypeBuilder<MapLocking>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLocking")
        .Base<Component>()
        .Field("handles", &MapLocking::handles)
        .Field("startPoint", &MapLocking::startPoint)
        .Field("defaultOpenSpeed", &MapLocking::defaultOpenSpeed)
        .Field("initOpenSpeed", &MapLocking::initOpenSpeed)
        .Field("UnlockingOverride", &MapLocking::unlockingOverride)
        .Field("obstacleMask", &MapLocking::obstacleMask)
        .Field("objectFillThreshold", &MapLocking::objectFillThreshold)
        .Field("obstaclePenetrationSettings", &MapLocking::obstaclePenetrationSettings)
        .Property("IsRevealing", &MapLocking::IsRevealing);
}

void MapLocking::Mask::Describe(TypeBuilder<Mask>& type) { type.Name("Tolvar.SDK.World.Locking.MapLocking+Mask"); }

void MapLocking::UnlockingHandle::Describe(TypeBuilder<UnlockingHandle>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLocking+UnlockingHandle");
}

void MapLocking::ObjectHandle::Describe(TypeBuilder<ObjectHandle>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLocking+ObjectHandle");
}

std::span<const size_t> MapLocking::GetMaskIndexes(NodeFlags flags) {
    // The result is a window into this array: Visible alone gives {1}, Available alone {0}, both
    // {1, 0} and neither an empty span. The array is static because the span outlives the call.
    static constexpr size_t Layers[] = {1, 0};
    const size_t visible = HasAll(flags, NodeFlags::Visible), available = HasAll(flags, NodeFlags::Available);
    return {Layers + 1 - visible, visible + available};
}

// Life cycle ----------------------------------------------------------------------------------------------------------

void MapLocking::OnCreate() {
    // The player and the grid can become ready in either order. Each event leads to a check of the
    // other condition, and the direct call covers the case that both are ready already.
    Player::OnUnload.Add<&MapLocking::Deinit>(this);
    Player::OnLoadFinished.Add<&MapLocking::InitObjects>(this);
    Map::OnGridInitialized.Add<&MapLocking::InitIfLoaded>(this);
    InitIfLoaded();
}

void MapLocking::InitIfLoaded() {
    if (Player::Active() && Player::Active()->IsLoaded()) InitObjects(*Player::Active());
}

void MapLocking::InitGrid() {
    Map& map = *Map::Instance();
    width = map.Size().x;
    height = map.Size().y;
    // New cells start without flags or subscribers, so listeners have to subscribe again after
    // each `OnInitialized`. Pointers to the old cells are invalid from here on.
    nodes = std::vector<Node>(map.GetNodes().size());
    for (int index = 0; index < width * height; ++index) {
        Node& node = GetNode(index);
        const Vec3 center = map.Map2World(Index2Pos(index));
        node.Index = index;
        node.MapNode = map.At(index);
        // The rectangle starts half a cell before the centre: a centre at (3.5, 7.5) gives the
        // corner (3, 7) and the size 1 by 1.
        node.WorldBounds = {{center.x - 0.5f, center.z - 0.5f}, {1, 1}};
    }
    objectLinks.clear();
}

void MapLocking::InitObjects(Player& player) {
    if (!Map::IsInitialized()) return;
    // A second load without an unload in between would otherwise initialize the handles and masks
    // twice.
    Deinit();
    InitGrid();
    instance = this;
    if (obstacleMask) {
        // The owner has to be known before `Init`, because a composite mask passes it on to its
        // parts there.
        obstacleMask->Owner = this;
        obstacleMask->Init();
        // Each cell is asked only once. Later changes have to come from the mask itself, as
        // `MapWalkableMask` does.
        for (Node& node : nodes) node.ObstacleFlags = obstacleMask->GetObstacleMask(*node.MapNode);
    }
    for (const Shared<ObjectHandle>& handle : handles) {
        handle->owner = this;
        handle->Init(player);
    }
    if (unlockingOverride) unlockingOverride->Init();
    // A start point off the map has no cell, and then nothing is opened here.
    if (const Node* start = GetNode(Map::Instance()->World2Map(startPoint))) {
        CheckAvailable({&start->Index, 1}, initOpenSpeed);
    }
    // This comes before the event because its handlers call `OnFlagsSubscribe`, which refuses to
    // work until the locking is initialized.
    isInitialized = true;
    OnInitialized.Raise();
}

void MapLocking::Deinit() {
    if (!isInitialized) return;
    // Handlers run while the cells and the instance are still in place, since `OnFlagsUnsubscribe`
    // needs both.
    OnDeInitialized.Raise();
    isInitialized = false;
    // Closing the cells first keeps the objects that the handles remove from starting reveals.
    for (Node& node : nodes) node.IsUnlocked = NodeFlags::None;
    for (const Shared<ObjectHandle>& handle : handles) handle->DeInit();
    if (unlockingOverride) unlockingOverride->DeInit();
    if (obstacleMask) obstacleMask->DeInit();
    // Reveals that are still pending must not carry over to the next grid.
    checkAvailableRoutine.Stop();
    availableChecklist.Clear();
    // Another `MapLocking` may have taken over as the instance, and that one must stay.
    if (instance == this) instance = nullptr;
}

// Subscriptions to single cells ---------------------------------------------------------------------------------------

void MapLocking::OnFlagsSubscribe(Cell position, const OnLocalFlagsChangedDelegate& handler) {
    if (!IsInitialized()) return Log::Error("MapLocking is not initialized yet");
    // A cell off the map is ignored without a message.
    if (Node* node = instance->GetNode(position)) node->OnFlagsChanged.Add(handler);
}

void MapLocking::OnFlagsSubscribe(Vec3 worldPosition, const OnLocalFlagsChangedDelegate& handler) {
    // Before initialization the position isn't converted, as the map may not exist yet. The
    // default cell is never used: the other overload reports the error first.
    OnFlagsSubscribe(IsInitialized() ? Map::Instance()->World2Map(worldPosition) : Cell(), handler);
}

void MapLocking::OnFlagsUnsubscribe(Cell position, const OnLocalFlagsChangedDelegate& handler) {
    // Unlike subscribing, this is no error, because objects are often destroyed after the locking
    // has shut down.
    if (!IsInitialized()) return;
    if (Node* node = instance->GetNode(position)) node->OnFlagsChanged.Remove(handler);
}

void MapLocking::OnFlagsUnsubscribe(Vec3 worldPosition, const OnLocalFlagsChangedDelegate& handler) {
    if (IsInitialized() && Map::Instance()) OnFlagsUnsubscribe(Map::Instance()->World2Map(worldPosition), handler);
}

// Flags ---------------------------------------------------------------------------------------------------------------

MapLocking::INode* MapLocking::GetNodeInfo(Cell position) const {
    return IsInRange(position) ? &nodes[static_cast<size_t>(Pos2Index(position))] : nullptr;
}

// The cast is valid because this method isn't const and the cells themselves aren't either.
MapLocking::Node* MapLocking::GetNode(Cell position) { return const_cast<Node*>(GetNodeInfo(position)); }

bool MapLocking::CheckFlags(Cell position, NodeFlags flags) const {
    INode* const node = GetNodeInfo(position);
    // All the given flags must be set. A cell off the map has none, so the answer is false.
    return node != nullptr && HasAll(node->Flags, flags);
}

bool MapLocking::CheckFlags(Vec3 worldPosition, NodeFlags flags) const {
    return CheckFlags(Map::Instance()->World2Map(worldPosition), flags);
}

bool MapLocking::SetFlags(Node& node, NodeFlags flags, bool add) {
    // Only flags that are new to the cell count as changed. If it has Available and is given both
    // Available and Visible, `changed` is Visible and `current` holds both. A repeated call raises
    // no event.
    const NodeFlags changed = flags - node.Flags;
    if (!add || changed == NodeFlags::None) return false;
    // The flags are stored before the events, so a handler that calls `CheckFlags` sees the new
    // state.
    const NodeFlags current = node.Flags |= flags;
    node.OnFlagsChanged.Raise(current, changed);
    OnFlagsChanged.Raise({Index2Pos(node.Index), current, changed});
    return true;
}

bool MapLocking::SetFlags(Cell position, NodeFlags flags, bool add) {
    Node* const node = GetNode(position);
    return node != nullptr && SetFlags(*node, flags, add);
}

bool MapLocking::SetFlags(const CellRect& area, NodeFlags flags, bool add) {
    // The last cell is inclusive: x = 2 with a width of 3 ends at 4.
    const Cell first{area.x, area.y}, last{area.x + area.width - 1, area.y + area.height - 1};
    bool isChanged = false;
    for (const SDK::Node* node : Map::Instance()->GetNodesInArea(first, last)) {
        // `|=` calls `SetFlags` for each cell, whereas `||` would stop at the first change.
        isChanged |= SetFlags(node->Position, flags, add);
    }
    return isChanged;
}

bool MapLocking::SetFlags(const Bounds& area, NodeFlags flags, bool add) {
    const auto [first, last] = Map::GetBoundingBoxLocal(area);
    // Both corners belong to the area, hence the + 1: cells 2 to 4 have a width of 3.
    return SetFlags(CellRect{first.x, first.y, last.x - first.x + 1, last.y - first.y + 1}, flags, add);
}

bool MapLocking::SetFlags(const IMapObject& object, NodeFlags flags, bool add) {
    return SetFlags(Map::GetBoundingBox(object), flags, add);
}

}  // namespace Tolvar::SDK
