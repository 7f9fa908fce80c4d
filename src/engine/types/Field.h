#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Value.h"

namespace Engine {

class Copier;
class Object;
class Type;

/// What reading and writing fields needs from around them: whom a reference means, and who hears of mistakes. The asset
/// store, the builder of scenes and saves each have their own.
class FieldContext {
public:
    virtual ~FieldContext() = default;

    /// What a text refers to: "views/bakery", "atlas/town#bakery", or "#ok/label" inside the same file. Null when there
    /// is none.
    virtual Object* Find(std::string_view reference, const Type& wanted);
    /// The text by which Find gives the object again; empty when there is none. Here: the id of an asset.
    virtual std::string NameOf(const Object& object);
    /// Told of each value that doesn't fit: where it stands ("components[2].size") and what belongs there ("a number").
    /// Here: a warning in the log.
    virtual void Report(const std::string& path, std::string_view expected);

    void Expect(std::string_view expected) { Report(Path(), expected); }
    std::string Path() const;

    /// While it exists, reports name this field or place of a list.
    class Step {
    public:
        Step(FieldContext& context, std::string_view field) : Step(context, field, 0) {}
        Step(FieldContext& context, size_t place) : Step(context, {}, place) {}
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;
        ~Step() { owner.last = before; }

    private:
        friend class FieldContext;

        Step(FieldContext& context, std::string_view stepField, size_t stepPlace)
            : owner(context), before(context.last), field(stepField), place(stepPlace) {
            context.last = this;
        }

        FieldContext& owner;
        const Step* before;
        std::string_view field;
        size_t place;
    };

private:
    friend class SharedKind;

    const Step* last = nullptr;
    std::vector<const Tracked*> beingWritten;  // whoever comes again inside itself would never end
};

class Field;
template<class M>
struct FieldTraits;

/// How fields of one C++ type are read, written and copied. FieldTraits says which kind a type has.
class FieldKind {
public:
    /// Fills the field. What doesn't fit is reported to the context and leaves the field as it was.
    virtual void Read(void* field, const Value& value, FieldContext& context) const = 0;
    virtual Value Write(const void* field, FieldContext& context) const = 0;
    virtual void Copy(void* to, const void* from, Copier& copier) const = 0;
    /// The named parts of a point, a colour or a described struct.
    virtual std::span<const Field> Parts() const { return {}; }

protected:
    constexpr FieldKind() = default;
    ~FieldKind() = default;
};

/// A field of a described class or struct: its stored name, its kind, and where it is.
class Field {
public:
    constexpr Field(std::string_view fieldName, const FieldKind& fieldKind, std::ptrdiff_t fieldOffset)
        : name(fieldName), kind(&fieldKind), offset(fieldOffset) {}

    std::string_view Name() const { return name; }
    const FieldKind& Kind() const { return *kind; }
    std::ptrdiff_t Offset() const { return offset; }

    /// Fields of objects count from their Tracked, fields of structs from the struct itself.
    void* In(void* start) const { return static_cast<char*>(start) + offset; }
    const void* In(const void* start) const { return static_cast<const char*>(start) + offset; }

    /// One of several by its name, or a part of it: "color.a".
    static std::optional<Field> Find(std::span<const Field> fields, std::string_view path);

    // All fields of one object or struct.

    static void ReadAll(std::span<const Field> fields, void* start, const ValueMap& stored, FieldContext& context);
    static Shared<ValueMap> WriteAll(std::span<const Field> fields, const void* start, FieldContext& context);
    static void CopyAll(std::span<const Field> fields, void* to, const void* from, Copier& copier) {
        for (const Field& field : fields) field.kind->Copy(field.In(to), field.In(from), copier);
    }

private:
    std::string_view name;
    const FieldKind* kind;
    std::ptrdiff_t offset;
};

}  // namespace Engine
