#pragma once

#include <cstring>
#include <string_view>
#include <typeinfo>

#include "engine/values/Value.h"

namespace Engine {

class Object;

/// A pointer to some method or field of an object's class, kept without its type.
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

/// What can be read by its name: the answer of a method, or a field such as an observable.
struct Property {
    std::string_view name;
    MemberPointer member;
    Value (*read)(Tracked& owner, const MemberPointer& member);

    Value Read(Tracked& owner) const { return read(owner, member); }
};

/// An operation together with the object that has it: the one asked, or the first fitting component of a scene object.
struct BoundOperation {
    static BoundOperation Find(Object* target, std::string_view name);

    explicit operator bool() const { return operation != nullptr; }
    void Call(const Value& argument = {}) const;

    Object* owner = nullptr;
    const Operation* operation = nullptr;
};

}  // namespace Engine
