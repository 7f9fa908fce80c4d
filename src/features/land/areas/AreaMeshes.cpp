/*
 * Draws tiled meshes over the map's areas: an overlay of the open or the closed ones, and a
 * highlight for one area or a loose set of cells. Both classes take their grid from the map once
 * it is initialised and hand cells to `TiledAreaBase`. The highlight files a finished mesh under
 * the area in `currentlyApplied`, so that field has to match the build in progress. Cached meshes
 * belong to the cache, others go once they have faded out.
 */
#include "land/areas/AreaMeshes.h"

#include <algorithm>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/MeshView.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "presentation/behaviours/MonoBase.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

/// Gives `view` the grid of the map. In a scene without areas it gets none, and so draws nothing.
void FitToAreaMap(TiledAreaBase& view) {
    const Map& map = *Map::Instance();
    if (AreaManager::Instance()) {
        view.UpdateGrid(map.Center(), map.Size().x, map.Size().y);
    } else {
        view.FreeGrid();
    }
}

}  // namespace

// AreaOverlay ---------------------------------------------------------------------------------------------------------

void AreaOverlay::Describe(TypeBuilder<AreaOverlay>& type) {
    type.Name("AreaOverlay")
        .Base<TiledAreaBase>()
        .Field("InvertSelection", &AreaOverlay::invertSelection)
        .Field("ExpandSelection", &AreaOverlay::expandSelection);
}

void AreaOverlay::OnCreate() {
    TiledAreaBase::OnCreate();
    Map::OnGridInitialized.Add<&AreaOverlay::Init>(this);
    Area::OnGlobalUnlocked.Add<&AreaOverlay::RecalculateSoon>(this);
    // The grid may be ready before this component exists, and then the event would come too late
    // for it.
    if (Map::IsInitialized()) Init();
}

void AreaOverlay::Init() {
    // After a change of grid the next drawing goes through `Apply` again instead of `ApplySoft`.
    isCalculated = false;
    FitToAreaMap(*this);
}

void AreaOverlay::RecalculateSoon() {
    // Each unlock restarts the wait of two frames, so three areas that open in one frame cause a
    // single redraw.
    StopAll();
    Start(RecalculateRoutine());
}

Routine<> AreaOverlay::RecalculateRoutine() {
    co_await Frame();
    co_await Frame();
    Recalculate();
}

void AreaOverlay::Recalculate() {
    if (!IsInitialized() || !AreaManager::Instance()) return;
    // The margin is added to the full size, so it counts both sides: with `expandSelection` 1, a 4
    // by 4 area becomes 6 by 6.
    const auto margin = static_cast<float>(2 * expandSelection);
    std::vector<int> cells;
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        const bool isOpen = area->UnlockedByDefault || area->Unlocked();
        // Equal values mean the wrong kind: without `invertSelection` closed areas are skipped,
        // with it open ones.
        if (area->Mode != Area::AreaMode::Normal || isOpen == invertSelection) continue;
        const Bounds widened{area->Center(), area->Size() + Vec3{margin, 0, margin}};
        for (const Node* node : expandSelection > 0 ? Map::Instance()->GetNodesInArea(widened) : area->Nodes()) {
            cells.push_back(node->NodeInGridIndex());
        }
    }
    std::ranges::sort(cells);
    if (std::exchange(isCalculated, true)) {
        ApplySoft(std::as_const(cells));
    } else {
        Apply(std::as_const(cells));
    }
}

// AreaSelection -------------------------------------------------------------------------------------------------------

constinit Ref<AreaSelection> AreaSelection::instance;

void AreaSelection::Describe(TypeBuilder<AreaSelection>& type) { type.Name("AreaSelection").Base<TiledAreaBase>(); }

void AreaSelection::OnCreate() {
    TiledAreaBase::OnCreate();
    instance = this;
    Map::OnGridInitialized.Add<&AreaSelection::Init>(this);
    Area::OnGlobalUnlocked.Add<&AreaSelection::ClearCache>(this);
    if (Map::IsInitialized()) Init();
}

void AreaSelection::Init() {
    // These meshes were built for the previous grid.
    for (const CachedMesh& cached : std::exchange(areaMeshes, {})) Discard(cached.mesh);
    FitToAreaMap(*this);
}

