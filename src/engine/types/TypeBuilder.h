#pragma once

#include <bit>
#include <tuple>

#include "engine/types/FieldTraits.h"

namespace Engine {

namespace Detail {

template<class F>
struct Signature;
template<class R, class... A>
struct Signature<R(A...)> {
    using Arguments = std::tuple<A...>;
};
template<class R, class... A>
struct Signature<R(A...) const> : Signature<R(A...)> {};

template<class T>
inline constexpr const std::type_info* TakenObject = std::is_base_of_v<Tracked, T> ? &typeid(T) : nullptr;
template<class T>
inline constexpr const std::type_info* TakenObject<T*> = &typeid(T);
template<class T>
inline constexpr const std::type_info* TakenObject<Ref<T>> = &typeid(T);

/// Converts a Value to an operation's argument. An object that is taken by reference must exist.
template<class A>
decltype(auto) Unbox(const Value& value) {
    using Plain = std::remove_cvref_t<A>;
    if constexpr (std::is_pointer_v<Plain>) {
        return value.To<Ref<std::remove_pointer_t<Plain>>>().Get();
    } else if constexpr (std::is_base_of_v<Tracked, Plain>) {
        return *value.To<Ref<Plain>>();
    } else if constexpr (std::is_same_v<Plain, std::string_view>) {
        return value.To<std::string>();
    } else if constexpr (ValueType<Plain>) {
        return value.To<Plain>();
    } else {
        FieldContext context;
        Plain unboxed{};
        FieldTraits<Plain>::Kind.Read(&unboxed, value, context);
        return unboxed;
    }
}

template<class T>
Value Box(const T& value) {
    if constexpr (std::is_base_of_v<Tracked, T>) {
        return Ref(const_cast<T*>(&value));
    } else if constexpr (std::is_constructible_v<Value, const T&>) {
        return value;
    } else if constexpr (std::is_pointer_v<T>) {
        return Ref(value);
    } else {
        FieldContext context;
        return FieldTraits<T>::Kind.Write(&value, context);
    }
}

// Instantiated per signature rather than per method, because there are hundreds of `void()` methods.
template<class F>
void Call(Tracked& owner, const MemberPointer& method, const Value& argument) {
    using Arguments = typename Signature<F>::Arguments;
    static_assert(std::tuple_size_v<Arguments> <= 1, "an operation takes one value at most");
    if constexpr (std::tuple_size_v<Arguments> == 0) {
        (owner.*method.As<F>())();
    } else {
        (owner.*method.As<F>())(Unbox<std::tuple_element_t<0, Arguments>>(argument));
    }
}

template<class F>
Operation MakeOperation(std::string_view name, F Tracked::* method) {
    using Arguments = typename Signature<F>::Arguments;
    Operation operation{name, MemberPointer(method), &Call<F>};
    if constexpr (std::tuple_size_v<Arguments> == 1) {
        operation.takesObject = TakenObject<std::remove_cvref_t<std::tuple_element_t<0, Arguments>>>;
    }
    return operation;
}

template<class M>
Value Read(Tracked& owner, const MemberPointer& member) {
    if constexpr (std::is_function_v<M>) {
        return Box((owner.*member.As<M>())());
    } else {
        return Box(owner.*member.As<M>());
    }
}

}  // namespace Detail

/// Fills a Type while its class describes itself.
template<class T>
class TypeBuilder {
    static constexpr bool IsObject = std::is_base_of_v<Tracked, T>;
    // The base that field offsets are relative to.
    using Start = std::conditional_t<IsObject, Tracked, T>;

public:
    explicit TypeBuilder(Type& target) : type(target) {}

    /// Sets the name used in data files. The default is the dotted C++ name ("Tolvar.SDK.World.Area").
    TypeBuilder& Name(const char* storedName) {
        type.name = storedName;
        return *this;
    }
    /// Inherits the description of the base class.
    template<class B>
    TypeBuilder& Base() {
        static_assert(std::is_base_of_v<B, T>);
        type.Inherit(Type::Of<B>(), IsObject ? 0 : PlaceOf(std::bit_cast<char B::*>(std::ptrdiff_t{0})));
        return *this;
    }
    TypeBuilder& Order(int number) {
        type.order = number;
        return *this;
    }
    /// Declares a component that is added automatically with this one.
    template<class C>
    TypeBuilder& Companion() {
        type.companions.push_back(&Type::Of<C>());
        return *this;
    }
    /// Declares a field for content files, saves, copies and bindings. See FieldTraits for the supported types.
    template<class C, class M>
    [[gnu::always_inline]] TypeBuilder& Field(const char* name, M C::* member) {
        type.AddField(name, FieldTraits<M>::Kind, PlaceOf(member));
        return *this;
    }
    /// Declares a method with at most one argument that designer events, clips and scripts can call by name.
    template<class C, class F>
    TypeBuilder& Operation(const char* name, F C::* method) {
        type.Add(Detail::MakeOperation(name, static_cast<F Tracked::*>(static_cast<F T::*>(method))));
        return *this;
    }
    /// Declares a value that bindings can read by name: a method without arguments, or a field such as an observable.
    template<class C, class M>
    TypeBuilder& Property(const char* name, M C::* member) {
        const auto own = static_cast<M Tracked::*>(static_cast<M T::*>(member));
        type.Add(Engine::Property{name, MemberPointer(own), &Detail::Read<M>});
        return *this;
    }
    /// Declares a per-class constant, which subclasses may override.
    TypeBuilder& Constant(std::string_view name, Value value) {
        type.constants.emplace_back(name, std::move(value));
        return *this;
    }

private:
    template<class C, class M>
    static std::ptrdiff_t PlaceOf(M C::* member) {
        return __builtin_bit_cast(std::ptrdiff_t, static_cast<M Start::*>(static_cast<M T::*>(member)));
    }

    Type& type;
};

namespace Detail {

template<class B>
const Type& DescribedBase(void (*)(TypeBuilder<B>&)) {
    return Type::Of<B>();
}

}  // namespace Detail

template<class T>
const Type& Type::Of() {
    static const Type& type = Described<T>();
    return type;
}

template<class T>
[[gnu::noinline, gnu::cold]] const Type& Type::Described() {
    Type& made = Entry(typeid(T));
    made.isObject = std::is_base_of_v<Object, T>;
    constexpr bool canBeMade = std::is_default_constructible_v<T> && !std::is_abstract_v<T>;
    if constexpr (canBeMade && (std::is_base_of_v<Object, T> || std::is_base_of_v<Counted, T>)) {
        made.make = []() -> Tracked* { return new T; };
    }
    if constexpr (requires { T::template OverriddenHooks<T>(); }) made.hooks = T::template OverriddenHooks<T>();
    if constexpr (requires(TypeBuilder<T>& builder) { T::Describe(builder); }) {
        TypeBuilder<T> builder(made);
        T::Describe(builder);
    } else if constexpr (requires { Detail::DescribedBase(&T::Describe); }) {
        made.Inherit(Detail::DescribedBase(&T::Describe));
    }
    return made;
}

}  // namespace Engine
