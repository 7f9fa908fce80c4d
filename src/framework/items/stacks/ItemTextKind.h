#pragma once

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// A struct of an item and its count, which designers write as one text: "items#coin 100", or "items#axe" for one.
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
