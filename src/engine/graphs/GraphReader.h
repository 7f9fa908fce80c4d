#pragma once

#include "engine/graphs/Graph.h"

namespace Engine {

/// Reads the nodes of one graph and checks their keys, links and bindings. Errors go to the context of the file.
class GraphReader final : public FieldContext {
public:
    GraphReader(Graph& target, FieldContext& fileContext) : graph(target), file(fileContext) {}

    void ReadNodes(const Value& stored);
    /// Notes a binding, to be checked when all nodes are read, and returns the graph that it belongs to.
    Graph& NoteBinding(const std::string& source);

    Object* Find(std::string_view reference, const Type& wanted) override { return file.Find(reference, wanted); }
    void Report(const std::string& path, std::string_view expected) override;

private:
    struct Binding {
        std::string path, source;
    };

    Shared<GraphNode> ReadNode(const Value& stored);
    void CheckNode(const GraphNode& node);
    void CheckTargets(const Value& targets);
    void CheckBinding(const Binding& binding);

    Graph& graph;
    FieldContext& file;
    std::vector<Binding> bindings;
};

}  // namespace Engine
