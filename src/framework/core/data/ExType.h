#pragma once

#include <cmath>
#include <span>
#include <string_view>

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

namespace ExSystemObject {
/// Converts the value. If that fails, it returns a default T, or a new object if T is a Shared.
template<ValueType T>
T CastNew(const Value& value) {
    T converted = value.To<T>();
    if constexpr (IsObjectHolder<T>) {
        using Target = std::remove_pointer_t<decltype(converted.Get())>;
        if constexpr (std::same_as<T, Shared<Target>>) return converted ? converted : MakeShared<Target>();
    }
    return converted;
}
}  // namespace ExSystemObject

namespace ExGeneric {
/// Returns whether the difference, in single precision, is at most `delta`.
inline bool IsEqual(double a, double b, double delta = 1e-10) { return std::abs(static_cast<float>(b - a)) <= delta; }
}  // namespace ExGeneric

namespace ExType {
/// Returns the nearest abstract class that all types derive from, else their nearest common class, else null.
const Type* GetParentType(std::span<const Type* const> types);
/// Returns the object's name without a trailing "(Clone)".
std::string_view GetPrefabName(const Object& object);
}  // namespace ExType

}  // namespace Tolvar::SDK
