#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/objects/Object.h"

namespace Engine {

class Component;

/// What the engine knows of a class at run time: its stored name, its base, how to make one, its fields, operations and
/// properties. Written once per class as `static void Describe(TypeBuilder<T>&)`; data files, saves, copies, bindings
/// and tools all read it from here.
class Type {
public:
    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

    /// The type of a C++ class, described at its first use.
    template<class T>
    static const Type& Of();
    /// The exact type of an object.
    static const Type& Of(const Object& object) { return object.GetType(); }
    /// A class from the lists of registered ones, by its stored name; null when unknown.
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
    bool IsAbstract() const { return create == nullptr; }
    /// Whether it is the other class or derives from it.
    bool Is(const Type& other) const;
    /// The registered classes that can be made and are this one or derive from it, in registered order.
    std::vector<const Type*> ConcreteHeirs() const;

    /// A new object with its defaults; null for an abstract class.
    Object* Make() const;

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
    static void Register(const Type& type);
    void AddLiving(Component* component) const;
    static const Type& OfUnknown(const Object& object);

    template<class T>
    static inline char Key;

    std::string name;
    const std::type_info* info;
    const Type* base = nullptr;
    void* (*create)() = nullptr;
    Object* (*asObject)(void*) = nullptr;
    int order = 0;
    unsigned hooks = 0;
    std::vector<const Type*> companions;
    mutable std::vector<Component*> living;
    mutable std::vector<Relation> relations;
    mutable bool hadComponents = false;
};

/// Fills a Type while its class describes itself.
template<class T>
class TypeBuilder {
public:
    explicit TypeBuilder(Type& target) : type(target) {}

    /// The name in data files, where it differs from the C++ name with points ("Tolvar.SDK.World.Area").
    TypeBuilder& Name(std::string storedName) {
        type.name = std::move(storedName);
        return *this;
    }
    template<class B>
    TypeBuilder& Base() {
        static_assert(std::is_base_of_v<B, T>);
        type.base = &Type::Of<B>();
        if (type.order == 0) type.order = type.base->Order();
        return *this;
    }
    TypeBuilder& Order(int number) {
        type.order = number;
        return *this;
    }
    /// Another component that comes along when this one is added.
    template<class C>
    TypeBuilder& Companion() {
        type.companions.push_back(&Type::Of<C>());
        return *this;
    }

private:
    Type& type;
};

template<class T>
const Type& Type::Of() {
    static const Type& type = *[] {
        auto* made = new Type(typeid(T));
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
            made->create = [] { return static_cast<void*>(new T); };
        }
        if constexpr (std::is_base_of_v<Object, T>) {
            made->asObject = [](void* exact) { return static_cast<Object*>(static_cast<T*>(exact)); };
        }
        if constexpr (requires { T::template OverriddenHooks<T>(); }) made->hooks = T::template OverriddenHooks<T>();
        if constexpr (requires(TypeBuilder<T>& builder) { T::Describe(builder); }) {
            TypeBuilder<T> builder(*made);
            T::Describe(builder);
        }
        return made;
    }();
    return type;
}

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
