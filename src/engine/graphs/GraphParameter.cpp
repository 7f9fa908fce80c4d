/*
 * Connects fields to graph variables and to the value outputs of other nodes. The first character
 * of a stored text decides: `$` binds to a variable, `@` to an output, and other values go to the
 * field kind of the value type. Read keeps the source text and the graph, and Fetch looks the
 * value up anew at each call.
 */
#include "engine/graphs/GraphParameter.h"

#include "engine/graphs/GraphReader.h"
#include "engine/text/Split.h"

namespace Engine {

Value GraphBinding::Fetch() const {
    if (!graph) return {};
    const std::string_view name = std::string_view(source).substr(1);
    if (source.front() == '$') return graph->GetVariable(name);
    const auto [key, output] = SplitAt(name, '.');
    return graph->ReadOutput(key, output);
}

void GraphBinding::Store(const Value& value) const {
    // A binding to another node's output can't be written to, so the value is dropped.
    if (graph && source.front() == '$') graph->SetVariable(std::string_view(source).substr(1), value);
}

void GraphParameterKind::Read(void* field, const Value& value, FieldContext& context) const {
    auto& binding = *static_cast<GraphBinding*>(field);
    binding = {};
    const std::string_view text = value.Text();
    if (!text.starts_with('$') && !text.starts_with('@')) return kind.Read(fixed(field), value, context);
    // A doubled mark stands for a plain one: "$$5" is read as the fixed text "$5".
    if (text.size() > 1 && text[1] == text[0]) return kind.Read(fixed(field), text.substr(1), context);

    auto* const reader = dynamic_cast<GraphReader*>(&context);
    if (reader == nullptr) return context.Expect("a fixed value outside a graph");
    binding.source = text;
    binding.graph = &reader->NoteBinding(binding.source);
}

Value GraphParameterKind::Write(const void* field, FieldContext& context) const {
    const auto& binding = *static_cast<const GraphBinding*>(field);
    if (binding.IsBound()) return binding.source;
    const Value value = kind.Write(fixed(field), context);
    const std::string text(value.Text());
    // Doubles the mark, so that Read doesn't take a fixed text such as "$5" for a binding.
    return text.starts_with('$') || text.starts_with('@') ? Value(text.front() + text) : value;
}

void GraphParameterKind::Copy(void* to, const void* from, Copier& copier) const {
    auto& copy = *static_cast<GraphBinding*>(to);
    const auto& original = *static_cast<const GraphBinding*>(from);
    copy.source = original.source;
    FieldTraits<Ref<Graph>>::Kind.Copy(&copy.graph, &original.graph, copier);
    kind.Copy(fixed(to), fixed(from), copier);
}

}  // namespace Engine
