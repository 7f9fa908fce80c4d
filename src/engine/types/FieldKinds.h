#pragma once

#include <functional>

#include "engine/types/Field.h"

namespace Engine {

class Type;

// Conversions of single values. Custom types provide the same two functions; see FieldTraits.
const char* FromValue(bool& field, const Value& value);
const char* FromValue(float& field, const Value& value);
const char* FromValue(double& field, const Value& value);
const char* FromValue(char16_t& field, const Value& value);
const char* FromValue(std::string& field, const Value& value);
const char* FromValue(DateTime& field, const Value& value);
const char* FromValue(const Type*& field, const Value& value);
Value ToValue(float field);
Value ToValue(DateTime field);
Value ToValue(const Type* field);
template<class T>
    requires std::is_arithmetic_v<T> || std::same_as<T, std::string>
Value ToValue(const T& field) {
    return field;
}

// The field kinds. Type-specific behaviour is passed to the constructors as small functions, so that the main code is
// compiled only once.

/// A single value whose type has FromValue and ToValue overloads.
template<class M>
class PlainKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override {
        if (const char* expected = FromValue(*static_cast<M*>(field), value)) context.Expect(expected);
    }
    Value Write(const void* field, FieldContext&) const override { return ToValue(*static_cast<const M*>(field)); }
    void Copy(void* to, const void* from, Copier&) const override {
        *static_cast<M*>(to) = *static_cast<const M*>(from);
    }
};

class IntegerKind final : public FieldKind {
public:
    constexpr IntegerKind(size_t byteCount, bool hasSign) : size(byteCount), isSigned(hasSign) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    size_t size;
    bool isSigned;
};

/// A member of an enumeration, by name or number.
class MemberKind final : public FieldKind {
public:
    constexpr MemberKind(size_t byteCount, const Enumeration& (*enumeration)()) : size(byteCount), of(enumeration) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    size_t size;
    const Enumeration& (*of)();
};

/// A struct that is a row of floats or ints, stored as a list: [0, 2.5, 1]. A colour can also be "#ff8000" or, with its
/// opacity, "#ff800080".
class NumbersKind final : public FieldKind {
public:
    constexpr explicit NumbersKind(std::span<const Field> rowParts, bool isOfColor = false)
        : parts(rowParts), isColor(isOfColor) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
    std::span<const Field> Parts() const override { return parts; }

private:
    std::span<const Field> parts;
    bool isColor;
};

/// A struct that describes itself.
class StructKind final : public FieldKind {
public:
    constexpr explicit StructKind(const Type& (*structType)()) : type(structType) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
    std::span<const Field> Parts() const override;

private:
    const Type& (*type)();
};

/// A Value field, which accepts anything.
class AnyKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;
};

/// A Ref to an asset, a scene object, a component or an interface, stored as the text by which the context finds it.
class ReferenceKind final : public FieldKind {
public:
    /// Assigns `object` to the field. Returns false if it is of the wrong class.
    using Put = bool (*)(void* field, Tracked* object);
    using Get = Tracked* (*)(const void* field);

    constexpr ReferenceKind(const std::type_info& type, Put putObject, Get getObject, bool isMaybeCounted)
        : wantedClass(&type), put(putObject), get(getObject), mayBeCounted(isMaybeCounted) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const std::type_info* wantedClass;
    Put put;
    Get get;
    bool mayBeCounted;
};

/// A Shared object, stored by its fields. A subclass of the declared class also stores its name as "type".
class SharedKind final : public FieldKind {
public:
    using Put = bool (*)(void* field, Counted* object);
    using Get = Counted* (*)(const void* field);

    constexpr SharedKind(const Type& (*declaredType)(), Put putObject, Get getObject)
        : declared(declaredType), put(putObject), get(getObject) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const Type& (*declared)();
    Put put;
    Get get;
};

/// A contiguous container, such as std::vector or std::array.
class ListKind final : public FieldKind {
public:
    struct Items {
        void* first;
        size_t count;
    };
    /// New items are default-constructed. An array keeps its length.
    using Resize = Items (*)(void* list, size_t count);
    using Get = Items (*)(const void* list);

    constexpr ListKind(const FieldKind& itemKind, size_t sizeOfItem, Resize resizeList, Get getItems)
        : kind(itemKind), itemSize(sizeOfItem), resize(resizeList), get(getItems) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    void* At(Items items, size_t place) const { return static_cast<char*>(items.first) + place * itemSize; }

    const FieldKind& kind;
    size_t itemSize;
    Resize resize;
    Get get;
};

/// A std::optional; an empty one is stored as null.
class OptionalKind final : public FieldKind {
public:
    using Make = void* (*)(void* optional);
    using Get = const void* (*)(const void* optional);

    constexpr OptionalKind(const FieldKind& valueKind, Make makeValue, void (*clearIt)(void*), Get getValue)
        : kind(valueKind), make(makeValue), clear(clearIt), get(getValue) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const FieldKind& kind;
    Make make;
    void (*clear)(void*);
    Get get;
};

/// A std::pair, stored as a list of two.
class PairKind final : public FieldKind {
public:
    using GetSecond = void* (*)(void* pair);

    constexpr PairKind(const FieldKind& firstKind, const FieldKind& secondKind, GetSecond getSecond)
        : first(firstKind), second(secondKind), getSecond(getSecond) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const FieldKind& first;
    const FieldKind& second;
    GetSecond getSecond;
};

/// A map whose keys are texts, whole numbers or members of an enumeration.
class MapKind final : public FieldKind {
public:
    using Clear = void (*)(void* map);
    /// Returns the value for `key`, creating it if necessary, or null if the string isn't a valid key.
    using Add = void* (*)(void* map, std::string_view key);
    using Visit = std::function<void(std::string_view key, const void* value)>;
    using Walk = void (*)(const void* map, const Visit& visit);

    constexpr MapKind(const FieldKind& valueKind, Clear clearMap, Add addKey, Walk walkMap)
        : kind(valueKind), clear(clearMap), add(addKey), walk(walkMap) {}
    void Read(void* field, const Value& value, FieldContext& context) const override;
    Value Write(const void* field, FieldContext& context) const override;
    void Copy(void* to, const void* from, Copier& copier) const override;

private:
    const FieldKind& kind;
    Clear clear;
    Add add;
    Walk walk;
};

}  // namespace Engine
