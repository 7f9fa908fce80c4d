/*
 * Picks at compile time the kind object that handles a field of a given C++ type. The static
 * functions of a specialisation take an untyped address, cast it back to the real type and are
 * handed to the kind as pointers. Lists, optionals, pairs and maps build on the kind of what they
 * hold, so nested types resolve step by step. A type that matches no specialisation falls back to
 * conversion through a Value.
 */
#pragma once

#include <array>
#include <concepts>

#include "engine/text/NumberText.h"
#include "engine/types/FieldKinds.h"
#include "engine/types/Type.h"

namespace Engine {

struct Bounds;
struct Cell;
struct Color;
struct Quaternion;
struct Rectangle;
struct Vec2;
struct Vec3;

extern template class PlainKind<bool>;
extern template class PlainKind<float>;
extern template class PlainKind<double>;
extern template class PlainKind<char16_t>;
extern template class PlainKind<std::string>;
extern template class PlainKind<DateTime>;
extern template class PlainKind<const Type*>;

/// The kind of fields of a C++ type M, as FieldTraits<M>::Kind.
///
/// A type stored as a single value needs two free functions: `Value ToValue(const M&)` and `const char* FromValue(M&,
/// const Value&)`, which returns null on success or a description of what it expected. A struct with several fields
/// uses Describe like a class. Other types need a specialisation here.
template<class M>
struct FieldTraits {
    static_assert(
        requires(M& field, const Value& value) { FromValue(field, value); },
        "data files can't hold fields of this type: see FieldTraits");
    static constexpr PlainKind<M> Kind{};
};

// bool and char16_t also satisfy std::integral; leaving them out sends them to PlainKind through
// the primary template. For the rest, size and sign are enough: an int16_t gives {2, true}.
template<class M>
    requires std::integral<M> && (!std::same_as<M, bool>) && (!std::same_as<M, char16_t>)
struct FieldTraits<M> {
    static constexpr IntegerKind Kind{sizeof(M), std::is_signed_v<M>};
};

template<class M>
    requires std::is_enum_v<M>
struct FieldTraits<M> {
    static constexpr MemberKind Kind{sizeof(M), &Enumeration::Of<M>};
};

template<>
struct FieldTraits<Vec2> {
    // Only declared, because Vec2 is incomplete here; the definition has to come from a source
    // file. The same holds for the structs below, down to Cell.
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Vec3> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Quaternion> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Color> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Rectangle> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Bounds> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<Cell> {
    static const NumbersKind Kind;
};

template<>
struct FieldTraits<Value> {
    static constexpr AnyKind Kind{};
};

// Describe must accept the builder of M itself. A class that merely inherits a Describe for its
// base's builder doesn't match. Of is passed as a function, so the class isn't described until the
// kind calls it.
template<class M>
    requires requires(TypeBuilder<M>& type) { M::Describe(type); }
struct FieldTraits<M> {
    static constexpr StructKind Kind{&Type::Of<M>};
};

template<class T>
struct FieldTraits<Ref<T>> {
    static bool Put(void* field, Tracked* object) {
        T* cast = dynamic_cast<T*>(object);
        // A null object also casts to null, so this tells clearing the reference from an object of
        // the wrong class, which leaves the field unchanged.
        if (cast == nullptr && object != nullptr) return false;
        *static_cast<Ref<T>*>(field) = cast;
        return true;
    }
    // T may be an interface unrelated to Tracked, so getting back to the object takes a
    // dynamic_cast.
    static Tracked* Get(const void* field) { return dynamic_cast<Tracked*>(static_cast<const Ref<T>*>(field)->Get()); }
    static constexpr ReferenceKind Kind{typeid(T), &Put, &Get, !std::is_base_of_v<Object, T>};
};

template<class T>
struct FieldTraits<Shared<T>> {
    static bool Put(void* field, Counted* object) {
        T* cast = dynamic_cast<T*>(object);
        if (cast == nullptr && object != nullptr) return false;
        *static_cast<Shared<T>*>(field) = Shared<T>(cast);
        return true;
    }
    // Converts implicitly, so T has to derive from Counted, unlike in a Ref.
    static Counted* Get(const void* field) { return static_cast<const Shared<T>*>(field)->Get(); }
    static constexpr SharedKind Kind{&Type::Of<T>, &Put, &Get};
};

/// A std::vector or another resizable contiguous container.
template<class M>
    requires requires(M& list) { list.data(), list.resize(1); } && (!std::same_as<M, std::string>)
struct FieldTraits<M> {
    using Item = typename M::value_type;
    static ListKind::Items Get(const void* field) {
        auto& list = *static_cast<const M*>(field);
        return {const_cast<Item*>(list.data()), list.size()};
    }
    // Resizing may move the items, so addresses from an earlier Get or Resize are stale
    // afterwards.
    static ListKind::Items Resize(void* field, size_t count) {
        static_cast<M*>(field)->resize(count);
        return Get(field);
    }
    static constexpr ListKind Kind{FieldTraits<Item>::Kind, sizeof(Item), &Resize, &Get};
};

template<class T, size_t N>
struct FieldTraits<std::array<T, N>> {
    static ListKind::Items Get(const void* field) {
        return {const_cast<T*>(static_cast<const std::array<T, N>*>(field)->data()), N};
    }
    // The size is fixed, so the count is ignored and callers must go by the returned size: asking
    // a std::array<float, 3> for 5 items still gives 3.
    static ListKind::Items Resize(void* field, size_t) { return Get(field); }
    static constexpr ListKind Kind{FieldTraits<T>::Kind, sizeof(T), &Resize, &Get};
};

template<class T>
struct FieldTraits<std::optional<T>> {
    // Replaces a value that is already present with a new default one, so T must be
    // default-constructible.
    static void* Make(void* field) { return &static_cast<std::optional<T>*>(field)->emplace(); }
    static void Clear(void* field) { static_cast<std::optional<T>*>(field)->reset(); }
    static const void* Get(const void* field) {
        auto& optional = *static_cast<const std::optional<T>*>(field);
        return optional ? &*optional : nullptr;
    }
    static constexpr OptionalKind Kind{FieldTraits<T>::Kind, &Make, &Clear, &Get};
};

template<class A, class B>
struct FieldTraits<std::pair<A, B>> {
    static void* Second(void* field) { return &static_cast<std::pair<A, B>*>(field)->second; }
    static constexpr PairKind Kind{FieldTraits<A>::Kind, FieldTraits<B>::Kind, &Second};
};

/// A std::map or std::unordered_map.
template<class M>
    requires requires { typename M::mapped_type; }
struct FieldTraits<M> {
    using Key = typename M::key_type;
    static void Clear(void* field) { static_cast<M*>(field)->clear(); }
    // Returns where to store the value for a key, or null if the text is no valid enum member or
    // integer for Key.
    static void* Add(void* field, std::string_view key) {
        Key typedKey{};
        if constexpr (std::same_as<Key, std::string>) {
            typedKey = key;
        } else if constexpr (std::is_enum_v<Key>) {
            const auto number = Enumeration::Of<Key>().Parse(key);
            if (!number) return nullptr;
            typedKey = static_cast<Key>(*number);
        } else {
            const auto number = ParseInteger<Key>(key);
            if (!number) return nullptr;
            typedKey = *number;
        }
        // A new key gets a default value and a repeated one yields its existing value. The address
        // stays valid while further keys are added.
        return &(*static_cast<M*>(field))[typedKey];
    }
    // Turns each key into text, the reverse of Add. That text is a temporary which lasts only for
    // the visit.
    static void Walk(const void* field, const MapKind::Visit& visit) {
        for (const auto& [key, value] : *static_cast<const M*>(field)) visit(Value(key).To<std::string>(), &value);
    }
    static constexpr MapKind Kind{FieldTraits<typename M::mapped_type>::Kind, &Clear, &Add, &Walk};
};

}  // namespace Engine