void AreaSelection::ShowHighlight(const Ref<Area>& area) {
    if (!area) return HideHighlight();
    if (!IsInitialized()) return;
    const auto cached = std::ranges::find(areaMeshes, area, &CachedMesh::area);
    if (cached == areaMeshes.end()) {
        ShowHighlight(area->Nodes());
        // Set after the call, because the overload for cells clears it. `MeshCalculated` needs it
        // to file the mesh.
        currentlyApplied = area;
        return;
    }
    HideOnScroll();
    currentlyApplied = nullptr;
    // Must come before `SwitchMeshes`, or it would also stop the fade-in that is started there.
    StopAll();
    SwitchMeshes(cached->mesh, Filter().GetMesh());
}

void AreaSelection::ShowHighlight(const std::vector<Node*>& cells) {
    if (!IsInitialized()) return;
    HideOnScroll();
    // Without an area, `MeshCalculated` leaves the mesh out of the cache.
    currentlyApplied = nullptr;
    ApplySoft(cells);
}

void AreaSelection::HideOnScroll() {
    // Removing first keeps a single subscription when one highlight follows another without being
    // hidden.
    GameCamera::OnScrollBegin.Remove<&AreaSelection::HideHighlight>(this);
    GameCamera::OnScrollBegin.Add<&AreaSelection::HideHighlight>(this);
}

void AreaSelection::HideHighlight() {
    if (!IsInitialized()) return;
    GameCamera::OnScrollBegin.Remove<&AreaSelection::HideHighlight>(this);
    StopAll();  // A mesh that is still being built must not appear afterwards.
    SwitchMeshes(nullptr, Filter().GetMesh());
}

void AreaSelection::MeshCalculated(Mesh& mesh) {
    if (!currentlyApplied) return;
    mesh.SetName(currentlyApplied->Name() + "_mesh");
    areaMeshes.push_back({std::exchange(currentlyApplied, nullptr), &mesh});
    // The sixth mesh pushes out the one built first. Showing an area from the cache doesn't renew
    // its place.
    if (areaMeshes.size() <= cacheSize) return;
    Discard(areaMeshes.front().mesh);
    areaMeshes.erase(areaMeshes.begin());
}

void AreaSelection::ClearCache(Area& area, bool isUnlocked) {
    const auto cached = std::ranges::find(areaMeshes, Ref(&area), &CachedMesh::area);
    if (!isUnlocked || cached == areaMeshes.end()) return;
    Discard(cached->mesh);
    areaMeshes.erase(cached);
}

void AreaSelection::DiscardUnlessCached(const Ref<Mesh>& mesh) {
    if (std::ranges::count(areaMeshes, mesh, &CachedMesh::mesh) == 0) Discard(mesh);
}

// Cross-fades: the new mesh fades in on this object while a copy of the prefab takes over the old
// one and fades it out. Without animation the old mesh is dropped at once.
void AreaSelection::SwitchMeshes(Ref<Mesh> newMesh, Ref<Mesh> previous) {
    Filter().SetMesh(newMesh);
    if (!DoAnimate() || !IsActiveAndEnabled()) return DiscardUnlessCached(previous);
    if (newMesh) Start(ShowMeshRoutine());
    if (!previous) return;
    SceneObject& copy = HighlightPrefab()->Copy(&GetObject());
    copy.SetPosition(GetObject().Position());
    copy.Find<MeshView>()->SetMesh(previous);
    copy.SetActive(true);
    // The routine runs on the copy, so `StopAll` here can't cut it short and leave the copy
    // behind.
    copy.FindOrAdd<MonoBase>().Start(HideMeshRoutine(copy.Find<MeshView>()));
}

Routine<> AreaSelection::ShowMeshRoutine() {
    for (float t = 0; t < 1; t += 8 * static_cast<float>(Time::Delta())) {
        Filter().SetColor(White.WithAlpha(t));
        co_await Frame();
    }
    // The loop ends before it sets full opacity: with a delta of 0.05, alpha runs 0, 0.4, 0.8.
    Filter().SetColor(White);
}

Routine<> AreaSelection::HideMeshRoutine(Ref<MeshView> copy) {
    for (float t = 0; t < 1; t += 3 * static_cast<float>(Time::Delta())) {
        copy->SetColor(White.WithAlpha(1 - t));
        co_await Frame();
    }
    // A cached mesh stays for the next time its area is shown.
    DiscardUnlessCached(copy->GetMesh());
    copy->GetObject().Destroy();
}

}  // namespace Tolvar::SDK
