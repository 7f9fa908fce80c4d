#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Darkens the edges of the whole screen while something is shown to the player. The panel beside it does the fading.
class GUIVignette final : public Component {
public:
    static void Describe(TypeBuilder<GUIVignette>& type);

    // The first one there is; speeds are in alpha per second.

    static void Show(float speed) { SetVisible(true, speed); }
    static void Hide(float speed) { SetVisible(false, speed); }

    void OnCreate() override;

private:
    static void SetVisible(bool isVisible, float speed);

    static constinit Ref<GUIVignette> main;
};

}  // namespace Tolvar::SDK
