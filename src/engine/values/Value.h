#pragma once

#include <limits>
#include <optional>

#include "engine/objects/Shared.h"
#include "engine/time/DateTime.h"
#include "engine/types/Enumeration.h"
#include "engine/values/ShortText.h"

namespace Engine {

class ValueList;
class ValueMap;

template<class T>
inline constexpr bool IsObjectHolder = false;
template<class T>
inline constexpr bool IsObjectHolder<Ref<T>> = true;
template<class T>
inline constexpr bool IsObjectHolder<Shared<T>> = true;

/// What a Value converts to.
template<class T>
concept ValueType = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                    std::is_same_v<T, DateTime> || std::is_same_v<T, class Value> || IsObjectHolder<T>;

/// A dynamically typed value of 24 bytes, used by data files, saves, operations and bindings. Numbers and short strings
/// need no allocation. Copies share the same list, map or counted object.
class Value {
public:
    enum class Kind : uint8_t {
        None,
        Bool,
        Integer,
        Unsigned,  // whole numbers of types without a sign
        Float,
        Double,
        Character,  // of 16 bits
        Time,
        Member,  // of an enumeration, with its class
        Text,
        Reference,  // a non-owning reference
        Shared,     // a counted object other than a list or map
        List,
        Map
    };

    Value() : integer(0), kind(Kind::None) {}
    Value(std::nullptr_t) : Value() {}
    template<class T>
        requires std::is_arithmetic_v<T>
    Value(T value);
    template<class E>
        requires std::is_enum_v<E>
    Value(E value) : member{static_cast<int64_t>(value), &Enumeration::Of<E>()}, kind(Kind::Member) {}
    Value(DateTime value) : time(value), kind(Kind::Time) {}
    Value(ShortText value) : text(std::move(value)), kind(Kind::Text) {}
    Value(std::string_view value) : text(value), kind(Kind::Text) {}
    Value(const std::string& value) : text(value), kind(Kind::Text) {}
    Value(const char* value) : text(value), kind(Kind::Text) {}
    template<class T>
    Value(const Ref<T>& object);
    template<class T>
    Value(const Shared<T>& object) : Value(static_cast<Counted*>(object.Get()), KindOfShared<T>()) {}
    Value(const Value& other);
    Value(Value&& other) noexcept { TakeFrom(other); }
    Value& operator=(Value other) noexcept {
        Drop();
        TakeFrom(other);
        return *this;
    }
    ~Value() { Drop(); }

    Kind GetKind() const { return kind; }
    bool IsNone() const { return kind == Kind::None; }
    bool IsNumber() const { return kind >= Kind::Integer && kind <= Kind::Double; }
    /// Returns the value if it is a whole number; nothing for 2.5 or a non-number.
    std::optional<int64_t> Whole() const;
    /// Returns the string, or an empty one for other kinds.
    std::string_view Text() const { return kind == Kind::Text ? text.View() : std::string_view(); }
    /// Return the list or map, or null for other kinds.
    ValueList* List() const;
    ValueMap* Map() const;
    /// The object that it refers to or holds; null when there is none or it has died.
    Tracked* Target() const;

    /// Converts the value: 2.5 to int is 2, "7" is 7, true to string is "True", and "Open" or 1 can become a State. A
    /// failed conversion returns nothing and is logged, except for none and for a list converted to a number.
    template<ValueType T>
    std::optional<T> TryTo() const;
    /// Converts like TryTo, but returns `otherwise` on failure.
    template<ValueType T>
    T To(T otherwise = T()) const {
        std::optional<T> converted = TryTo<T>();
        return converted ? *std::move(converted) : std::move(otherwise);
    }

    /// Values are equal if their kinds and contents are. Lists and maps are compared deeply.
    friend bool operator==(const Value& a, const Value& b);

private:
    friend class Copier;
    friend class Json;

    struct EnumerationMember {
        int64_t number;
        const Enumeration* of;
    };

