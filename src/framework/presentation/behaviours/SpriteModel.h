#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// A convex solid, such as a van, whose faces are the sprites below this object. It hides the faces that point away
/// from the main camera, so the solid can turn freely. A face is seen when looking along its object's forward axis.
class SpriteModel final : public Component {
public:
    static void Describe(TypeBuilder<SpriteModel>& type);

    void OnCreate() override;
    void OnViewUpdate() override;

private:
    std::vector<Ref<SpriteView>> faces;
    Vec3 lastLook;  // The direction of view in local space for which the faces were chosen.
};

}  // namespace Tolvar::SDK
