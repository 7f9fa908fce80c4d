#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Loads further scenes along with its own.
class SceneAddLoader final : public Component {
public:
    struct LoadInfo {
        static void Describe(TypeBuilder<LoadInfo>& type);

        std::string Name;
        bool IsAsync = false;
        bool AutoUnload = false;  // unloads the scene when this component is destroyed
    };

    static void Describe(TypeBuilder<SceneAddLoader>& type);

    std::vector<LoadInfo> Scenes;

    void OnCreate() override;
    void OnDestroy() override;
};

}  // namespace Tolvar::SDK
