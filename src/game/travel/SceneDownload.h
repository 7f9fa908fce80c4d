#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class DeliverableDownloader;
}

namespace Game {

using namespace Engine;

/// Holds a trip until the delivered content of its destination is on the device. It asks the player before a download
/// from the network, and shows the progress.
class SceneDownload final : public Component {
public:
    static void Describe(TypeBuilder<SceneDownload>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    RoutineRef<> OnLoadBegin(const std::string& scene) { return Start(Download(scene)); }
    Routine<> Download(std::string scene);
};

}  // namespace Game
