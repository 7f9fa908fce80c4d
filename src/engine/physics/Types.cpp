/*
 * Registers the concrete shapes and the contact reporter; the abstract base isn't registered
 * itself.
 */
#include "engine/physics/Types.h"

#include "engine/physics/Contacts.h"

namespace Engine {

void RegisterPhysicsTypes() {
    Type::Register<BoxShape>();
    Type::Register<SphereShape>();
    Type::Register<CapsuleShape>();
    Type::Register<Contacts>();
}

}  // namespace Engine
