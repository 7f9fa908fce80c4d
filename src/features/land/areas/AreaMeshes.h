#pragma once

#include "land/areas/Area.h"
#include "presentation/areas/TiledAreaBase.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

/// Draws one mesh over all open areas, or over all closed ones, and redraws it when areas open.
class AreaOverlay final : public TiledAreaBase {
public:
    static void Describe(TypeBuilder<AreaOverlay>& type);

    /// Redraws now.
    void Recalculate();

    void OnCreate() override;

private:
    void Init();
    void RecalculateSoon();
    Routine<> RecalculateRoutine();

    bool invertSelection = false;  // If set, the closed areas are drawn.
    int expandSelection = 0;       // Widens each area by this many cells on every side.

    bool isCalculated = false;
};

/// Highlights the selected area until the map is scrolled. It keeps the meshes of the last few areas.
class AreaSelection final : public TiledAreaBase {
public:
    static void Describe(TypeBuilder<AreaSelection>& type);

    static const Ref<AreaSelection>& Instance() { return instance; }

    /// Null hides the highlight.
    void ShowHighlight(const Ref<Area>& area);
    void ShowHighlight(const std::vector<Node*>& cells);
    void HideHighlight();

    void OnCreate() override;

private:
    static constexpr size_t cacheSize = 5;

    struct CachedMesh {
        Ref<Area> area;
        Ref<Mesh> mesh;
    };

    void Init();
    void HideOnScroll();
    void ClearCache(Area& area, bool isUnlocked);
    void DiscardUnlessCached(const Ref<Mesh>& mesh);
    void MeshCalculated(Mesh& mesh) override;
    void SwitchMeshes(Ref<Mesh> newMesh, Ref<Mesh> previous) override;
    Routine<> ShowMeshRoutine();
    Routine<> HideMeshRoutine(Ref<MeshView> copy);

    static constinit Ref<AreaSelection> instance;

    std::vector<CachedMesh> areaMeshes;  // oldest first
    Ref<Area> currentlyApplied;          // the area whose mesh is being built
};

}  // namespace Tolvar::SDK
