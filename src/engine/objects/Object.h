#pragma once

#include <string>

#include "engine/objects/Ref.h"
#include "engine/objects/Shared.h"

namespace Engine {

class Type;
template<class T>
class TypeBuilder;

/// The base of everything with a single owner: scene objects, components, assets, records and entities.
class Object : public Tracked {
public:
    const Type& GetType() const;

    /// A component returns the name of its scene object.
    virtual const std::string& Name() const { return name; }
    virtual void SetName(std::string newName) { name = std::move(newName); }
    /// "name (type)", as logs and lists of objects show it.
    std::string ToString() const;

    /// Destroys the object. Every Ref to it becomes none at once; the memory is freed at the end of the frame.
    virtual void DestroyNow() { DieAndBeFreed(); }

private:
    friend class Type;

    std::string name;
    mutable const Type* type = nullptr;
};

}  // namespace Engine
