/*
 * Registers the navigation components with the type system, so that their Describe functions have
 * a single place of registration.
 */
#include "engine/navigation/Types.h"

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/NavSurface.h"

namespace Engine {

void RegisterNavigationTypes() {
    Type::Register<NavAgent>();
    Type::Register<NavObstacle>();
    Type::Register<NavSurface>();
}

}  // namespace Engine
