#pragma once

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// The field kind for item-and-count structs that content writes as one string: "items#coin 100", or "items#axe".
class ItemTextKind final : public FieldKind {
public:
    constexpr explicit ItemTextKind(const Type& (*structType)()) : type(structType) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
    std::span<const Field> Parts() const override;

private:
    const Type& (*type)();
};

}  // namespace Tolvar::SDK
