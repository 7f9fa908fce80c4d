/*
 * Sets its own object active or inactive by looking up a scene by name, through a delayed call
 * after each scene load.
 */
#include "presentation/animators/SceneVisible.h"

#include "core/runtime/Delay.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

void SceneVisible::Describe(TypeBuilder<SceneVisible>& type) {
    type.Base<Component>().Field("sceneName", &SceneVisible::sceneName).Operation("Switch", &SceneVisible::Switch);
}

// Subscribes on creation and not on enabling, because Switch may deactivate this very object.
void SceneVisible::OnCreate() { Scenes::OnLoaded.Add<&SceneVisible::OnSceneLoaded>(this); }

void SceneVisible::OnSceneLoaded() { Delay::Call(Action<>(Bind<&SceneVisible::Switch>(this))); }

void SceneVisible::Switch() {
    const Ref<Scene> scene = Scenes::Find(sceneName);
    GetObject().SetActive(scene && scene->IsLoaded());
}

}  // namespace Tolvar::SDK
