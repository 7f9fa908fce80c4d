#pragma once

#include "engine/types/Type.h"
#include "engine/values/ValueList.h"

namespace Engine {

class Graph;

/// Converts a value for a variable or a value output. Unlike the stored form of a field, it keeps references to
/// objects, also inside lists.
template<class T>
Value ToGraphValue(const T& value) {
    if constexpr (requires { value.data(), value.capacity(); } && !std::is_same_v<T, std::string>) {
        auto list = MakeShared<ValueList>();
        for (const auto& item : value) list->push_back(ToGraphValue(item));
        return list;
    } else {
        return Detail::Box(value);
    }
}

/// The part of a GraphParameter that doesn't depend on its type: the variable or value output that it is bound to.
class GraphBinding {
public:
    /// Returns whether the value comes from a variable or from another node.
    bool IsBound() const { return !source.empty(); }
    /// Returns "$variable" or "@node.Output", or an empty string for a fixed value.
    const std::string& Source() const { return source; }

protected:
    Value Fetch() const;
    void Store(const Value& value) const;

private:
    friend class GraphParameterKind;

    std::string source;
    Ref<Graph> graph;
};

/// An input of a node or task. In a file it is a fixed value, "$variable" or "@node.Output".
template<class T>
class GraphParameter : public GraphBinding {
public:
    GraphParameter() = default;
    GraphParameter(T fixedValue) : fixed(std::move(fixedValue)) {}

    /// Returns the present value. An empty variable or a destroyed object gives T's default.
    T Get() const {
        if (!IsBound()) return fixed;
        const Value value = Fetch();
        if (value.IsNone() || (value.GetKind() == Value::Kind::Reference && value.Target() == nullptr)) return T{};
        if constexpr (ValueType<T> && !IsObjectHolder<T>) {
            return value.To<T>();
        } else {
            T converted{};
            FieldContext context;
            const FieldContext::Step step(context, Source());
            FieldTraits<T>::Kind.Read(&converted, value, context);
            return converted;
        }
    }
    /// Writes to the bound variable, or replaces the fixed value.
    void Set(T value) {
        if (IsBound()) return Store(ToGraphValue(value));
        fixed = std::move(value);
    }

private:
    friend struct FieldTraits<GraphParameter>;

    T fixed{};
};

/// Reads, writes and copies GraphParameter fields.
class GraphParameterKind final : public FieldKind {
public:
    using FixedPart = void* (*)(const void* field);
    constexpr GraphParameterKind(const FieldKind& kindOfValue, FixedPart getFixed)
        : kind(kindOfValue), fixed(getFixed) {}

    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const FieldKind& kind;
    FixedPart fixed;
};

template<class T>
struct FieldTraits<GraphParameter<T>> {
    static void* Fixed(const void* field) {
        return const_cast<T*>(&static_cast<const GraphParameter<T>*>(field)->fixed);
    }
    static constexpr GraphParameterKind Kind{FieldTraits<T>::Kind, &Fixed};
};

}  // namespace Engine
