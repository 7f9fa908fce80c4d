/*
 * Requests each listed scene that can't be found when the component is created, and on destruction
 * unloads the loaded ones that are marked for it.
 */
#include "core/config/SceneAddLoader.h"

#include "engine/scene/Scene.h"
#include "engine/scene/SceneLoad.h"

namespace Tolvar::SDK {

void SceneAddLoader::LoadInfo::Describe(TypeBuilder<LoadInfo>& type) {
    type.Field("Name", &LoadInfo::Name).Field("IsAsync", &LoadInfo::IsAsync).Field("AutoUnload", &LoadInfo::AutoUnload);
}

void SceneAddLoader::Describe(TypeBuilder<SceneAddLoader>& type) {
    type.Name("Tolvar.SDK.SceneAddLoader").Base<Component>().Field("Scenes", &SceneAddLoader::Scenes);
}

void SceneAddLoader::OnCreate() {
    for (const LoadInfo& info : Scenes) {
        if (Engine::Scenes::Find(info.Name)) continue;
        if (info.IsAsync) {
            Engine::Scenes::LoadInBackground(info.Name);
        } else {
            Engine::Scenes::Load(info.Name);
        }
    }
}

void SceneAddLoader::OnDestroy() {
    for (const LoadInfo& info : Scenes) {
        // Looked up again by name, since OnCreate keeps no reference. A marked scene is therefore
        // unloaded even if it was there before OnCreate, but not if it is still loading.
        const Ref<Scene> scene = Engine::Scenes::Find(info.Name);
        if (info.AutoUnload && scene && scene->IsLoaded()) Engine::Scenes::Unload(*scene);
    }
}

}  // namespace Tolvar::SDK
