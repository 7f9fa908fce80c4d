/*
 * Decides which flags each cell of the locking grid is denied. A mask returns `NodeFlags::None`
 * for a cell that passes its test and its configured flags otherwise. `MapLocking` sets the owner,
 * calls `Init` and then asks about each cell once. Only the walkable mask keeps listening
 * afterwards, and sends later changes to the owner in batches.
 */
#include "land/locking/LockMasks.h"

#include "core/runtime/Delay.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void MapAreaMask::Describe(TypeBuilder<MapAreaMask>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapAreaMask")
        .Base<Mask>()
        .Field("SkipUnlocked", &MapAreaMask::skipUnlocked)
        .Field("obstacleMask", &MapAreaMask::obstacleMask);
}

bool MapAreaMask::IsAreaAvailable(const Ref<Area>& area) const {
    // A cell without an area yields a null reference here and is never available.
    return area && !(skipUnlocked && area->UnlockedByDefault);
}

NodeFlags MapAreaMask::GetObstacleMask(const Node& node) const {
    return IsAreaAvailable(AreaManager::GetArea(AreaManager::AreaGet(&node))) ? NodeFlags::None : obstacleMask;
}

void MapCompositeMask::Describe(TypeBuilder<MapCompositeMask>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapCompositeMask").Base<Mask>().Field("masks", &MapCompositeMask::masks);
}

void MapCompositeMask::Init() {
    // The parts get the same owner and the same order of calls as a mask that `MapLocking` holds
    // directly.
    for (const Shared<Mask>& part : masks) {
        part->Owner = Owner;
        part->Init();
    }
}

void MapCompositeMask::DeInit() {
    for (const Shared<Mask>& part : masks) part->DeInit();
}

NodeFlags MapCompositeMask::GetObstacleMask(const Node& node) const {
    // Blocked flags add up, so a cell passes only if each part returns `None`. Without parts
    // nothing is blocked.
    NodeFlags blocked = NodeFlags::None;
    for (const Shared<Mask>& part : masks) blocked |= part->GetObstacleMask(node);
    return blocked;
}

void MapNavigationMask::Describe(TypeBuilder<MapNavigationMask>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapNavigationMask")
        .Base<Mask>()
        .Field("maxDistance", &MapNavigationMask::maxDistance)
        .Field("mask", &MapNavigationMask::mask)
        .Field("obstacleMask", &MapNavigationMask::obstacleMask);
}

NodeFlags MapNavigationMask::GetObstacleMask(const Node& node) const {
    return Navigation::Nearest(node.WorldPosition(), maxDistance, mask) ? NodeFlags::None : obstacleMask;
}

void MapWalkableMask::Describe(TypeBuilder<MapWalkableMask>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapWalkableMask")
        .Base<Mask>()
        .Field("obstacleMask", &MapWalkableMask::obstacleMask);
}

void MapWalkableMask::Init() { Node::OnTagChanged.Add<&MapWalkableMask::OnTagChanged>(this); }

void MapWalkableMask::DeInit() {
    Node::OnTagChanged.Remove<&MapWalkableMask::OnTagChanged>(this);
    // A delayed call may still be pending. It finds the list empty and returns.
    delayedNodes.clear();
}

NodeFlags MapWalkableMask::GetObstacleMask(const Node& node) const {
    return node.Walkable() ? NodeFlags::None : obstacleMask;
}

void MapWalkableMask::OnTagChanged(const Node& node) {
    // Only the first change after a flush schedules a call; the ones that follow join its batch.
    if (delayedNodes.empty()) Delay::Call(Action<>(Bind<&MapWalkableMask::OnDelayCall>(this)));
    delayedNodes.push_back(node.Position);
}

void MapWalkableMask::OnDelayCall() {
    if (delayedNodes.empty()) return;
    std::vector<Cell> walkable, blocked;
    // Taking the list out first lets a change that arrives during the update start a new batch.
    // The ground is read now rather than when it changed, so a cell that changed twice lands in
    // one list, according to its final state.
    for (const Cell position : std::exchange(delayedNodes, {})) {
        (Map::Instance()->At(position)->Walkable() ? walkable : blocked).push_back(position);
    }
    Owner->ObstacleRemove(walkable, obstacleMask);
    Owner->ObstacleAdd(blocked, obstacleMask);
}

}  // namespace Tolvar::SDK
