/*
 * Creates the component that runs the routines on first use, on an object that survives scene
 * loads.
 */
#include "core/runtime/SmartCoroutine.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

Component& SmartCoroutine::Host() {
    static Ref<Component> host;
    if (!host) {
        SceneObject& object = SceneObject::Create("SmartCoroutine");
        object.SurviveSceneLoads();
        host = &object.Add<Component>();
    }
    return *host;
}

}  // namespace Tolvar::SDK
