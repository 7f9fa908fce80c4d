#pragma once

#include <cstring>
#include <string_view>
#include <typeinfo>

#include "engine/values/Value.h"

namespace Engine {

class Object;

/// A type-erased pointer to a method or field.
class MemberPointer {
public:
    template<class M>
    explicit MemberPointer(M Tracked::* member) {
        static_assert(sizeof(member) <= sizeof(bytes));
        std::memcpy(bytes, &member, sizeof(member));
    }
    template<class M>
    M Tracked::* As() const {
        M Tracked::* member;
        std::memcpy(&member, bytes, sizeof(member));
        return member;
    }

private:
    char bytes[16] = {};
};

/// A method that can be called by its name, with one value or none.
struct Operation {
    std::string_view name;
    MemberPointer method;
    void (*call)(Tracked& owner, const MemberPointer& method, const Value& argument);
    const std::type_info* takesObject = nullptr;  // the class, when its argument is an object

    void Call(Tracked& owner, const Value& argument = {}) const { call(owner, method, argument); }
};

/// A value that can be read by name: a method's result, or a field such as an observable.
struct Property {
    std::string_view name;
    MemberPointer member;
    Value (*read)(Tracked& owner, const MemberPointer& member);

    Value Read(Tracked& owner) const { return read(owner, member); }
};

/// An operation and the object to call it on: the target itself, or the first component of a scene object that has it.
struct BoundOperation {
    static BoundOperation Find(Object* target, std::string_view name);

    explicit operator bool() const { return operation != nullptr; }
    void Call(const Value& argument = {}) const;

    Object* owner = nullptr;
    const Operation* operation = nullptr;
};

}  // namespace Engine
