#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// Tints a particle effect and scales it to suit the camera's zoom.
class ColoringParticle final : public Component {
public:
    static void Describe(TypeBuilder<ColoringParticle>& type);

    void SetColor(Color color);

private:
    std::vector<Ref<Particles>> particles;
};

}  // namespace Tolvar::SDK
