/*
 * Tests how rows, columns and grids place their children, and when they do so. The fixture reads
 * the places back as whole numbers seen from the parent's left or upper edge, which keeps the
 * expected values short. Changes only mark what has to be laid out; engine.Step then does the
 * work, or Layout::Rebuild does it at once. Besides fixed cases there are random trees, which
 * check that a finished layout stays as it is when it is run again.
 */
#include "engine/canvas/Layout.h"

#include "engine/canvas/Column.h"
#include "engine/canvas/Grid.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Row.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/chance/Random.h"
#include "engine/types/Fields.h"

namespace Engine {
namespace {

using testing::ElementsAre;

// Lets the tests state wishes by axis and compare places as pairs of start and length. Children
// that are inactive or ignored are listed too, so a test can show that they were left alone.
class LayoutTest : public CanvasTest {
protected:
    /// The left edges and widths of the children, or their upper edges and heights, seen from the same edge of the
    /// parent and rounded.
    static std::vector<std::pair<int, int>> Places(const Rect& parent, Axis axis = Axis::Horizontal) {
        std::vector<std::pair<int, int>> places;
        for (const SceneObject* child : parent.GetObject().Children()) {
            const auto corners = Rect::Of(child)->Corners(), outer = parent.Corners();
            // Corner 1 is the upper left. Moving away from the parent's edge raises x but lowers
            // y, so the two differences are taken in opposite order.
            const float start = axis == Axis::Horizontal ? corners[1].x - outer[1].x : outer[1].y - corners[1].y;
            // Along picks the member of Vec2 that belongs to the axis, x or y.
            places.emplace_back(std::lround(start), std::lround(Rect::Of(child)->Size().*Along(axis)));
        }
        return places;
    }

