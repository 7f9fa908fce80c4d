/*
 * Finds an object's type from its dynamic class on first request, caches it, and builds the
 * display text from it.
 */
#include "engine/objects/Object.h"

#include "engine/types/Type.h"

namespace Engine {

const Type& Object::GetType() const {
    if (type == nullptr) type = &Type::OfClass(typeid(*this));
    return *type;
}

std::string Object::ToString() const { return Name() + " (" + std::string(GetType().ShortName()) + ")"; }

}  // namespace Engine
