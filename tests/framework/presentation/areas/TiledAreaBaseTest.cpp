/*
 * Tests how an area turns a set of grid cells into a mesh. Cells go in through Apply, which builds
 * at once, or ApplySoft, which spreads the work over frames; the area picks a pattern type for a
 * cell by its neighbours and makes quads for the types that have a pattern. The tests read back
 * the types or take the quads out of the mesh. An area needs its fields and then its grid before
 * cells are applied, and the helper Make keeps that order.
 */
#include "presentation/areas/TiledAreaBase.h"

#include "engine/drawing/Mesh.h"
#include "engine/TestEngine.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

using enum TiledAreaBase::PatternType;

// Counts the finished builds, so that a test can tell a build that was dropped from one that was
// completed.
class Area final : public TiledAreaBase {
public:
    int calculated = 0;

protected:
    void MeshCalculated(Mesh&) override { ++calculated; }
};

// The least that an area takes for a tile: something that knows the index of its cell.
struct Tile final : TiledAreaBase::ITile {
    explicit Tile(int newIndex) : index(newIndex) {}
    int NodeInGridIndex() const override { return index; }
    int index;
};

/// A grid of 8 × 8 cells whose lower left one has its middle at (0, 0).
class TiledAreaBaseTest : public testing::Test {
protected:
    Area& Make(std::string_view fields, std::initializer_list<ValueMap::Member> more = {}) {
        auto& area = SceneObject::Create("area").Add<Area>();
        FieldContext context;
        // The extra members are read after the JSON text. They are for values that text can't
        // hold, such as a reference to a sprite.
        ReadFields(area, *Json::Read(fields).Map(), context);
        ReadFields(area, ValueMap(more), context);
        area.UpdateGrid({4, 0, 4}, 8, 8);
        return area;
    }
    /// Row by row from the lower left.
    static std::vector<int> Block(int x, int y, int width, int height) {
        std::vector<int> cells;
        // An index is x + y * 8, with the 8 of the grid's width: Block(1, 1, 2, 2) gives 9, 10, 17
        // and 18.
        for (int i = 0; i < width * height; ++i) cells.push_back(x + i % width + (y + i / width) * 8);
        return cells;
    }
    /// The areas that the quads of a part cover, and how far their texture reaches.
    static std::vector<std::pair<Rectangle, Vec2>> Quads(const Area& area, size_t part = 0) {
        std::vector<std::pair<Rectangle, Vec2>> quads;
        const Ref<Mesh> mesh = area.Filter().GetMesh();
        const std::vector<uint32_t>& triangles = mesh->Parts()[part];
        // A quad is two triangles, so six indices belong together. Its bounds start at the first
        // corner without a size and grow to take in the others.
        for (size_t i = 0; i < triangles.size(); i += 6) {
            Bounds bounds{mesh->Vertices()[triangles[i]].position, {}};
            Vec2 uv;
            for (size_t k = i; k < i + 6; ++k) {
                const Gpu::MeshVertex& vertex = mesh->Vertices()[triangles[k]];
                bounds = bounds.Including(vertex.position);
                // The largest coordinates tell how often the picture is repeated: (2, 1) means
                // twice along x.
                uv = {std::max(uv.x, vertex.uv.x), std::max(uv.y, vertex.uv.y)};
            }
            const Vec3 low = bounds.Minimum();
            // The area lies flat, so the rectangle's y is the z of the world.
            quads.push_back({{{low.x, low.z}, {bounds.size.x, bounds.size.z}}, uv});
        }
        return quads;
    }

    TestEngine engine;
};

