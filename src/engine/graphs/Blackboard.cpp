/*
 * Keeps named variables whose type is settled by their first value, and moves them to and from
 * JSON and content files. `VariableSet` looks a name up and passes the value to
 * `BlackboardVariable::Set`, which converts it, compares it and only then raises the event.
 * `ToText` and `FromText` carry the type along with each value, whereas `ToValue` and `FromValue`
 * carry values alone, so there the type is derived anew. `Blackboard` adds its object references
 * to the same set and may register itself as the global one.
 */
#include "engine/graphs/Blackboard.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/Copier.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {

namespace {

// Unsigned counts as Integer and Float as Double, so a variable that starts as 5u takes signed
// numbers later. Lists, maps and references yield None, which switches conversion off.
Value::Kind VariableTypeOf(const Value& value) {
    using enum Value::Kind;
    const Value::Kind kind = value.GetKind();
    if (kind == Unsigned) return Integer;
    if (kind == Float) return Double;
    return kind == Bool || kind == Integer || kind == Double || kind == Text ? kind : None;
}

// An empty result means that the value can't be converted. With None the value passes through
// unchanged.
std::optional<Value> Converted(const Value& value, Value::Kind type) {
    switch (type) {
        case Value::Kind::Bool:
            return value.TryTo<bool>();
        case Value::Kind::Integer:
            return value.TryTo<int64_t>();
        case Value::Kind::Double:
            return value.TryTo<double>();
        case Value::Kind::Text:
            return value.TryTo<std::string>();
        default:
            return std::make_optional(value);
    }
}

// Lists are searched at every depth, so a reference within a list within a list is found, too.
bool HoldsObjects(const Value& value) {
    if (const ValueList* list = value.List()) return std::ranges::any_of(*list, HoldsObjects);
    return value.GetKind() == Value::Kind::Reference || value.GetKind() == Value::Kind::Shared;
}

}  // namespace

BlackboardVariable::BlackboardVariable(std::string variableName, Value firstValue)
    : name(std::move(variableName)), type(VariableTypeOf(firstValue)) {
    // If the first value can't be converted even to its own variable type, it is kept as it came.
    value = Converted(firstValue, type).value_or(firstValue);
}

void BlackboardVariable::Set(const Value& newValue) {
    const std::optional<Value> converted = Converted(newValue, type);
    // The comparison follows the conversion, so a value that differs only in its kind doesn't
    // count as a change.
    if (!converted || *converted == value) return;
    value = *converted;
    // Listeners get the local copy, so one that sets the variable again doesn't alter the value
    // the others are being given.
    OnChanged.Raise(*converted);
}

VariableSet& VariableSet::operator=(const VariableSet& other) {
    std::vector<Shared<BlackboardVariable>> copies;
    for (const auto& variable : other.variables) {
        copies.push_back(MakeShared<BlackboardVariable>(variable->name, Copier().Copy(variable->value)));
        // The constructor derives the type from the present value, so a variable that accepts
        // everything but now holds 5 would turn into an Integer without this line.
        copies.back()->type = variable->type;
    }
    // The copies are complete before the old variables go, so assigning a set to itself works.
    // Listeners stay with the old variables.
    variables = std::move(copies);
    return *this;
}

Ref<BlackboardVariable> VariableSet::Find(std::string_view name) const {
    const auto found = std::ranges::find_if(variables, [&](const auto& variable) { return variable->name == name; });
    return found != variables.end() ? found->Get() : nullptr;
}

void VariableSet::Set(std::string_view name, const Value& value) {
    if (const Ref<BlackboardVariable> variable = Find(name)) return variable->Set(value);
    // Declaring a variable raises no event, as nobody can be listening to it yet.
    variables.push_back(MakeShared<BlackboardVariable>(std::string(name), value));
}

// The type is stored beside the value, because JSON doesn't distinguish 1.0 from 1.
std::string VariableSet::ToText() const {
    const auto stored = MakeShared<ValueMap>();
    for (const auto& variable : variables) {
        if (HoldsObjects(variable->value)) continue;
        stored->Set(variable->name,
                    MakeShared<ValueList>(std::initializer_list<Value>{variable->type, variable->value}));
    }
    return Json::Write(stored);
}

bool VariableSet::FromText(std::string_view text) {
    Value stored;
    try {
        stored = Json::Read(text);
    } catch (const JsonError&) {
        // Unreadable text becomes an empty value, which the check below rejects like any JSON of
        // the wrong shape.
        stored = {};
    }
    const auto isEntry = [](const ValueMap::Member& entry) {
        return entry.value.List() != nullptr && entry.value.List()->size() == 2;
    };
    // All entries are checked before the first change, so damaged text leaves the set as it was.
    // The text "{}" passes and clears everything but objects.
    if (stored.Map() == nullptr || !std::ranges::all_of(*stored.Map(), isEntry)) {
        Log::Warning("The stored variables of a blackboard are damaged and were ignored");
        return false;
    }
    std::erase_if(variables, [&](const auto& variable) {
        return stored.Map()->Find(variable->name) == nullptr && !HoldsObjects(variable->value);
    });
    for (const auto& [name, entry] : *stored.Map()) {
        // The empty value only declares the name; the next lines give it its type and value.
        if (!Find(name.View())) Set(name.View(), {});
        const Ref<BlackboardVariable> variable = Find(name.View());
        // The type must be set before the value, because `Set` converts to it: a Double stored as
        // 1 becomes 1.0 again.
        variable->type = entry.List()->front().To<Value::Kind>();
        variable->Set(entry.List()->back());
    }
    return true;
}

Value ToValue(const VariableSet& variables) {
    const auto stored = MakeShared<ValueMap>();
    for (const auto& variable : variables.All()) stored->Set(variable->Name(), variable->Get());
    return stored;
}

// Returns null on success, or else a description of what was expected.
const char* FromValue(VariableSet& variables, const Value& value) {
    if (value.Map() == nullptr) return "names with values in braces";
    variables = {};
    for (const auto& [name, first] : *value.Map()) variables.Set(name.View(), Copier().Copy(first));
    return nullptr;
}

constinit Ref<Blackboard> Blackboard::global;

void Blackboard::Describe(TypeBuilder<Blackboard>& type) {
    type.Base<Component>()
        .Field("variables", &Blackboard::variables)
        .Field("objects", &Blackboard::objects)
        .Field("isGlobal", &Blackboard::isGlobal);
}

void Blackboard::OnFilled() {
    // The map is sorted, so new names follow the declared variables in alphabetical order.
    for (const auto& [name, object] : objects) variables.Set(name, object);
}

// The first one stays global, because the profile of a visited town brings a second one.
void Blackboard::OnCreate() {
    if (isGlobal && !global) global = this;
}

}  // namespace Engine
