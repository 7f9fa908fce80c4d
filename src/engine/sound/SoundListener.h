#pragma once

#include "engine/scene/Component.h"

namespace Engine {

/// The ear of the game: mostly beside the camera. Without one nothing is heard.
class SoundListener final : public Component {
public:
    static void Describe(TypeBuilder<SoundListener>& type);

    void OnViewUpdate() override;
    void OnDisable() override;
};

}  // namespace Engine
