#pragma once

#include "engine/scene/Component.h"

namespace Engine {

/// Marks the object from which sound is heard, usually the camera. Without a listener nothing is audible.
class SoundListener final : public Component {
public:
    static void Describe(TypeBuilder<SoundListener>& type);

    void OnViewUpdate() override;
    void OnDisable() override;
};

}  // namespace Engine
