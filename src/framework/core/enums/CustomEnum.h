#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// A declared member of a CustomEnum. It converts to its value.
struct EnumMember {
    /// Declares a member whose value equals its name.
    constexpr explicit EnumMember(std::string_view nameAndValue) : name(nameAndValue), value(nameAndValue) {}
    constexpr EnumMember(std::string_view memberName, std::string_view text) : name(memberName), value(text) {}

    constexpr operator std::string_view() const { return value; }
    constexpr bool operator==(std::string_view text) const { return value == text; }

    std::string_view name, value;
};

/// An open enumeration of strings: a variable may also hold a value that no member declares. Variables compare by
/// value, and data files store the value.
///
/// `Self` declares its members as `static constexpr EnumMember` constants and lists them in a static array `Members`.
template<class Self>
class CustomEnum {
public:
    CustomEnum() = default;
    CustomEnum(EnumMember member) : value(member.value) {}
    explicit CustomEnum(std::string text) : value(std::move(text)) {}

    const std::string& Value() const { return value; }
    const std::string& ToString() const { return value; }
    operator std::string_view() const { return value; }
    /// Returns the name of the member with this value, or an empty string if there is none.
    std::string_view TypeName() const {
        const auto found = std::ranges::find(Self::Members, std::string_view(value), &EnumMember::value);
        return found != std::end(Self::Members) ? found->name : std::string_view();
    }
    /// Returns the member called `name`, or null.
    static const EnumMember* Find(std::string_view name) {
        const auto found = std::ranges::find(Self::Members, name, &EnumMember::name);
        return found != std::end(Self::Members) ? &*found : nullptr;
    }

    friend bool operator==(const Self& a, const Self& b) { return a.value == b.value; }
    friend bool operator==(const Self& a, const EnumMember& b) { return a.value == b.value; }
    friend bool operator==(const Self& a, std::string_view b) { return a.value == b; }
    friend auto operator<=>(const Self& a, const Self& b) { return a.value <=> b.value; }

    friend Engine::Value ToValue(const Self& field) { return field.value; }
    friend const char* FromValue(Self& field, const Engine::Value& stored) {
        if (stored.GetKind() != Engine::Value::Kind::Text) return "a text";
        field.value = stored.Text();
        return nullptr;
    }

private:
    std::string value;
};

}  // namespace Tolvar::SDK
