/*
 * Checks a tree that sorts rectangles into quarters, and a list that keeps its items by priority
 * and then by order of arrival.
 */
#include "core/extensions/QuadTree.h"

#include "core/extensions/PriorityList.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

struct IndexedPlot {
    Rectangle area;
    Rectangle Rect() const { return area; }
    bool operator==(const IndexedPlot&) const = default;
};

TEST(QuadTree, SplitsFindsAndMerges) {
    QuadTree<IndexedPlot> tree({{0, 0}, {100, 100}});
    const IndexedPlot small[] = {{{{10, 10}, {5, 5}}}, {{{60, 10}, {5, 5}}}, {{{10, 60}, {5, 5}}}, {{{50, 50}, {}}}};
    const IndexedPlot onTheEdge{{{50, 50}, {50, 50}}}, outside{{{100, 0}, {5, 5}}};
    for (const IndexedPlot& plot : {small[0], small[1], small[2], small[3], onTheEdge, outside}) tree.Insert(plot);
    // The sixth plot begins at x 100, where the tree's area ends, and is left out.
    EXPECT_EQ(tree.Count(), 5);
    EXPECT_EQ(tree.Objects(), std::vector{onTheEdge});
    EXPECT_EQ(tree.Children().at(2).Objects(), std::vector{small[2]});
    std::vector<IndexedPlot> found;
    tree.GetObjects({{15, 0}, {50, 51}}, found);
    // The first small plot ends at x 15, where the search begins; touching isn't enough.
    EXPECT_EQ(found, (std::vector{onTheEdge, small[1], small[3]}));
    for (const IndexedPlot& plot : small) tree.Delete(plot);
    // The edge plot is still held by the root, which no longer needs its quarters.
    EXPECT_TRUE(tree.Children().empty());
}

TEST(PriorityList, KeepsHigherPrioritiesFirst) {
    PriorityList<char> list;
    list.Add('A');
    list.Add('B', DelayPriority::Maximum);
    list.Add('C');
    list.Add('A', DelayPriority::Minimum);
    list.Insert(0, 'E');
    EXPECT_EQ(std::string(list.begin(), list.end()), "EBACA");
    // An inserted item takes over the priority of the one it pushes back, here B.
    EXPECT_EQ(list.GetPriority(0), DelayPriority::Maximum);
    list.Remove('A');
    EXPECT_EQ(std::string(list.begin(), list.end()), "EBAC");
    // The index must be that of an existing item, so 4 fails with four items.
    EXPECT_THROW(list.Insert(4, 'F'), std::out_of_range);
}

}  // namespace
}  // namespace Tolvar::SDK
