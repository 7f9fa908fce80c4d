#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Activates its object only while certain scenes are loaded, or only while they aren't.
class SceneDependantObject final : public Component {
public:
    static void Describe(TypeBuilder<SceneDependantObject>& type);

    enum class ShowMode { AllLoaded, AnyLoaded, NoneLoaded };

    void Check();

    void OnStart() override { Start(Watch()); }

private:
    Routine<> Watch();

    ShowMode mode = ShowMode::AnyLoaded;
    float delay = 0;  // The seconds before the first check. 0 waits one frame, and a negative value doesn't wait.
    std::vector<std::string> scenes;
};

}  // namespace Tolvar::SDK
