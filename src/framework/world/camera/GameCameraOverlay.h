#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Makes the camera on its object draw right after the game camera, on top of its picture and with the same view.
class GameCameraOverlay final : public Component {
public:
    static void Describe(TypeBuilder<GameCameraOverlay>& type);

    void OnStart() override;
    void OnViewUpdate() override;
};

/// Makes the camera on its object sort sprites along its view, as an orthographic camera does, and removes itself.
class FakeOrthoCamera final : public Component {
public:
    static void Describe(TypeBuilder<FakeOrthoCamera>& type);

    void OnCreate() override;
};

}  // namespace Tolvar::SDK
