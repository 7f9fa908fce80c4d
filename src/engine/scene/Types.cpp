/*
 * Registers the scene's object and component classes with the type system.
 */
#include "engine/scene/Types.h"

#include "engine/scene/SceneObject.h"

namespace Engine {

void RegisterSceneTypes() {
    Type::Register<SceneObject>();
    Type::Register<Component>();
}

}  // namespace Engine
