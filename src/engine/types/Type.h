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

/// What the engine knows of a class at run time: its stored name, its base, how to make one, its fields, operations and
/// properties. Written once per class as `static void Describe(TypeBuilder<T>&)`; data files, saves, copies, bindings
/// and tools all read it from here. A class without a description counts as its nearest described base.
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
    /// A class from the lists of registered ones, by its stored name, or by the last part of that if no other class has
    /// the same; null when unknown.
    static const Type* Find(std::string_view storedName);
    /// All registered ones, in the order of the lists.
    static const std::vector<const Type*>& All();
    /// Puts a class on the list: data files can name it from now on.
    template<class T>
    static void Register() {
        Register(Of<T>());
    }

    const std::string& Name() const { return name; }
    /// The last part of the stored name.
    std::string_view ShortName() const;
    const Type* Base() const { return base; }
    bool IsAbstract() const { return make == nullptr; }
    /// Whether it is the other class or derives from it.
    bool Is(const Type& other) const;
    /// The registered classes that can be made and are this one or derive from it, in registered order.
    std::vector<const Type*> ConcreteHeirs() const;

    /// A new object with its defaults; null for an abstract class, or one that is Counted.
    Object* Make() const;
    /// The same for Counted ones.
    Shared<Counted> MakeCounted() const;

    // Members by name: the class's own ones and all inherited, which come first.

    std::span<const Field> Fields() const { return fields; }
    /// Also a part of one: "color.a".
    std::optional<Field> FindField(std::string_view path) const;
    std::span<const Operation> Operations() const { return operations; }
    /// Null when there is none, as below.
    const Operation* FindOperation(std::string_view operationName) const;
    std::span<const Property> Properties() const { return properties; }
    const Property* FindProperty(std::string_view propertyName) const;
    /// A named value that all objects of the class share; none when there is none.
    const Value& Constant(std::string_view constantName) const;
    const Value& OwnConstant(std::string_view constantName) const;

    /// Components of lower numbers are created, started and updated first.
    int Order() const { return order; }
    /// The per-frame and other hooks that the class overrides, as bits of Component::Hook.
    unsigned Hooks() const { return hooks; }
    /// Components that an object gets along with this one.
    const std::vector<const Type*>& Companions() const { return companions; }
    /// The living components of exactly this class, in no order.
    const std::vector<Component*>& Living() const { return living; }
    /// All classes that ever had a component, in order of first use.
    static const std::vector<const Type*>& WithComponents();

    /// The object as another class or interface, null if it is none: remembered per class, so far cheaper than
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

/// The object as another class or interface, none if it isn't one.
template<class T, class U>
Ref<T> Cast(const Ref<U>& ref) {
    return Type::Cast<T>(ref.Get());
}

}  // namespace Engine

// The templates that fill a Type: they need it complete.
#include "engine/types/TypeBuilder.h"