TEST_F(TiledAreaBaseTest, EachCellGetsTheTypeThatFitsItsNeighbours) {
    struct Case {
        const char* name;
        std::vector<const char*> rows;  // from the lower one
        // Only the types listed here are compared. An empty row skips that row of the grid, which
        // lets a case look at the middle cell alone.
        std::vector<std::vector<TiledAreaBase::PatternType>> types;
    };
    // These types are given by their numbers; the strip ends with 11.
    constexpr auto Strip = static_cast<TiledAreaBase::PatternType>(10),
                   Start = static_cast<TiledAreaBase::PatternType>(14);
    for (const Case& c : {
             Case{"a lone cell", {"#"}, {{Empty}}},
             Case{"a strip along the edge of the grid",
                  {"########"},
                  {{Start, Strip, Strip, Strip, Strip, Strip, Strip, static_cast<TiledAreaBase::PatternType>(11)}}},
             Case{"a block",
                  {" ###", " ###", " ###"},
                  {{Empty, Corner90, Border90, Corner0},
                   {Empty, Border180, Center, Border0},
                   {Empty, Corner180, Border270, Corner270}}},
             Case{"a block without its upper right", {"###", "###", "##"}, {{}, {Border180, InvCorner90}}},
             Case{"without its lower right", {"## ", "###", "###"}, {{}, {Border180, InvCorner180}}},
             Case{"without its lower left", {" ##", "###", "###"}, {{}, {Corner90, InvCorner270}}},
             Case{"without its upper left", {"###", "###", " ##"}, {{}, {Corner180, InvCorner0}}},
         }) {
        SCOPED_TRACE(c.name);
        Area& area = Make(R"({"optimizeCenter": "Tiled", "optimizeSides": "Tiled"})");
        std::vector<int> cells;
        for (size_t y = 0; y < c.rows.size(); ++y) {
            // A row ends with the zero of its string, so rows may differ in length. A space or a
            // missing character is a cell outside the area.
            for (int x = 0; c.rows[y][x] != 0; ++x) {
                if (c.rows[y][x] == '#') cells.push_back(x + static_cast<int>(y) * 8);
            }
        }
        area.Apply(cells);
        for (size_t y = 0; y < c.types.size(); ++y) {
            for (size_t x = 0; x < c.types[y].size(); ++x) {
                // In the last four cases the cell (1, 1) has its four direct neighbours and lacks
                // one diagonal one, which makes it an inner corner.
                EXPECT_EQ(area.Get(static_cast<int>(x), static_cast<int>(y)), c.types[y][x]) << x << ' ' << y;
            }
        }
    }
}

TEST_F(TiledAreaBaseTest, RunsBecomeLongerQuads) {
    // The picture is twice as wide as it is high, so a border 4 long and 1 high holds it 2 times.
    // The centre repeats it by cells instead: 3 × 2 cells give (3, 2).
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(20, 10));
    const Owned<Sprite> wide = Sprite::Make(*texture);
    struct Case {
        const char *name, *how, *type;
        std::vector<int> cells;
        std::vector<std::pair<Rectangle, Vec2>> quads;
    };
    for (const Case& c : {
             Case{"a stretched border",
                  R"({"optimizeSides": "OptimizedSimple"})",
                  "Border90",
                  Block(1, 1, 6, 3),
                  {{{{1.5f, 0.5f}, {4, 1}}, {1, 1}}}},
             Case{"a border that repeats its picture, twice as wide as high",
                  R"({"optimizeSides": "OptimizedRepeat"})",
                  "Border90",
                  Block(1, 1, 6, 3),
                  {{{{1.5f, 0.5f}, {4, 1}}, {2, 1}}}},
             Case{"a border of whole patterns",
                  R"({"optimizeSides": "OptimizedTiled"})",
                  "Border180",
                  Block(1, 1, 3, 4),
                  {{{{0.5f, 2.5f}, {1, 1}}, {1, 1}}, {{{0.5f, 1.5f}, {1, 1}}, {1, 1}}}},
             Case{"a centre that repeats",
                  R"({"optimizeCenter": "OptimizedRepeat"})",
                  "Center",
                  Block(0, 0, 5, 4),
                  {{{{0.5f, 0.5f}, {3, 2}}, {3, 2}}}},
             Case{"cells from the right join no run",
                  "{}",
                  "Border270",
                  {18, 17, 16, 10, 9, 8, 2, 1, 0},
                  {{{{0.5f, 1.5f}, {1, 1}}, {1, 1}}}},
         }) {
        SCOPED_TRACE(c.name);
        const auto pattern = MakeShared<ValueMap>(ValueMap{{"sprite", Ref<Sprite>(wide)}});
        // One type alone gets a pattern. The other cells of the block leave no quads, and the mesh
        // holds just the run in question.
        Area& area = Make(c.how, {{"patterns", MakeShared<ValueMap>(ValueMap{{c.type, pattern}})}});
        area.Apply(c.cells);
        EXPECT_EQ(Quads(area), c.quads);
    }
}

TEST_F(TiledAreaBaseTest, APatternIsTurnedAndTheBackgroundLiesBelow) {
    Area& area = Make(R"({"backgroundAsSubmesh": true, "patterns": {"Background": {}, "Empty": {"turn": 90}}})");
    // Cell 9 is (1, 1). The tile is passed twice with a null between, and one quad must come of it
    // in either part.
    const Tile tile(9);
    const Tile* missing = nullptr;
    area.Apply(std::vector{&tile, missing, &tile});
    EXPECT_EQ(Quads(area, 0).size(), 1);
    ASSERT_EQ(Quads(area, 1).size(), 1);
    // The background is part 0, so the turned pattern is part 1, and its first index leads to the
    // lower left corner.
    const Gpu::MeshVertex& lowerLeft = area.Filter().GetMesh()->Vertices()[area.Filter().GetMesh()->Parts()[1][0]];
    EXPECT_EQ(lowerLeft.position, (Vec3{0.5f, 0, 0.5f}));
    // Unturned, this corner would have (0, 0). A quarter turn clockwise brings the picture's lower
    // right corner here.
    EXPECT_EQ(lowerLeft.uv, (Vec2{1, 0})) << "clockwise from above";
}

