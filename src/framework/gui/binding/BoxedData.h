#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// Carries a value that Value can't hold itself, such as a colour, an action or a struct.
class IBoxedData : public Counted {
public:
    virtual bool Equals(const IBoxedData& other) const = 0;
};

template<class T>
class BoxedData final : public IBoxedData {
public:
    explicit BoxedData(T boxed) : data(std::move(boxed)) {}

    bool Equals(const IBoxedData& other) const override {
        if constexpr (std::equality_comparable<T>) {
            const auto* same = dynamic_cast<const BoxedData*>(&other);
            return same != nullptr && same->data == data;
        } else {
            return this == &other;
        }
    }

    const T data;
};

/// Converts any value to a Value. An empty or dead reference becomes none.
template<class T>
Value BoxData(const T& data) {
    if constexpr (IsObjectHolder<T>) {
        return data ? Value(data) : Value();
    } else if constexpr (ValueType<T>) {
        return data;
    } else {
        return MakeShared<BoxedData<T>>(data);
    }
}

/// The inverse of BoxData. Returns nothing if `value` holds another type; only numbers are converted to each other.
template<class T>
std::optional<T> UnboxData(const Value& value) {
    if constexpr (std::is_same_v<T, Value>) {
        return value;
    } else if constexpr (IsObjectHolder<T>) {
        return value.IsNone() ? T() : value.TryTo<T>();
    } else if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
        return value.IsNumber() ? value.TryTo<T>() : std::nullopt;
    } else if constexpr (ValueType<T>) {
        return value.GetKind() == Value(T()).GetKind() ? value.TryTo<T>() : std::nullopt;
    } else {
        const auto* boxed = dynamic_cast<const BoxedData<T>*>(value.Target());
        return boxed != nullptr ? std::optional<T>(boxed->data) : std::nullopt;
    }
}

/// Compares two results of BoxData: objects by identity, everything else by value.
inline bool IsSameData(const Value& a, const Value& b) {
    const auto* first = dynamic_cast<const IBoxedData*>(a.Target());
    const auto* second = dynamic_cast<const IBoxedData*>(b.Target());
    return first != nullptr && second != nullptr ? first->Equals(*second) : a == b;
}

}  // namespace Tolvar::SDK
