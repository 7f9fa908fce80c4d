/*
 * Resolves an operation name to an object that has it. The target goes before its components, and
 * the first match wins.
 */
#include "engine/types/Operation.h"

#include "engine/scene/SceneObject.h"

namespace Engine {

BoundOperation BoundOperation::Find(Object* target, std::string_view name) {
    if (target == nullptr) return {};
    if (const Operation* own = target->GetType().FindOperation(name)) return {target, own};
    if (const auto* object = Type::Cast<SceneObject>(target)) {
        for (Component* component : object->Components()) {
            if (const BoundOperation found = Find(component, name)) return found;
        }
    }
    return {};
}

// Dereferences both pointers, so test the result of Find before calling.
void BoundOperation::Call(const Value& argument) const { operation->Call(*owner, argument); }

}  // namespace Engine