TEST_F(TiledAreaBaseTest, TheLastOfSeveralSoftBuildsIsShown) {
    Area& area = Make(R"({"patterns": {"Center": {}}})");
    area.ApplySoft(Block(0, 0, 8, 8));
    engine.Step(2);
    area.ApplySoft(Block(0, 0, 3, 3));
    // Two frames were not enough for the full grid, and the new build has not finished either.
    EXPECT_FALSE(area.Filter().GetMesh());
    engine.Step(10);
    // One build was completed, and the quad of a 3 × 3 block shows that it was the last.
    EXPECT_EQ(area.calculated, 1);
    EXPECT_EQ(Quads(area), (std::vector<std::pair<Rectangle, Vec2>>{{{{0.5f, 0.5f}, {1, 1}}, {1, 1}}}));

    // A new grid has no place for the old cells.
    area.ApplySoft(Block(0, 0, 8, 8));
    engine.Step(2);
    // The build under way has cells up to 63, while the new grid has 4, so the build must be
    // dropped.
    area.UpdateGrid({}, 2, 2);
    engine.Step(10);
    area.FreeGrid();
    // Without a grid, even a direct Apply has to do nothing, and without an error.
    area.Apply(Block(0, 0, 3, 3));
    EXPECT_EQ(area.calculated, 1);
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(TiledAreaBaseTest, TheOldMeshFadesInAThirdOfASecond) {
    Area& area = Make(R"({"doAnimate": true, "patterns": {"Center": {}}})");
    area.Filter().SetColor({1, 0, 0, 0.5f});
    area.Apply(Block(0, 0, 3, 3));
    // The reference doesn't keep the mesh alive, so it can show below that the area destroyed it.
    const Ref<Mesh> old = area.Filter().GetMesh();
    area.Apply(Block(0, 0, 4, 4));
    const auto fading = [&]() -> Ref<MeshView> {
        // The old mesh is shown by a child while it fades, and no child is active otherwise.
        for (SceneObject* child : area.GetObject().Children()) {
            if (child->IsActive()) return child->Find<MeshView>();
        }
        return nullptr;
    };
    engine.Step(1, 0.25);
    ASSERT_TRUE(fading());
    EXPECT_EQ(fading()->GetMesh(), old);
    // After 0.25 s of a third of a second, three quarters are done: of the alpha 0.5 the old mesh
    // keeps 0.125 and the new one has 0.375.
    EXPECT_EQ(fading()->GetColor(), (Color{1, 0, 0, 0.125f}));
    EXPECT_EQ(area.Filter().GetColor(), (Color{1, 0, 0, 0.375f}));
    engine.Step(1, 0.25);
    EXPECT_FALSE(fading());
    EXPECT_FALSE(old);
    EXPECT_EQ(area.Filter().GetColor(), (Color{1, 0, 0, 0.5f}));

    // Switched off in the middle of a fade, it comes back whole.
    area.Apply(Block(0, 0, 5, 5));
    area.GetObject().SetActive(false);
    area.GetObject().SetActive(true);
    EXPECT_FALSE(fading());
    EXPECT_EQ(area.Filter().GetColor(), (Color{1, 0, 0, 0.5f}));
}

TEST_F(TiledAreaBaseTest, AFadeFromAMeshOfOthersEndsForGood) {
    Area& area = Make(R"({"doAnimate": true, "patterns": {"Center": {}}})");
    const Owned<Mesh> shared = MakeOwned<Mesh>();
    // The test owns this mesh, so the area's first build fades from a mesh that it didn't make.
    area.Filter().SetMesh(shared);
    area.Apply(Block(0, 0, 3, 3));
    engine.Step(2, 0.5);
    // The fade is over by now, so the colour set here must survive switching off. A fade that
    // still thought it was running would put its own colour back.
    area.Filter().SetColor({1, 0, 0, 1});
    area.GetObject().SetActive(false);
    EXPECT_EQ(area.Filter().GetColor(), (Color{1, 0, 0, 1}));
}

}  // namespace
}  // namespace Tolvar::SDK
