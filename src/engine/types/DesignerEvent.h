#pragma once

#include <string>
#include <vector>

#include "engine/types/FieldTraits.h"

namespace Engine {

/// A call configured in content: { "target": "#shop", "operation": "Open", "argument": 5 }.
struct DesignerCall {
    static void Describe(TypeBuilder<DesignerCall>& type);

    /// Calls the operation with the configured argument, or with `value` if there is none.
    void Run(const Value& value) const;

    bool operator==(const DesignerCall&) const = default;

    Ref<Object> target;
    std::string operation;
    Value argument;
};

/// A list of calls configured in content, run for example when a button is pressed. A failing call is logged and the
/// remaining ones still run.
class DesignerEvent : public std::vector<DesignerCall> {
public:
    using vector::vector;

    void Raise(const Value& value = {}) const;
};

/// Reads a DesignerCall, reporting unknown operations and resolving object arguments.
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
