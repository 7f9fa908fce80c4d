#pragma once

#include <string>
#include <vector>

#include "engine/types/FieldTraits.h"

namespace Engine {

/// A call that a designer wired up: { "target": "#shop", "operation": "Open", "argument": 5 }.
struct DesignerCall {
    static void Describe(TypeBuilder<DesignerCall>& type);

    /// Hands the fixed argument over, or else the value given.
    void Run(const Value& value) const;

    bool operator==(const DesignerCall&) const = default;

    Ref<Object> target;
    std::string operation;
    Value argument;
};

/// What designers want to happen when a button is pressed, a condition turns or a clip comes to a certain frame. Each
/// call stands for itself: one that fails is logged, and the next one runs.
class DesignerEvent : public std::vector<DesignerCall> {
public:
    using vector::vector;

    void Raise(const Value& value = {}) const;
};

/// Reports operations that the target doesn't have, and finds the objects that are meant by arguments.
class DesignerCallKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
};

template<>
struct FieldTraits<DesignerCall> {
    static constexpr DesignerCallKind Kind{};
};

}  // namespace Engine
