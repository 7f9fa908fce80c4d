#pragma once

#include <array>
#include <map>
#include <vector>

#include "core/Core.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

/// Draws a set of grid cells as one flat mesh. Each cell's pattern is chosen by its neighbours, and runs of equal cells
/// are merged into one quad. The grid lies on the ground; its y is the world's z.
class TiledAreaBase : public Component {
public:
    /// A cell's neighbourhood. Values up to 15 are bit masks of the sides without a neighbour (right 1, down 2, left 4,
    /// up 8); unnamed combinations are valid too. Higher values have all four neighbours but lack one diagonal
    /// neighbour, clockwise from the upper left.
    enum class PatternType : int {
        Center = 0,
        Border0 = 1,
        Border90 = 2,
        Corner0 = 3,
        Border180 = 4,
        Corner90 = 6,
        Border270 = 8,
        Corner270 = 9,
        Corner180 = 12,
        Empty = 15,
        InvCorner0 = 16,
        InvCorner90 = 17,
        InvCorner180 = 18,
        InvCorner270 = 19,
        Background = 20,
    };

    /// How a run of equal cells is drawn: cell by cell, as one stretched pattern, as one quad on which the texture
    /// repeats, or as several whole patterns.
    enum class OptimizationType : int { Tiled, OptimizedSimple, OptimizedRepeat, OptimizedTiled };

    /// How the cells of one type look.
    struct Pattern {
        static void Describe(TypeBuilder<Pattern>& type);

        Ref<Sprite> sprite;  // none: the whole texture of the material
        float turn = 0;      // 90, 180 or 270 degrees clockwise; a side is drawn with its border below
        float tiling = 1;    // for OptimizedTiled: repetitions per cell
    };

    /// Something that stands for a cell.
    class ITile {
    public:
        virtual ~ITile() = default;
        /// Returns the cell's index, x + y * width.
        virtual int NodeInGridIndex() const = 0;
    };

    static void Describe(TypeBuilder<TiledAreaBase>& type);

    /// Creates an empty grid centred on `newCentre`. The current mesh stays visible.
    void UpdateGrid(Vec3 newCentre, int newWidth, int newDepth);
    void FreeGrid() { UpdateGrid({}, 0, 0); }
    bool IsInitialized() const { return !grid.empty(); }

    /// Shows exactly these cells: Apply at once, ApplySoft over the next frames. Takes pointers or references to ITile
    /// and skips null ones. Runs merge best when the cells are ordered row by row from the lower left.
    template<class Tiles>
    void Apply(const Tiles& tiles) {
        Apply(IndicesOf(tiles));
    }
    template<class Tiles>
    void ApplySoft(const Tiles& tiles) {
        ApplySoft(IndicesOf(tiles));
    }
    /// These overloads take grid indices.
    void Apply(const std::vector<int>& indices);
    void ApplySoft(const std::vector<int>& indices);

    /// Returns a cell's pattern. A cell that was merged into a neighbour's run is empty.
    PatternType Get(int x, int y) const { return grid[static_cast<size_t>(x + y * width)][0].pattern; }
    /// Returns the view that shows the mesh.
    MeshView& Filter() const { return *Find<MeshView>(); }
    /// Replaces the displayed mesh with `newMesh`, which may be none.
    void SwitchMeshes(Ref<Mesh> newMesh) { SwitchMeshes(newMesh, Filter().GetMesh()); }

    void OnCreate() override;
    void OnDisable() override { EndFade(); }

protected:
    /// Called when a mesh is complete, before it is shown.
    virtual void MeshCalculated(Mesh&) {}
    /// Shows the new one and discards the previous one, either of which may be none.
    virtual void SwitchMeshes(Ref<Mesh> newMesh, Ref<Mesh> previous);
    /// Destroys a mesh of this area. Meshes that aren't discarded are destroyed with the area.
    void Discard(Ref<Mesh> mesh);

    bool DoAnimate() const { return doAnimate; }
    /// Returns the object that is copied to show the previous mesh while it fades out.
    Ref<SceneObject> HighlightPrefab() const { return highlightPrefab; }

private:
    /// One layer of a cell, with the number of cells that its merged run covers to the left and downwards.
    struct GridElement {
        PatternType pattern = PatternType::Empty;
        int xScale = 0, yScale = 0;
    };
    enum Layer : size_t { Front, Back };
    using Cell = std::array<GridElement, 2>;

    template<class Tiles>
    static std::vector<int> IndicesOf(const Tiles& tiles) {
        std::vector<int> indices;
        for (const auto& tile : tiles) {
            if (tile) indices.push_back(tile->NodeInGridIndex());
        }
        return indices;
    }

    void SetCells(const std::vector<int>& indices);
    // The steps that build the mesh from the set of cells.
    void CalculateTypes();
    void JoinRows() { JoinRuns(true); }
    void JoinColumns() { JoinRuns(false); }
    void CreateQuads();
    void CreateMesh();
    static constexpr void (TiledAreaBase::* Steps[])() = {&TiledAreaBase::CalculateTypes, &TiledAreaBase::JoinRows,
                                                          &TiledAreaBase::JoinColumns, &TiledAreaBase::CreateQuads,
                                                          &TiledAreaBase::CreateMesh};
    Routine<> RunSteps();

    PatternType TypeOf(int x, int y) const;
    void JoinRuns(bool inRow);
    bool Joins(PatternType pattern, bool inRow) const;
    void AddQuads(int index, Layer layer);

    Routine<> Fade();
    void EndFade();

    std::map<PatternType, Pattern> patterns;  // a type without one shows nothing
    OptimizationType optimizeCenter = OptimizationType::OptimizedSimple;
    OptimizationType optimizeSides = OptimizationType::OptimizedSimple;
    /// Draws the Background pattern under every cell. It is painted with the view's material then, and the others with
    /// the first of its other materials.
    bool backgroundAsSubmesh = false;
    bool doAnimate = false;
    Ref<SceneObject> highlightPrefab;

    Vec3 centre;
    int width = 0, depth = 0;
    std::vector<Cell> grid;
    std::vector<int> currentList;
    RoutineRef<> build, fade;
    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> triangles[2];

    std::vector<Owned<Mesh>> meshes;
    Ref<Mesh> prevMesh;  // while it fades
    Ref<SceneObject> tempObj;
    Color color;  // of the view, before the fade
};

}  // namespace Tolvar::SDK
