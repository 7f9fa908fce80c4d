/*
 * Runs item nodes in one-node graphs against an inventory of 5 bread and checks the bread left,
 * the node's title and what is logged. A table row supplies the node's JSON, which is written as
 * an asset, loaded, copied and started with the inventory as its host.
 */
#include "items/inventory/ItemNodes.h"

#include "engine/graphs/Graph.h"
#include "engine/types/Copier.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

TEST(ItemNodes, GiveAndTakeItems) {
    struct Case {
        const char *node, *title;
        double bread;
        const char* log = "";
    };
    for (const Case& c : {
             // A count of -3 takes bread, 5 - 3 = 2, and turns the title to "Remove"; 40 more do
             // not fit and change nothing.
             Case{R"("AddItemNode", "ItemID": "items#bread", "Count": -3)", "Remove bread x 3", 2},
             Case{R"("AddItem", "Item": "items#bread")", "Add bread", 6},
             Case{R"("AddItem", "Item": "items#bread", "Count": 40)", "Add bread x 40", 5},
             Case{R"("RemoveItems", "Items": ["items#bread 2"])", "Remove bread x2", 3},
             Case{R"("RemoveItems", "Items": ["items#bread 2"], "PaymentTag": "toll")", "Remove bread x2", 3},
             Case{R"("RemoveItems", "Items": ["items#bread", "items#cake"])", "Remove bread x1, cake x1", 5},
             Case{R"("RemoveItems")", "Remove ", 5, "List of items was null"},
         }) {
        SCOPED_TRACE(c.node);
        TestInventory test(R"(["items#bread 5"])");
        test.Write("graph.json", fmt::format(R"({{"type": "FlowGraph", "nodes": [{{"type": {}}}]}})", c.node));
        const Owned<Graph> graph = CopyOf(*Assets::Get<Graph>("graph"));
        graph->Start({.host = &test.Items()});
        EXPECT_FALSE(graph->IsRunning());
        EXPECT_EQ(graph->AllNodes()[0]->Title(), c.title);
        EXPECT_EQ(test.Count("bread"), c.bread);
        EXPECT_EQ(test.TakeLog(), c.log);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
