/*
 * Turns the stored list of nodes into objects and then checks how they refer to each other. The
 * whole list is read first, because a link or binding may name a node that stands further down.
 * Meanwhile NoteBinding collects the bindings that the fields contain. Once the nodes exist,
 * CheckNode looks at keys and links, and CheckBinding at the collected sources. A mistake is
 * reported and the work goes on, so one pass can show several.
 */
#include "engine/graphs/GraphReader.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "engine/graphs/FlowNodes.h"
#include "engine/text/Split.h"
#include "engine/types/Fields.h"

namespace Engine {

void GraphReader::ReadNodes(const Value& stored) {
    if (stored.List() == nullptr) return file.Expect("a list of nodes");
    auto& nodes = graph.nodes.items;
    nodes.clear();
    std::vector<size_t> places;  // in the file, where unreadable nodes count too
    for (size_t i = 0; i < stored.List()->size(); ++i) {
        const Step step(*this, i);
        if (Shared<GraphNode> node = ReadNode((*stored.List())[i])) {
            nodes.push_back(std::move(node));
            places.push_back(i);
        }
    }
    for (size_t i = 0; i < nodes.size(); ++i) {
        // If the second of three entries is unreadable, the two nodes have the places 0 and 2, and
        // reports point to the entries as the file counts them.
        const Step step(*this, places[i]);
        CheckNode(*nodes[i]);
    }
    for (const Binding& binding : bindings) CheckBinding(binding);
}

Shared<GraphNode> GraphReader::ReadNode(const Value& stored) {
    const ValueMap* const fields = stored.Map();
    const Type* const type = fields != nullptr ? Type::Find(fields->Get("type").Text()) : nullptr;
    // An entry that isn't a map and a type that isn't found both leave this empty, and end in the
    // one report below.
    const Shared<Counted> made = type != nullptr ? type->MakeCounted() : nullptr;
    if (auto* const node = dynamic_cast<GraphNode*>(made.Get())) {
        ReadFields(*node, *fields, *this);
        return Shared<GraphNode>(node);
    }
    auto* const action = dynamic_cast<ActionTask*>(made.Get());
    if (action == nullptr) {
        const Step step(*this, "type");
        Expect("a kind of GraphNode or ActionTask");
        return {};
    }
    // An action that is listed as a node gets a node that runs it.
    const auto node = MakeShared<Nodes::TaskActionWithResult>();
    node->SetAction(Shared<ActionTask>(action));
    ValueMap ofNode, ofAction;
    // Only `key` and `next` go to the wrapping node; the other fields belong to the action.
    for (const auto& [name, value] : *fields) (name == "key" || name == "next" ? ofNode : ofAction).Set(name, value);
    ReadFields(*action, ofAction, *this);
    ReadFields(*node, ofNode, *this);
    return node;
}

void GraphReader::CheckNode(const GraphNode& node) {
    // The lookup gives one node per key, so a node that doesn't get itself back shares its key.
    // Empty keys may repeat.
    if (!node.key.empty() && graph.FindNode(node.key).Get() != &node) {
        const Step step(*this, "key");
        Expect("a key that no other node has");
    }
    node.Check(graph, *this);

    const Step inNext(*this, "next");
    // `next` holds either the targets themselves or a map from output names to targets.
    if (node.next.Map() == nullptr) return CheckTargets(node.next);
    const std::vector<std::string> outputs = node.Outputs();
    for (const auto& [output, targets] : *node.next.Map()) {
        const Step step(*this, output);
        if (std::ranges::find(outputs, output.View()) == outputs.end()) {
            Expect(fmt::format("one of the outputs \"{}\"", fmt::join(outputs, "\", \"")));
        }
        // Checked even under an unknown output name, so that both mistakes show up.
        CheckTargets(targets);
    }
}

void GraphReader::CheckTargets(const Value& targets) {
    if (targets.IsNone() || targets.Text() == GraphNode::EndOfFlow) return;
    if (const ValueList* list = targets.List()) {
        for (const Value& target : *list) CheckTargets(target);
        return;
    }
    const Ref<GraphNode> node = graph.FindNode(targets.Text());
    if (!node || !node->HasInput()) Expect(fmt::format("the key of a node that can run, not \"{}\"", targets.Text()));
}

Graph& GraphReader::NoteBinding(const std::string& source) {
    // The path is stored too, because the reader has left the field by the time the binding is
    // checked.
    bindings.push_back({Path(), source});
    return graph;
}

void GraphReader::CheckBinding(const Binding& binding) {
    const std::string_view name = std::string_view(binding.source).substr(1);
    if (binding.source.front() == '$') {
        if (graph.Declares(name)) return;
        return Report(binding.path, fmt::format("a variable that is declared above the nodes, not \"{}\"", name));
    }
    const auto [key, output] = SplitAt(name, '.');
    const Ref<GraphNode> node = graph.FindNode(key);
    if (!node) return Report(binding.path, fmt::format("the key of a node, not \"{}\"", key));
    if (Type::Of(*node).FindProperty(output) == nullptr) {
        Report(binding.path, fmt::format("a value output of \"{}\", not \"{}\"", key, output));
    }
}

void GraphReader::Report(const std::string& path, std::string_view expected) {
    // This reader's own path starts at the index in the list, so the path of the list within the
    // file goes in front.
    file.Report(file.Path() + path, expected);
}

}  // namespace Engine
