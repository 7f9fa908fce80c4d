#pragma once

#include "core/Core.h"
#include "engine/canvas/Label.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// A debugging aid. It shows the game camera's state in a label, and logs it if the pointer's ground point can't be
/// computed, which it tests once a second.
class GameCameraLogger final : public Component {
public:
    static void Describe(TypeBuilder<GameCameraLogger>& type);

    /// Returns the camera's state in eight lines, or an empty string without a game camera.
    static std::string Report();

    void OnUpdate() override;

private:
    Ref<Label> label;
    double timeout = 0;  // seconds since the last test
};

}  // namespace Tolvar::SDK
