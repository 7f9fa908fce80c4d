#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Darkens the edges of the screen while something is presented to the player. The panel on the same object does the
/// fading.
class GUIVignette final : public Component {
public:
    static void Describe(TypeBuilder<GUIVignette>& type);

    // These act on the first existing vignette. Speeds are in alpha per second.

    static void Show(float speed) { SetVisible(true, speed); }
    static void Hide(float speed) { SetVisible(false, speed); }

    void OnCreate() override;

private:
    static void SetVisible(bool isVisible, float speed);

    static constinit Ref<GUIVignette> main;
};

}  // namespace Tolvar::SDK
