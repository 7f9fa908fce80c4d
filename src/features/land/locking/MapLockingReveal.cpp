/// The part of MapLocking that floods the grid.

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "core/runtime/Restored.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"
#include "land/locking/MapLocking.h"

namespace Tolvar::SDK {

// Settings ------------------------------------------------------------------------------------------------------------

void MapLocking::ObstaclePenetrationSettings::PenetrationOverride::Describe(TypeBuilder<PenetrationOverride>& type) {
    type.Field("Tag", &PenetrationOverride::Tag).Field("Penetration", &PenetrationOverride::Penetration);
}

void MapLocking::ObstaclePenetrationSettings::Describe(TypeBuilder<ObstaclePenetrationSettings>& type) {
    type.Field("maxObstaclePenetration", &ObstaclePenetrationSettings::maxObstaclePenetration)
        .Field("overrides", &ObstaclePenetrationSettings::overrides);
}

// `ShowObstacles` uses this as its number of passes, so it has to cover the deepest override.
int MapLocking::ObstaclePenetrationSettings::GetMaxPenetration() const {
    int most = maxObstaclePenetration;
    for (const PenetrationOverride& entry : overrides) most = std::max(most, entry.Penetration);
    return most;
}

int MapLocking::ObstaclePenetrationSettings::GetMaxPenetration(SDK::Node::Tag tag) const {
    // An override applies only if its tag equals the whole value passed in. The first match wins,
    // even if its depth is below the default.
    const auto found = std::ranges::find(overrides, tag, &PenetrationOverride::Tag);
    return found != overrides.end() ? found->Penetration : maxObstaclePenetration;
}

// The checklist -------------------------------------------------------------------------------------------------------

void MapLocking::Checklist::Add(size_t step, Entry entry) {
    if (step >= steps.size()) steps.resize(step + 1);
    steps[step].push_back(entry);
    // `front` can move back: starts that join a running reveal are added at step 0.
    front = std::min(front, step);
    ++count;
}

size_t MapLocking::Checklist::FrontStep() {
    while (steps[front].empty()) ++front;
    // Until this search, `front` is only a lower bound, because `Take` may have emptied its step.
    return front;
}

MapLocking::Checklist::Entry MapLocking::Checklist::Take() {
    std::vector<Entry>& entries = steps[FrontStep()];
    const Entry newest = entries.back();
    entries.pop_back();
    --count;
    return newest;
}

void MapLocking::Checklist::Clear() {
    // The inner lists are emptied rather than dropped, so the next run can reuse their memory.
    for (std::vector<Entry>& entries : steps) entries.clear();
    front = count = 0;
}

// The reveal ----------------------------------------------------------------------------------------------------------

void MapLocking::CheckAvailable(std::span<const int> indices, float speed) {
    if (indices.empty()) return;
    if (!isRevealing) {
        availableChecklist.Clear();
        objectsToUnlock.Clear();
        obstaclesToClear.Clear();
        knownNodes.assign(nodes.size(), {});
        // Starts count as fully known, so `Spread` returns at once when a neighbour looks back at
        // them.
        for (const int index : indices) knownNodes[static_cast<size_t>(index)] = {NodeFlags::All, true};
    }
    std::unordered_set<int> queued;
    for (const int index : indices) {
        // Step 0 puts starts that join a running reveal ahead of everything that waits.
        if (queued.insert(index).second) availableChecklist.Add(0, {index, true});
    }
    // A call that joins keeps the speed of the running reveal.
    if (!isRevealing) checkAvailableRoutine = Start(Reveal(speed));
}

Routine<> MapLocking::Reveal(float speed) {
    // The flag is reset however the routine ends, including the early return below.
    const Restored revealing(isRevealing, true);
    // A cell can be queued again when it gains a layer, so the limit allows 32 visits per cell on
    // average: 3200 for 100 cells.
    const size_t maxIterations = nodes.size() * 32;
    size_t iteration = 0;
    float pauseOn = speed;  // the first step that has to wait for a later frame
    for (;;) {
        while (availableChecklist.Count() > 0) {
            // At speed 0.5 and 60 frames per second, `pauseOn` starts at 0.5, so step 0 runs and
            // step 1 waits. It grows by 0.5 a frame, to 1 and then 1.5, at which step 1 runs: one
            // ring every two frames. Starts that join later have steps below `pauseOn` and catch
            // up without waiting.
            if (pauseOn <= static_cast<float>(availableChecklist.FrontStep())) {
                pauseOn += speed * static_cast<float>(Time::Delta()) * 60;
                break;
            }
            if (iteration++ > maxIterations) {
                Log::Error("Infinite(?) cycle detected at  {}. {} nodes are still pending.", iteration,
                           availableChecklist.Count());
                co_return;
            }
            TakeNextNode();
        }
        // Both calls run in each pass, so obstacles and objects open along with the ring that
        // reaches them.
        ShowObstacles();
        UnlockObjects();
        // The count is checked last, because the handles called above may remove obstacles and so
        // queue new starts.
        if (availableChecklist.Count() == 0) co_return;
        co_await Frame();
    }
}

void MapLocking::TakeNextNode() {
    // The step must be read before `Take`, which may empty it; afterwards `FrontStep` could return
    // a later one.
    const size_t step = availableChecklist.FrontStep();
    const auto [index, isStart] = availableChecklist.Take();
    KnownNode& known = knownNodes[static_cast<size_t>(index)];
    known.isPassed = true;
    const NodeFlags flags = isStart ? NodeFlags::All : known.flags;

    Node& node = GetNode(index);
    SetFlags(node, flags, true);
    // A layer that objects fill gets its flag but isn't opened, so `RevealFromOpen` won't start
    // from this cell on account of that layer.
    node.IsUnlocked |= flags - FilledLayers(node);
    if (isStart) UnlockObjectsOn(node, flags);  // No neighbour looks back at a start cell.
    // The newest cell of a step is taken first, so adding in reverse makes the neighbours come out
    // in the order of `DirOffsets`.
    for (const Cell offset : DirOffsets | std::views::reverse) {
        if (Node* next = GetNode(Index2Pos(index) + offset)) Spread(*next, flags, step + 1);
    }
}

void MapLocking::Spread(Node& next, NodeFlags flags, size_t nextStep) {
    KnownNode& known = knownNodes[static_cast<size_t>(next.Index)];
    if (known.flags == NodeFlags::All) return;

    // If `flags` is `All` and the ground blocks `Available`, `pass` is `Visible` and `reach` stays
    // `All`. The flood carries on with `Visible`, while the cell is noted as an obstacle to show
    // with `Available`.
    NodeFlags pass = flags - next.ObstacleFlags - FilledLayers(next);
    if (unlockingOverride) pass = unlockingOverride->GetNodeFlags(Index2Pos(next.Index), pass);
    const NodeFlags reach = flags | pass;
    // Objects get what arrives at the cell, not what passes, so a blocking object is unlocked
    // although the flood stops at it.
    UnlockObjectsOn(next, reach);
    // The override may have added layers. Those that the ground blocks are taken out again, but it
    // can open layers that objects fill.
    pass = pass - next.ObstacleFlags;
    obstaclesToClear.AddFlags(next.Index, reach & next.ObstacleFlags);

    // An empty `pass` ends here too, as does land that is already open, so a later reveal doesn't
    // flood the whole map again.
    if (HasAll(next.IsUnlocked, pass)) {
        // The cell gains nothing. It isn't queued, so it doesn't count as waiting if a later neighbour brings more.
        if (!known.isMet) known = {pass, true, true};
        return;
    }
    // A cell that has been passed is queued again only if it gains something; otherwise neighbours that objects fill
    // would queue each other for ever.
    const bool isWaiting = known.isMet && !known.isPassed, gains = !HasAll(known.flags, pass);
    known.flags |= pass;
    // A waiting cell needs no second entry: it will pass on the merged flags when it is taken.
    if (isWaiting || (known.isMet && !gains)) return;
    availableChecklist.Add(nextStep, {next.Index, false});
    known.isMet = true;
    known.isPassed = false;
}

void MapLocking::UnlockObjectsOn(const Node& node, NodeFlags flags) {
    for (const Node::ObjectData& entry : node.objects) {
        // Flags are only collected here and applied in `UnlockObjects`, so no handle can change
        // `objects` during this loop.
        if (entry.IsObjectContainer) objectsToUnlock.AddFlags(entry.Object, flags);
    }
}

void MapLocking::ShowObstacles() {
    const int deepest = obstaclePenetrationSettings.GetMaxPenetration();
    for (int depth = 1; depth <= deepest; ++depth) {
        obstaclesToClearSwap.Clear();
        // Each pass goes one cell deeper. With a depth of 2, the first pass shows the obstacles
        // that the flood touched and queues their neighbours, and the second shows those and
        // queues nothing.
        for (const auto& [index, flags] : obstaclesToClear) {
            Node& node = GetNode(index);
            SetFlags(node, flags, true);
            if (depth >= obstaclePenetrationSettings.GetMaxPenetration(node.MapNode->Tags())) continue;
            for (const Cell offset : DirOffsets | std::views::reverse) {
                const Node* const next = GetNode(Index2Pos(index) + offset);
                if (next == nullptr || !HasAll(next->ObstacleFlags, flags)) continue;
                // Flags that the neighbour already has are left out, and an empty rest isn't
                // queued, so the passes don't turn back.
                obstaclesToClearSwap.AddFlags(next->Index, flags - next->Flags);
            }
        }
        std::swap(obstaclesToClear, obstaclesToClearSwap);
    }
    // This matters when the largest depth is below 1: no pass runs then, and the noted obstacles
    // are dropped without being shown.
    obstaclesToClear.Clear();
}

void MapLocking::UnlockObjects() {
    for (const auto& [reached, flags] : objectsToUnlock) {
        for (const Shared<ObjectHandle>& handle : handles) {
            // The reference is tested before each handle and again below, since the object may be
            // gone by then.
            if (!reached || handle->SetObjectFlags(*reached, flags, true)) break;
        }
        if (!reached) continue;
        for (const int index : GetObjectNodes(*reached)) {
            // Only layers that objects fill are granted here, and `IsUnlocked` stays as it is. The
            // cells under a reached building get its flags, but they remain closed to the flood.
            SetFlags(GetNode(index), flags & FilledLayers(GetNode(index)), true);
        }
    }
    objectsToUnlock.Clear();
}

NodeFlags MapLocking::FilledLayers(const Node& node) const {
    NodeFlags filled = NodeFlags::None;
    for (size_t layer = 0; layer < MaskByLayer.size(); ++layer) {
        // Reaching the threshold is enough, and objects add up: two that cover 0.25 each block a
        // cell at 0.5.
        if (node.fill[layer] >= objectFillThreshold) filled |= MaskByLayer[layer];
    }
    return filled;
}

}  // namespace Tolvar::SDK
