#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Particles;
}

namespace Tolvar::SDK {

/// Gives an effect the colour of what it belongs to, and a size that suits the zoom.
class ColoringParticle final : public Component {
public:
    static void Describe(TypeBuilder<ColoringParticle>& type);

    void SetColor(Color color);

private:
    std::vector<Ref<Particles>> particles;
};

}  // namespace Tolvar::SDK
