#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/objects/Object.h"
#include "engine/types/Field.h"
#include "engine/types/Operation.h"

namespace Engine {

class Component;

/// Run-time information about a class: its stored name, base, factory, fields, operations and properties. Each class
/// supplies it in `static void Describe(TypeBuilder<T>&)`; data files, saves, copies, bindings and tools all read it
/// from here. A class without a description uses that of its nearest described base.
class Type {
public:
    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

    /// The type of a C++ class, described at its first use.
    template<class T>
    static const Type& Of();
    /// The exact type of an object.
    static const Type& Of(const Object& object) { return object.GetType(); }
    static const Type& Of(const Tracked& object) { return OfClass(typeid(object)); }
    static const Type& OfClass(const std::type_info& info) { return Entry(info); }
    /// Finds a registered class by its stored name, or by the last part of it if that is unique. Returns null if
    /// unknown.
    static const Type* Find(std::string_view storedName);
    /// Returns all registered classes in order of registration.
    static const std::vector<const Type*>& All();
    /// Registers a class, so that data files can name it.
    template<class T>
    static void Register() {
        Register(Of<T>());
    }

    const std::string& Name() const { return name; }
    /// The last part of the stored name.
    std::string_view ShortName() const;
    const Type* Base() const { return base; }
    bool IsAbstract() const { return make == nullptr; }
    /// Returns whether this class is `other` or derives from it.
    bool Is(const Type& other) const;
    /// Returns this class and its subclasses that are registered and can be instantiated, in order of registration.
    std::vector<const Type*> ConcreteHeirs() const;

    /// Creates a default-constructed object. Returns null for an abstract or Counted class.
    Object* Make() const;
    /// Creates a default-constructed instance of a Counted class.
    Shared<Counted> MakeCounted() const;

    // Returns all fields, inherited ones first.

    std::span<const Field> Fields() const { return fields; }
    /// Finds a field by name, or a nested field by a path such as "color.a".
    std::optional<Field> FindField(std::string_view path) const;
    std::span<const Operation> Operations() const { return operations; }
    /// This and FindProperty return null if the name is unknown.
    const Operation* FindOperation(std::string_view operationName) const;
    std::span<const Property> Properties() const { return properties; }
    const Property* FindProperty(std::string_view propertyName) const;
    /// Returns a named per-class constant, or a none value if it isn't defined.
    const Value& Constant(std::string_view constantName) const;
    const Value& OwnConstant(std::string_view constantName) const;

    /// Components of lower numbers are created, started and updated first.
    int Order() const { return order; }
    /// The per-frame and other hooks that the class overrides, as bits of Component::Hook.
    unsigned Hooks() const { return hooks; }
    /// Returns the components that are added automatically with this one.
    const std::vector<const Type*>& Companions() const { return companions; }
    /// The living components of exactly this class, in no order.
    const std::vector<Component*>& Living() const { return living; }
    /// Returns all component classes that have been instantiated, in order of first use.
    static const std::vector<const Type*>& WithComponents();

    /// Casts to a class or interface, or returns null. Results are cached per class, so it is much faster than
    /// dynamic_cast.
    template<class T>
    static T* Cast(Object* object);

private:
    template<class T>
    friend class TypeBuilder;
    friend class Object;
    friend class Component;
    friend class Lifecycle;
    friend class SceneObject;

    static constexpr std::ptrdiff_t Unrelated = PTRDIFF_MIN;
    struct Relation {
        const void* target;
        std::ptrdiff_t offset;  // from the Object to the other class, or Unrelated
    };

    explicit Type(const std::type_info& info);
    template<class T>
    static const Type& Described();
    static Type& Entry(const std::type_info& info);
    static void Register(const Type& type);
    void AddLiving(Component* component) const;

    void Inherit(const Type& newBase, std::ptrdiff_t offset = 0);
    void AddField(const char* fieldName, const FieldKind& kind, std::ptrdiff_t offset);
    void Add(const Operation& operation);
    void Add(const Property& property);

    template<class T>
    static inline char Key;

    std::string name;
    const Type* base = nullptr;
    Tracked* (*make)() = nullptr;
    bool isObject = false;  // or else Counted or a struct
    std::vector<Field> fields;
    std::vector<Operation> operations;
    std::vector<Property> properties;
    std::vector<std::pair<std::string_view, Value>> constants;
    int order = 0;
    unsigned hooks = 0;
    std::vector<const Type*> companions;
    mutable std::vector<Component*> living;
    mutable std::vector<Relation> relations;
    mutable bool hadComponents = false;
};

template<class T>
T* Type::Cast(Object* object) {
    if (object == nullptr) return nullptr;
    if constexpr (std::is_same_v<T, Object>) return object;
    const Type& type = object->GetType();
    for (const Relation& relation : type.relations) {
        if (relation.target != &Key<T>) continue;
        if (relation.offset == Unrelated) return nullptr;
        return reinterpret_cast<T*>(reinterpret_cast<char*>(object) + relation.offset);
    }
    T* cast = dynamic_cast<T*>(object);
    type.relations.push_back(
        {&Key<T>, cast != nullptr ? reinterpret_cast<char*>(cast) - reinterpret_cast<char*>(object) : Unrelated});
    return cast;
}

/// Casts a Ref to another class or interface. Returns none if the object isn't one.
template<class T, class U>
Ref<T> Cast(const Ref<U>& ref) {
    return Type::Cast<T>(ref.Get());
}

}  // namespace Engine

// Included last, because these templates need the complete Type.
#include "engine/types/TypeBuilder.h"
