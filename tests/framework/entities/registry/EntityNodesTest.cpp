/*
 * Runs small graphs in a town with a house and a tree, and checks which entity a node finds and
 * whose view is created. Each graph is written as JSON, loaded as an asset, copied and started
 * with the entity registry as its host. The result is read from the entities themselves.
 */
#include "entities/registry/EntityNodes.h"

#include "engine/graphs/Graph.h"
#include "engine/types/Copier.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {

namespace {

// Each graph finds an entity and asks for its view, which only that entity has afterwards.
TEST(EntityNodes, FindEntitiesAndCreateTheirViews) {
    // The finder is the rest of a JSON node after "type":, further fields included. The viewer
    // says where the found entity is read: from the output @find.First or the variable $found.
    struct Case {
        const char *finder, *viewer, *title, *shown;
    };
    // No mill is made, so the random pick between mill and tree can only be the tree. The finders
    // without an id or a category find nothing, and no view appears.
    for (const Case& c : {
             Case{R"("EntityGetNode", "id": "entities#tree")", "@find.First", "Get: tree", "tree"},
             Case{R"("EntityGetNode")", "@find.First", "Get: null", ""},
             Case{R"("EntityGet", "DataID": ["entities#mill", "entities#tree"], "GetRandom": "$found")", "$found",
                  "Get mill, tree", "tree"},
             Case{R"("EntityGet", "GetByID": false, "Category": ["buildings"], "GetFirst": "$found")", "$found",
                  "Get buildings", "house"},
             Case{R"("EntityGet", "GetByID": false, "GetFirst": "$found")", "$found", "Get [EMPTY]", ""},
         }) {
        SCOPED_TRACE(c.finder);
        TestEntities test;
        test.Write("graph.json", fmt::format(R"({{"type": "FlowGraph", "variables": {{"found": null}}, "nodes": [
            {{"key": "find", "type": {}}}, {{"type": "EntityGetView", "Entity": "{}"}}]}})",
                                             c.finder, c.viewer));
        TestEntities::Make("house");
        TestEntities::Make("tree");
        const Owned<Graph> graph = CopyOf(*Assets::Get<Graph>("graph"));
        graph->Start({.host = &TestEntities::Registry()});
        EXPECT_EQ(graph->AllNodes()[0]->Title(), c.title);
        std::string shown;
        // The names run together, so a second view would give "housetree" and fail.
        for (const auto& entity : TestEntities::Registry().GetEntities())
            shown += entity->ViewObject() ? entity->Name() : "";
        EXPECT_EQ(shown, c.shown);
    }
}

TEST(EntityNodes, AViewIsCreatedOnlyWhenItsOutputIsRead) {
    TestEntities test;
    // The house's view node has no key and nothing reads it, while SetVariable reads the tree's.
    // The EntityGetView of the test above is different: it creates the view without a reader.
    test.Write("graph.json", R"({"type": "FlowGraph", "variables": {"shown": null}, "nodes": [
        {"key": "house", "type": "EntityGetNode", "id": "entities#house"},
        {"key": "tree", "type": "EntityGetNode", "id": "entities#tree"},
        {"type": "EntityGetViewNode", "Entity": "@house.First"},
        {"key": "view", "type": "EntityGetViewNode", "Entity": "@tree.First"},
        {"type": "SetVariable", "variable": "$shown", "value": "@view.View"}]})");
    const EntityBase& house = TestEntities::Make("house");
    const EntityBase& tree = TestEntities::Make("tree");
    const Owned<Graph> graph = CopyOf(*Assets::Get<Graph>("graph"));
    graph->Start({.host = &TestEntities::Registry()});
    EXPECT_TRUE(tree.ViewObject());
    EXPECT_FALSE(house.ViewObject());
}

}  // namespace

}  // namespace Tolvar::SDK
