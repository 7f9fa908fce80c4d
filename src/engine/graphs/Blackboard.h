#pragma once

#include <map>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {

/// A named value that reports its changes. Its type is that of its first value: bool, whole number, number or string.
/// A variable that starts with any other value accepts everything.
class BlackboardVariable final : public Counted {
public:
    BlackboardVariable(std::string variableName, Value firstValue);

    /// Raised with the new value after it has changed.
    Event<const Value&> OnChanged;

    const std::string& Name() const { return name; }
    const Value& Get() const { return value; }
    /// Converts `newValue` to the variable's type and stores it. A value that can't be converted is ignored.
    void Set(const Value& newValue);

private:
    friend class VariableSet;

    std::string name;
    Value value;
    Value::Kind type;  // None accepts everything
};

/// Variables in order of declaration. Content files write them as `{"name": value}`. A copy has variables of its own.
class VariableSet {
public:
    VariableSet() = default;
    VariableSet(const VariableSet& other) { *this = other; }
    VariableSet& operator=(const VariableSet& other);

    Ref<BlackboardVariable> Find(std::string_view name) const;
    /// Sets a variable, declaring it if it doesn't exist.
    void Set(std::string_view name, const Value& value);
    const std::vector<Shared<BlackboardVariable>>& All() const { return variables; }

    /// Returns the names, types and values as JSON; "{}" if there are none. Objects are left out.
    std::string ToText() const;
    /// Replaces the variables with those in `text`. Variables that occur in both keep their listeners, and those that
    /// hold objects are kept. Returns false, changing nothing, if the text is damaged.
    bool FromText(std::string_view text);

private:
    std::vector<Shared<BlackboardVariable>> variables;
};

Value ToValue(const VariableSet& variables);
const char* FromValue(VariableSet& variables, const Value& value);

/// Variables that outlive the runs of graphs. A graph reaches them by listing their names as `external`.
class Blackboard : public Component {
public:
    static void Describe(TypeBuilder<Blackboard>& type);

    /// Returns the blackboard whose `isGlobal` field is set. Every graph can use its variables.
    static Ref<Blackboard> Global() { return global; }

    VariableSet& Variables() { return variables; }
    const VariableSet& Variables() const { return variables; }

    /// Overrides of these two must call the base.
    void OnFilled() override;
    void OnCreate() override;

private:
    static constinit Ref<Blackboard> global;

    VariableSet variables;
    std::map<std::string, Ref<Object>> objects;  // further variables, whose values are references
    bool isGlobal = false;
};

}  // namespace Engine