    LayoutItem& AddItem(SceneObject& parent, LayoutWish width, LayoutWish height = {}) {
        auto& item = Add<LayoutItem>("item", parent);
        // A wish holds three values for one axis, while the item holds each kind of value for both
        // axes, so they are regrouped here.
        item.SetMinimum({width.minimum, height.minimum});
        item.SetPreferred({width.preferred, height.preferred});
        item.SetFlexible({width.flexible, height.flexible});
        return item;
    }
};

TEST_F(LayoutTest, RowSharesOutItsRoom) {
    struct Case {
        const char* name;
        float width;
        std::vector<LayoutWish> wishes;
        std::vector<std::pair<int, int>> places;
        Alignment alignment = Alignment::UpperLeft;
        bool expands = false;
    };
    // The values are minimum, preferred and flexible, in that order.
    const LayoutWish a{20, 60, 0}, b{40, 100, 0}, f{0, 50, 1}, g{0, 50, 3};
    // Padding takes 30 of the width and the gap 10. At 150 that leaves 110 for a and b, halfway
    // between their minimum of 60 and their preferred 160, so they get 40 and 70. At 220, f and g
    // have 80 left over their preferred 100 and share it 1 to 3: 70 and 110. At 300, a and b leave
    // 100 over, which goes before them, half before them, or to both equally once they expand.
    for (const Case& c : {
             Case{"as preferred", 200, {a, b}, {{10, 60}, {80, 100}}},
             Case{"half-way to the minimum", 150, {a, b}, {{10, 40}, {60, 70}}},
             Case{"never below the minimum", 50, {a, b}, {{10, 20}, {40, 40}}},
             Case{"what is left goes by flexibility", 220, {f, g}, {{10, 70}, {90, 110}}},
             Case{"or lies on one side", 300, {a, b}, {{110, 60}, {180, 100}}, Alignment::LowerRight},
             Case{"or on both", 300, {a, b}, {{60, 60}, {130, 100}}, Alignment::MiddleCenter},
             Case{"all are made flexible", 300, {a, b}, {{10, 110}, {130, 150}}, Alignment::UpperLeft, true},
             Case{"a preferred size below the minimum is none", 200, {{80, 10, 0}, a}, {{10, 80}, {100, 60}}},
             Case{"no gap around one that asks for nothing", 200, {a, {}, b}, {{10, 60}, {80, 0}, {80, 100}}},
             Case{"empty", 200, {}, {}},
         }) {
        SCOPED_TRACE(c.name);
        auto& row = Add<Row>("row", root, {}, {c.width, 50});
        row.SetPadding({.left = 10, .right = 20});
        row.SetSpacing(10);
        // Without this the row would only move its children and the wishes would have no effect on
        // their widths.
        row.SetSizes(true, true);
        row.SetExpands(c.expands, false);
        row.SetAlignment(c.alignment);
        for (const LayoutWish& wish : c.wishes) AddItem(row.GetObject(), wish);
        engine.Step();
        EXPECT_EQ(Places(*row.Find<Rect>()), c.places);
        // The rows are all called the same and lie in the same place, so each goes before the next
        // is made.
        row.GetObject().DestroyNow();
    }
}

TEST_F(LayoutTest, ChildrenThatKeepTheirSizeAreOnlyMoved) {
    auto& column = Add<Column>("column", root, {}, {200, 300});
    column.SetSpacing(5);
    column.SetAlignment(Alignment::MiddleRight);
    Add("small", column.GetObject(), {}, {50, 20});
    Rect& ignored = Add("ignored", column.GetObject(), {7, 7}, {10, 10});
    ignored.GetObject().Add<LayoutItem>().SetIgnored(true);
    Add("closed", column.GetObject()).GetObject().SetActive(false);
    Rect& large = Add("large", column.GetObject(), {}, {80, 75});
    engine.Step();
    // The two that count are 20 + 5 + 75 = 100 high, which leaves 100 above them in 300. So small
    // begins at 100 and large at 125, both against the right edge. The ignored one and the closed
    // one keep their places and add no gap.
    EXPECT_THAT(Places(*column.Find<Rect>()),
                ElementsAre(std::pair{150, 50}, std::pair{102, 10}, std::pair{50, 100}, std::pair{120, 80}));
    EXPECT_THAT(Places(*column.Find<Rect>(), Axis::Vertical), testing::Contains(std::pair{125, 75}));
    EXPECT_EQ(ignored.AnchoredPosition(), (Vec2{7, 7}));

    large.SetSize({80, 175});
    engine.Step();
    // Now 200 are used and 50 lie above: 50 + 20 + 5 = 75. The new size of a child is enough to
    // have the column arranged again.
    EXPECT_THAT(Places(*column.Find<Rect>(), Axis::Vertical), testing::Contains(std::pair{75, 175}));
}

TEST_F(LayoutTest, GridFillsItsCells) {
    struct Case {
        const char* name;
        Grid::Count counted;
        Axis direction;
        Grid::Corner corner;
        std::vector<int> lefts, tops;
    };
    using enum Grid::Count;
    using enum Grid::Corner;
    // Three columns need 3 * 40 + 2 * 10 = 140 of the 160, and a fourth would need 190. Two rows
    // need 70 of the 80. With two columns the fifth cell starts at 80, below the grid's own edge.
    // The corner only decides which cell comes first: from the lower right, the block still starts
    // at the left, so its last column is at 100 and not at 120.
    for (const Case& c : {
             Case{
                 "as many columns as fit", AsFits, Axis::Horizontal, UpperLeft, {0, 50, 100, 0, 50}, {0, 0, 0, 40, 40}},
             Case{"as many rows as fit", AsFits, Axis::Vertical, UpperLeft, {0, 0, 50, 50, 100}, {0, 40, 0, 40, 0}},
             Case{"two columns", Columns, Axis::Horizontal, UpperLeft, {0, 50, 0, 50, 0}, {0, 0, 40, 40, 80}},
             Case{"two rows from the lower right",
                  Rows,
                  Axis::Horizontal,
                  LowerRight,
                  {100, 50, 0, 100, 50},
                  {40, 40, 40, 0, 0}},
         }) {
        SCOPED_TRACE(c.name);
        auto& grid = Add<Grid>("grid", root, {}, {160, 80});
        grid.SetCellSize({40, 30});
        grid.SetSpacing({10, 10});
        // The 2 has no effect on AsFits, which finds three columns.
        grid.SetCount(c.counted, 2);
        grid.SetDirection(c.direction);
        grid.SetCorner(c.corner);
        for (int i = 0; i < 5; ++i) Add("cell", grid.GetObject());
        engine.Step();
        const Rect& rect = *grid.Find<Rect>();
        for (size_t i = 0; i < 5; ++i) {
            EXPECT_EQ(Places(rect)[i], (std::pair{c.lefts[i], 40})) << i;
            EXPECT_EQ(Places(rect, Axis::Vertical)[i], (std::pair{c.tops[i], 30})) << i;
        }
        grid.GetObject().DestroyNow();
    }
}

TEST_F(LayoutTest, AGridOfNoColumnsHasOne) {
    auto& grid = Add<Grid>("grid", root);
    Add("cell", grid.GetObject());
    Add("cell", grid.GetObject());
    FieldContext context;
    // The count arrives through the fields here and not through SetCount. A count of 0 is reported
    // in the log, and the cells then share one column.
    ReadFields(grid,
               *MakeShared<ValueMap>(std::initializer_list<ValueMap::Member>{{"counted", "Columns"}, {"count", 0}}),
               context);
    engine.Step();
    EXPECT_THAT(Places(*grid.Find<Rect>()), ElementsAre(std::pair{0, 100}, std::pair{0, 100}));
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("grid: count"));
}

TEST_F(LayoutTest, APanelGrowsWithItsWrappedText) {
    auto& column = Add<Column>("panel", root, {}, {200, 10});
    column.SetPadding({.left = 20, .right = 20, .top = 10, .bottom = 10});
    column.SetSizes(true, true);
    column.SetExpands(true, false);
    // The panel takes its height from its content but keeps its width of 200, of which the padding
    // leaves 160 to the text.
    column.GetObject().Add<LayoutItem>().SetFits(false, true);
    auto& label = Add<Label>("text", column.GetObject());
    label.SetText("short");
    engine.Step();
    // At a width of 1000 the short text surely stays on one line, so this is the height of a line.
    const float line = label.HeightAt(1000);
    EXPECT_NEAR(column.Find<Rect>()->Size().y, line + 20, 0.01);
    EXPECT_EQ(label.Find<Rect>()->Size(), (Vec2{160, line}));

    label.SetText("a text that needs some more room than there is in a line");
    engine.Step();
    // The height of the text depends on the width it is given, so the width has to be settled
    // first; one step must be enough for both.
    EXPECT_GT(label.HeightAt(160), line * 3);
    EXPECT_NEAR(column.Find<Rect>()->Size().y, label.HeightAt(160) + 20, 0.01);
}

/// Counts how often it is arranged.
class CountingRow final : public Row {
public:
    int count = 0;

protected:
    void Arrange(Axis axis) override {
        Row::Arrange(axis);
        // Arrange runs once for each axis, so only one of them is counted and the number is that
        // of whole layouts.
        count += axis == Axis::Horizontal;
    }
};

TEST_F(LayoutTest, RunsOnlyWhereSomethingChanged) {
    auto& outer = Add<CountingRow>("outer", root);
    auto& inner = Add<CountingRow>("inner", outer.GetObject());
    auto& other = Add<CountingRow>("other", root);
    LayoutItem& item = AddItem(inner.GetObject(), {});
    engine.Step();
    // The first layout is not what is tested, so the counters start after it.
    outer.count = inner.count = other.count = 0;

    engine.Step(3);
    root.SetLocalPosition({5, 5, 0});
    other.Find<Rect>()->SetAnchoredPosition({50, 0});
    engine.Step();
    // Moving a row or the root changes no size, so nothing may be arranged.
    EXPECT_EQ(outer.count + inner.count + other.count, 0);

    item.SetPreferred({70, 0});
    engine.Step(3);
    // A new wish of the item can change what inner asks for, so outer has to run too, but once
    // each even over three steps. The row beside them stays out of it.
    EXPECT_EQ(outer.count, 1);
    EXPECT_EQ(inner.count, 1);
    EXPECT_EQ(other.count, 0);
}

TEST_F(LayoutTest, WaitsWhileTheCanvasIsOffUnlessAskedToRebuild) {
    auto& row = Add<Row>("row", root, {}, {300, 50});
    Rect& first = Add("first", row.GetObject());
    canvas.SetEnabled(false);
    engine.Step(2);
    // The child still stands in the middle of the row, (300 - 100) / 2 = 100 from the left.
    // Rebuild moves it to 0 although the canvas is off.
    EXPECT_EQ(Places(*row.Find<Rect>()), (std::vector{std::pair{100, 100}}));
    Layout::Rebuild(row.GetObject());
    EXPECT_EQ(Places(*row.Find<Rect>()), (std::vector{std::pair{0, 100}}));

    first.SetSize({40, 50});
    Add("second", row.GetObject());
    engine.Step(2);
    canvas.SetEnabled(true);
    engine.Step();
    // What was changed while the canvas was off is not lost: the first step after it is on again
    // places both.
    EXPECT_EQ(Places(*row.Find<Rect>()), (std::vector{std::pair{0, 40}, std::pair{40, 100}}));
}

TEST_F(LayoutTest, ASecondTimeChangesNothing) {
    // A fixed seed makes the same trees in each run, so a failure can be repeated.
    Random random(3);
    for (int tree = 0; tree < 50; ++tree) {
        std::vector<SceneObject*> objects{&Add("tree", root, {}, {800, 600}).GetObject()};
        for (int i = 0; i < 40; ++i) {
            // The parent is any object made so far, so trees become both deep and wide, with
            // layouts inside layouts.
            SceneObject& object = Add("part", *random.Pick(objects), {}, {random.Between(0, 200), 50}).GetObject();
            // The upper bound is excluded: 2 is a row, 3 a column, and 4 stays a plain rectangle.
            const int kind = random.Whole(0, 5);
            if (kind == 0) {
                object.Add<Label>().SetText("some words that may have to wrap");
            } else if (kind == 1) {
                object.Add<Grid>().SetCellSize({random.Between(20, 80), 30});
            } else if (kind < 4) {
                // The cast gives both branches the same type, without which the conditional would
                // not compile.
                Line& line = kind == 2 ? static_cast<Line&>(object.Add<Row>()) : object.Add<Column>();
                line.SetSizes(random.Whole(0, 2) == 0, random.Whole(0, 2) == 0);
                line.SetExpands(random.Whole(0, 2) == 0, random.Whole(0, 2) == 0);
                line.SetAlignment(static_cast<Alignment>(random.Whole(0, 9)));
                line.SetSpacing(random.Between(0, 10));
            }
            if (random.Whole(0, 4) == 0) object.Add<LayoutItem>().SetFits(random.Whole(0, 2) == 0, true);
            objects.push_back(&object);
        }
        engine.Step();
        const auto areas = [&] {
            std::vector<std::array<Vec3, 4>> corners;
            for (const SceneObject* object : objects) corners.push_back(Rect::Of(object)->Corners());
            return corners;
        };
        const auto first = areas();
        Layout::Rebuild(*objects.front());
        // Marking each object forces all layouts to run again, even those that would be skipped
        // because nothing has changed.
        for (SceneObject* object : objects) Layout::Mark(*object);
        engine.Step();
        const auto second = areas();
        for (size_t i = 0; i < objects.size(); ++i) {
            for (size_t k = 0; k < 4; ++k) EXPECT_NEAR((first[i][k] - second[i][k]).Length(), 0, 0.01) << tree;
        }
        // The later trees would most likely fail for the same reason and only bury the first
        // message.
        if (HasFailure()) return;
        objects.front()->DestroyNow();
    }
}

TEST_F(LayoutTest, AFailureStaysInItsRow) {
    struct Broken final : Row {
        LayoutWish Measure(Axis) override { throw std::runtime_error("no idea"); }
    };
    // The broken row stands before the good one. Its exception has to end in the log, and the good
    // row must still be arranged: its child would be at 35 if it had been left in the middle.
    Add<Broken>("broken", root);
    auto& row = Add<Row>("row", root);
    Add("child", row.GetObject(), {}, {30, 30});
    engine.Step();
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("no idea"));
    EXPECT_EQ(Places(*row.Find<Rect>()), (std::vector{std::pair{0, 30}}));
}

}  // namespace
}  // namespace Engine
