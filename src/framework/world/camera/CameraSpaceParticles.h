#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Keeps its object, usually ambient particles, at the point of the ground that the game camera looks at.
class CameraSpaceParticles final : public Component {
public:
    static void Describe(TypeBuilder<CameraSpaceParticles>& type);

    void OnViewUpdate() override;
};

}  // namespace Tolvar::SDK
