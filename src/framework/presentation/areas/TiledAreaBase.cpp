/*
 * Turns a list of cell indices into a flat mesh and puts it into the object's view, with a
 * cross-fade if doAnimate is set. UpdateGrid must size the grid first, as Apply and ApplySoft
 * build nothing on an empty one. SetCells marks the cells, then the entries of Steps run in order
 * on the shared grid: neighbours decide the types, equal types join into runs, runs become quads
 * and quads a mesh. SwitchMeshes shows that mesh and discards or fades out the one before.
 */
#include "presentation/areas/TiledAreaBase.h"

#include <algorithm>
#include <utility>

#include "core/extensions/ExSprites.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"
#include "engine/types/Copier.h"
#include "presentation/behaviours/MonoBase.h"

namespace Tolvar::SDK {

void TiledAreaBase::Pattern::Describe(TypeBuilder<Pattern>& type) {
    type.Field("sprite", &Pattern::sprite).Field("turn", &Pattern::turn).Field("tiling", &Pattern::tiling);
}

void TiledAreaBase::Describe(TypeBuilder<TiledAreaBase>& type) {
    type.Name("TiledAreaBase")
        .Base<Component>()
        .Companion<MeshView>()
        .Field("patterns", &TiledAreaBase::patterns)
        .Field("optimizeCenter", &TiledAreaBase::optimizeCenter)
        .Field("optimizeSides", &TiledAreaBase::optimizeSides)
        .Field("backgroundAsSubmesh", &TiledAreaBase::backgroundAsSubmesh)
        .Field("doAnimate", &TiledAreaBase::doAnimate)
        .Field("highlightPrefab", &TiledAreaBase::highlightPrefab);
}

void TiledAreaBase::OnCreate() {
    // Without a prefab, an inactive child with the same view settings but no mesh serves as the
    // template for the fading copy.
    if (highlightPrefab) return;
    SceneObject& copy = SceneObject::Create("Copy", &GetObject());
    copy.SetActive(false);
    copy.SetLayer(GetObject().Layer());
    copy.Add<MonoBase>();
    auto& view = copy.Add<MeshView>();
    Copier().CopyFields(Filter(), view);
    view.SetMesh(nullptr);
    highlightPrefab = &copy;
}

// The set and its mesh ------------------------------------------------------------------------------------------------

void TiledAreaBase::UpdateGrid(Vec3 newCentre, int newWidth, int newDepth) {
    // A soft build still under way holds results for the old size, so it is stopped before the
    // grid changes.
    build.Stop();
    centre = newCentre;
    width = newWidth;
    depth = newDepth;
    currentList.clear();
    grid.assign(static_cast<size_t>(width * depth), {});
}

void TiledAreaBase::Apply(const std::vector<int>& indices) {
    if (!IsInitialized()) return;
    build.Stop();
    SetCells(indices);
    for (const auto step : Steps) (this->*step)();
}

void TiledAreaBase::ApplySoft(const std::vector<int>& indices) {
    StopAll();
    // Stopping the routines can leave a fade halfway, so the view's colour is restored and the old
    // mesh discarded here.
    EndFade();
    if (!IsInitialized()) return;
    SetCells(indices);
    build = Start(RunSteps());
}

Routine<> TiledAreaBase::RunSteps() {
    for (const auto step : Steps) {
        // One step per frame spreads the work. The cells are already marked by then, so Get
        // reports Center for them until the types are calculated.
        co_await Frame();
        (this->*step)();
    }
}

void TiledAreaBase::SetCells(const std::vector<int>& indices) {
    // Only cells of the previous set are reset, so the cost depends on the set and not on the
    // grid's size.
    for (const int index : currentList) grid[static_cast<size_t>(index)] = {};
    currentList.clear();
    for (const int index : indices) {
        if (index < 0 || index >= width * depth) continue;
        Cell& cell = grid[static_cast<size_t>(index)];
        if (cell[Front].pattern != PatternType::Empty) continue;  // named twice
        // Center is provisional and only marks the cell as taken; CalculateTypes replaces it.
        cell[Front] = {PatternType::Center, 1, 1};
        if (backgroundAsSubmesh) cell[Back] = {PatternType::Background, 1, 1};
        currentList.push_back(index);
    }
}

TiledAreaBase::PatternType TiledAreaBase::TypeOf(int x, int y) const {
    const auto isEmpty = [&](int otherX, int otherY) {
        return otherX < 0 || otherY < 0 || otherX >= width || otherY >= depth ||
               Get(otherX, otherY) == PatternType::Empty;
    };
    // Cells beyond the grid's edge count as empty. A cell without right and lower neighbours gives
    // 1 | 2 = 3, Corner0.
    const int sides = isEmpty(x + 1, y) | isEmpty(x, y - 1) << 1 | isEmpty(x - 1, y) << 2 | isEmpty(x, y + 1) << 3;
    if (sides != 0) return static_cast<PatternType>(sides);
    // Diagonals matter only when all four sides are filled. If several are missing, the first
    // match decides.
    if (isEmpty(x - 1, y - 1)) return PatternType::InvCorner270;
    if (isEmpty(x + 1, y - 1)) return PatternType::InvCorner180;
    if (isEmpty(x + 1, y + 1)) return PatternType::InvCorner90;
    if (isEmpty(x - 1, y + 1)) return PatternType::InvCorner0;
    return PatternType::Center;
}

void TiledAreaBase::CalculateTypes() {
    // Types can be written in place: a cell becomes Empty (15) only if it has no side neighbours,
    // and TypeOf looks at a diagonal only when two cells beside it are filled.
    for (const int index : currentList) {
        grid[static_cast<size_t>(index)][Front].pattern = TypeOf(index % width, index / width);
    }
}

// A lower or upper border can only grow along its row, a left or right one along its column.
// Corners are never joined.
bool TiledAreaBase::Joins(PatternType pattern, bool inRow) const {
    switch (pattern) {
        case PatternType::Center:
            return optimizeCenter != OptimizationType::Tiled;
        case PatternType::Border90:
        case PatternType::Border270:
            return inRow && optimizeSides != OptimizationType::Tiled;
        case PatternType::Border0:
        case PatternType::Border180:
            return !inRow && optimizeSides != OptimizationType::Tiled;
        default:
            return pattern == PatternType::Background;
    }
}

// Each cell absorbs the run that ends just before it, so the last cell holds the total. For Center
// cells 4, 5 and 6 in a row, 5 grows to 2 and 6 to 3, while 4 and 5 are emptied. In the order 6,
// 5, 4 the result is two quads, of 2 and 1.
void TiledAreaBase::JoinRuns(bool inRow) {
    int GridElement::* const length = inRow ? &GridElement::xScale : &GridElement::yScale;
    for (const int index : currentList) {
        // In the first column, index - 1 would be the end of the row below; in the first row,
        // index - width would be negative.
        if (inRow ? index % width == 0 : index < width) continue;
        for (const Layer layer : {Front, Back}) {
            GridElement& element = grid[static_cast<size_t>(index)][layer];
            GridElement& before = grid[static_cast<size_t>(index - (inRow ? 1 : width))][layer];
            if (!Joins(element.pattern, inRow) || before.pattern != element.pattern) continue;
            // Runs of different widths would not form a rectangle. This relies on rows being
            // joined before columns.
            if (!inRow && before.xScale != element.xScale) continue;
            element.*length += before.*length;
            before = {};
        }
    }
}

void TiledAreaBase::CreateQuads() {
    vertices.clear();
    // Both layers share one vertex list but have separate triangles, so each can become a submesh.
    for (const Layer layer : {Front, Back}) {
        triangles[layer].clear();
        for (const int index : currentList) AddQuads(index, layer);
    }
}

void TiledAreaBase::AddQuads(int index, Layer layer) {
    const GridElement& element = grid[static_cast<size_t>(index)][layer];
    const auto found = patterns.find(element.pattern);
    // A scale of 0 marks cells that are unset or were merged away. A lone cell is also Empty but
    // keeps scale 1, so it is drawn if Empty has a pattern.
    if (element.xScale == 0 || found == patterns.end()) return;
    const Pattern& pattern = found->second;

    const Vec2 cells{static_cast<float>(element.xScale), static_cast<float>(element.yScale)};
    int columns = 1, rows = 1;
    Vec2 repeats{1, 1};
    // Sides are pictured with the border below, so the picture's x follows the run even on
    // vertical sides. A 64 by 32 picture on a run of 6 repeats 6 * 32 / 64 = 3 times.
    const auto repeatAlong = [&](float length) {
        if (optimizeSides != OptimizationType::OptimizedRepeat) return;
        const Vec2 picture = pattern.sprite ? pattern.sprite->Source().size : Vec2{1, 1};
        repeats.x = RoundEven(length * picture.y / picture.x);
    };
    const auto tileAlong = [&](float length) {
        const bool isTiled = optimizeSides == OptimizationType::OptimizedTiled;
        // A tiling of 0.5 on a run of 6 gives 3 quads of 2 cells each; short runs still get one.
        return isTiled ? std::max(1, RoundToInt(pattern.tiling * length)) : 1;
    };
    switch (element.pattern) {
        case PatternType::Center:
            if (optimizeCenter == OptimizationType::OptimizedRepeat) repeats = cells;
            break;
        case PatternType::Background:
            repeats = cells;
            break;
        case PatternType::Border0:
        case PatternType::Border180:
            repeatAlong(cells.y);
            rows = tileAlong(cells.y);
            break;
        case PatternType::Border90:
        case PatternType::Border270:
            repeatAlong(cells.x);
            columns = tileAlong(cells.x);
            break;
        default:
            break;
    }

    const Rectangle uv = ExSprites::UVs(pattern.sprite);
    constexpr Vec2 Corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // The mask wraps whole turns, so 360 degrees gives 0 and -90 gives 3. With one quarter, the
    // quad's lower left corner shows the picture's lower right.
    const int quarters = RoundToInt(pattern.turn / 90) & 3;
    const Vec3 size{cells.x / static_cast<float>(columns), 0, cells.y / static_cast<float>(rows)};
    // The upper right corner of the cell: a run lies to the left and below of there.
    const Vec3 end = centre + Vec3{static_cast<float>(index % width) - static_cast<float>(width) / 2 + 0.5f, 0,
                                   static_cast<float>(index / width) - static_cast<float>(depth) / 2 + 0.5f};
    for (int column = 1; column <= columns; ++column) {
        for (int row = 1; row <= rows; ++row) {
            const Vec3 start = end - size * Vec3{static_cast<float>(column), 0, static_cast<float>(row)};
            const auto first = static_cast<uint32_t>(vertices.size());
            for (int i = 0; i < 4; ++i) {
                // The picture turns and the quad stays, so that neighbours meet without a gap.
                const Vec2 place = Corners[i], inPicture = Corners[(i + quarters) % 4];
                vertices.push_back({.position = start + size * Vec3{place.x, 0, place.y},
                                    .uv = (uv.position + uv.size * inPicture) * repeats});
            }
            for (const uint32_t i : {0, 1, 2, 0, 2, 3}) triangles[layer].push_back(first + i);
        }
    }
}

void TiledAreaBase::CreateMesh() {
    // The list owns the mesh, while the view and prevMesh only refer to it.
    Mesh& mesh = *meshes.emplace_back(MakeOwned<Mesh>());
    if (backgroundAsSubmesh) {
        mesh.Fill(vertices, {triangles[Back], triangles[Front]});
    } else {
        mesh.Fill(vertices, {triangles[Front]});
    }
    MeshCalculated(mesh);
    SwitchMeshes(&mesh);
}

// What is shown -------------------------------------------------------------------------------------------------------

void TiledAreaBase::Discard(Ref<Mesh> mesh) {
    std::erase_if(meshes, [&](const Owned<Mesh>& own) { return mesh == own.Get(); });
}

void TiledAreaBase::SwitchMeshes(Ref<Mesh> newMesh, Ref<Mesh> previous) {
    // Ending the earlier fade first matters, since Fade would otherwise save a half-transparent
    // colour as the one to restore.
    EndFade();
    Filter().SetMesh(newMesh);
    if (doAnimate && previous && IsActiveAndEnabled()) {
        prevMesh = previous;
        Restart(fade, Fade());
    } else {
        Discard(previous);
    }
}

Routine<> TiledAreaBase::Fade() {
    constexpr float SharePerSecond = 3;
    // The copy is made once and reused by later fades.
    if (!tempObj) tempObj = &highlightPrefab->Copy(&GetObject());
    const Ref<MeshView> old = tempObj->Find<MeshView>();
    old->SetMesh(prevMesh);
    tempObj->SetActive(true);
    color = Filter().GetColor();
    // A fade lasts about a third of a second. With an alpha of 0.8, both meshes are at 0.4
    // halfway.
    for (float share = 0; share < 1; share += SharePerSecond * static_cast<float>(Time::Delta())) {
        Filter().SetColor(color.WithAlpha(color.a * share));
        old->SetColor(color.WithAlpha(color.a * (1 - share)));
        co_await Frame();
    }
    EndFade();
}

void TiledAreaBase::EndFade() {
    // prevMesh doubles as the sign of an unfinished fade, so repeated calls do nothing.
    if (!prevMesh) return;
    Filter().SetColor(color);
    if (tempObj) tempObj->SetActive(false);
    Discard(std::exchange(prevMesh, nullptr));  // a mesh from a file isn't destroyed
}

}  // namespace Tolvar::SDK