    Value(Counted* object, Kind kindOfObject);
    template<class T>
    static constexpr Kind KindOfShared() {
        return std::is_base_of_v<ValueMap, T> ? Kind::Map : std::is_base_of_v<ValueList, T> ? Kind::List : Kind::Shared;
    }

    bool HasMemory() const { return kind >= Kind::Text; }
    void TakeFrom(Value& other) {
        std::memcpy(static_cast<void*>(this), &other, sizeof(Value));
        other.kind = Kind::None;
    }
    void Drop() {
        if (HasMemory()) Free();
    }
    void Free();

    template<class T>
    bool TakeObject(Ref<T>& object) const {
        object = dynamic_cast<T*>(Target());
        return static_cast<bool>(object);
    }
    template<class T>
    bool TakeObject(Shared<T>& object) const {
        if (kind >= Kind::Shared) object = Shared<T>(dynamic_cast<T*>(Target()));
        return static_cast<bool>(object);
    }
    template<class T>
    std::optional<T> Check(std::optional<T> converted, std::string_view wanted) const;
    std::optional<int64_t> Rounded() const;
    std::optional<bool> ToBool() const;
    std::optional<int64_t> ToInteger(int64_t least, int64_t most) const;
    std::optional<uint64_t> ToUnsigned() const;
    std::optional<double> ToDouble() const;
    std::optional<char16_t> ToCharacter() const;
    std::optional<DateTime> ToTime() const;
    std::optional<int64_t> ToMember(const Enumeration& of) const;
    std::optional<std::string> ToText() const;

    union {
        bool flag;
        int64_t integer;
        uint64_t natural;
        float single;
        double number;
        char16_t character;
        DateTime time;
        EnumerationMember member;
        ShortText text;
        Ref<Tracked>* reference;
        Shared<Counted> shared;
    };
    Kind kind;
};

template<class T>
    requires std::is_arithmetic_v<T>
Value::Value(T value) {
    if constexpr (std::is_same_v<T, bool>) {
        flag = value, kind = Kind::Bool;
    } else if constexpr (std::is_same_v<T, char> || std::is_same_v<T, char16_t>) {
        character = value, kind = Kind::Character;
    } else if constexpr (std::is_same_v<T, float>) {
        single = value, kind = Kind::Float;
    } else if constexpr (std::is_same_v<T, double>) {
        number = value, kind = Kind::Double;
    } else if constexpr (std::is_signed_v<T>) {
        integer = value, kind = Kind::Integer;
    } else {
        natural = value, kind = Kind::Unsigned;
    }
}

template<class T>
Value::Value(const Ref<T>& object) : kind(Kind::Reference) {
    if constexpr (std::is_base_of_v<Tracked, T>) {
        reference = new Ref<Tracked>(object);
    } else {
        reference = new Ref<Tracked>(dynamic_cast<Tracked*>(object.Get()));
    }
}

template<ValueType T>
std::optional<T> Value::TryTo() const {
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_same_v<T, bool>) {
        return ToBool();
    } else if constexpr (std::is_same_v<T, char16_t>) {
        return ToCharacter();
    } else if constexpr (std::is_same_v<T, uint64_t>) {
        return ToUnsigned();
    } else if constexpr (std::is_integral_v<T>) {
        const auto whole = ToInteger(std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
        return whole ? std::optional(static_cast<T>(*whole)) : std::nullopt;
    } else if constexpr (std::is_floating_point_v<T>) {
        const auto converted = ToDouble();
        return converted ? std::optional(static_cast<T>(*converted)) : std::nullopt;
    } else if constexpr (std::is_enum_v<T>) {
        const auto converted = ToMember(Enumeration::Of<T>());
        return converted ? std::optional(static_cast<T>(*converted)) : std::nullopt;
    } else if constexpr (std::is_same_v<T, DateTime>) {
        return ToTime();
    } else if constexpr (std::is_same_v<T, std::string>) {
        return ToText();
    } else {
        T object;
        return TakeObject(object) ? std::optional(std::move(object)) : std::nullopt;
    }
}

}  // namespace Engine
