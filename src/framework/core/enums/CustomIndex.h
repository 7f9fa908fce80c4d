#pragma once

#include <string>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// A designer's choice among named values of type `T`, such as implementations of an interface. Data files store the
/// name.
///
/// `Self` offers the choices through a static function `Members()` that returns a range of (name, value) pairs.
template<class Self, class T>
class CustomIndex {
public:
    std::string key;

    /// Returns the first member whose name is exactly `key`, or an empty value.
    T Get() const {
        for (const auto& [name, value] : Self::Members()) {
            if (key == name) return value;
        }
        return T();
    }

    friend bool operator==(const Self& a, const Self& b) { return a.key == b.key; }
    friend Value ToValue(const Self& field) { return field.key; }
    friend const char* FromValue(Self& field, const Value& stored) {
        if (stored.GetKind() != Value::Kind::Text) return "a name";
        field.key = stored.Text();
        return nullptr;
    }
};

}  // namespace Tolvar::SDK
