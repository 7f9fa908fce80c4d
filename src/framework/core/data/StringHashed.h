#pragma once

#include <string>

#include "core/Core.h"
#include "engine/text/NameHash.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// A name together with its hash, by which animations and categories are found.
class StringHashed {
public:
    StringHashed() = default;
    StringHashed(std::string text) : value(std::move(text)), hash(NameHash(value)) {}
    StringHashed(const char* text) : StringHashed(std::string(text)) {}

    const std::string& Value() const { return value; }
    int32_t Hash() const { return hash; }
    bool IsDefined() const { return !value.empty(); }

    friend bool operator==(const StringHashed& a, const StringHashed& b) { return a.hash == b.hash; }

private:
    std::string value;
    int32_t hash = NameHash("");
};

/// Data files store it as a string.
inline const char* FromValue(StringHashed& text, const Engine::Value& value) {
    if (!value.IsNone() && value.GetKind() != Engine::Value::Kind::Text) return "a name";
    text = std::string(value.Text());
    return nullptr;
}
inline Engine::Value ToValue(const StringHashed& text) { return text.Value(); }

}  // namespace Tolvar::SDK
