/*
 * Wraps a text key so that data can hold it in place of the text. Text and Get look the key up
 * through Language on every call, while FromValue and ToValue convert it from and to data values.
 */
#pragma once

#include <string>

#include "core/localisation/Language.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// A text of designer data, held as its key in the language tables.
class StringLocale {
public:
    StringLocale() = default;
    StringLocale(std::string key) : tag(std::move(key)) {}
    StringLocale(const char* key) : tag(key) {}

    const std::string& Tag() const { return tag; }
    bool IsAssigned() const { return !tag.empty(); }
    const std::string& Text() const { return Language::Get(tag); }
    std::string Get(std::span<const std::string> values) const { return Language::Get(tag, values); }
    std::string Get(std::initializer_list<std::string> values) const { return Language::Get(tag, values); }

    // Compares keys, so two keys with the same wording are unequal.
    bool operator==(const StringLocale&) const = default;

private:
    std::string tag;
};

/// Data files store the key.
inline const char* FromValue(StringLocale& text, const Engine::Value& value) {
    // None passes as well as text. Any other kind returns what was expected and leaves the target
    // unchanged.
    if (!value.IsNone() && value.GetKind() != Engine::Value::Kind::Text) return "the key of a text";
    text = std::string(value.Text());
    return nullptr;
}
inline Engine::Value ToValue(const StringLocale& text) { return text.Tag(); }

}  // namespace Tolvar::SDK
