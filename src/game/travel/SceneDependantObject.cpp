/*
 * Counts how many of the listed scenes are loaded, after the delay and again at each load or
 * unload, and switches its object on or off by that count.
 */
#include "game/travel/SceneDependantObject.h"

#include <algorithm>

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void SceneDependantObject::Describe(TypeBuilder<SceneDependantObject>& type) {
    type.Name("Tolvar.SDK.SceneDependantObject")
        .Base<Component>()
        .Field("mode", &SceneDependantObject::mode)
        .Field("delay", &SceneDependantObject::delay)
        .Field("scenes", &SceneDependantObject::scenes);
}

Routine<> SceneDependantObject::Watch() {
    if (delay >= 0) co_await Seconds(delay);
    Scenes::OnLoaded.Add<&SceneDependantObject::Check>(this);
    Scenes::OnUnloaded.Add<&SceneDependantObject::Check>(this);
    Check();
}

void SceneDependantObject::Check() {
    const auto loaded = std::ranges::count_if(scenes, [](const std::string& name) {
        const Ref<Scene> scene = Scenes::Find(name);
        return scene && scene->IsLoaded();
    });
    // With two scenes listed and one loaded, AnyLoaded activates the object, while AllLoaded (1 ==
    // 2) and NoneLoaded (1 == 0) don't. An empty list counts both as all loaded and as none
    // loaded.
    GetObject().SetActive(mode == ShowMode::AllLoaded   ? loaded == std::ssize(scenes)
                          : mode == ShowMode::AnyLoaded ? loaded > 0
                                                        : loaded == 0);
}

}  // namespace Tolvar::SDK
