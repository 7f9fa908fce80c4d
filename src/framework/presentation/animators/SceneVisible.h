#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// After each scene load, shows its object if the scene `sceneName` is loaded and hides it otherwise.
class SceneVisible final : public Component {
public:
    static void Describe(TypeBuilder<SceneVisible>& type);

    void Switch();

    void OnCreate() override;

private:
    void OnSceneLoaded();

    std::string sceneName = "main";
};

}  // namespace Tolvar::SDK
