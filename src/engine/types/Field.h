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

/// Resolves references and receives errors while fields are read or written. Assets, scenes and saves each have their
/// own implementation.
class FieldContext {
public:
    virtual ~FieldContext() = default;

    /// Resolves a reference such as "views/bakery", "atlas/town#bakery" or, within the same file, "#ok/label". Returns
    /// null if it isn't found.
    virtual Object* Find(std::string_view reference, const Type& wanted);
    /// Returns the reference that Find resolves to `object`, or an empty string. The default handles asset ids.
    virtual std::string NameOf(const Object& object);
    /// Reports an invalid value with its path ("components[2].size") and what was expected ("a number"). The default
    /// logs a warning.
    virtual void Report(const std::string& path, std::string_view expected);

    void Expect(std::string_view expected) { Report(Path(), expected); }
    std::string Path() const;

    /// Appends a field name or list index to the reported path for as long as it exists.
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
    std::vector<const Tracked*> beingWritten;  // detects cycles while writing
};

class Field;
template<class M>
struct FieldTraits;

/// How fields of one C++ type are read, written and copied. FieldTraits says which kind a type has.
class FieldKind {
public:
    /// Fills the field. An invalid value is reported to the context and leaves the field unchanged.
    virtual void Read(void* field, const Value& value, FieldContext& context) const = 0;
    virtual Value Write(const void* field, FieldContext& context) const = 0;
    virtual void Copy(void* to, const void* from, Copier& copier) const = 0;
    /// Returns the named members of a vector, colour or described struct.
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

    /// Returns the field's address. `start` is the Tracked base of an object, or the address of a struct.
    void* In(void* start) const { return static_cast<char*>(start) + offset; }
    const void* In(const void* start) const { return static_cast<const char*>(start) + offset; }

    /// Finds a field by name, or a nested field by a path such as "color.a".
    static std::optional<Field> Find(std::span<const Field> fields, std::string_view path);

    // Read, write or copy all fields of one object or struct.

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
