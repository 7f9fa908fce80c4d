#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class ScrollView;
}

namespace Tolvar::SDK {

/// Makes an object in a scroll view smaller as it comes near the left or right edge of the view.
class ScrollbarEdgeScaling final : public Component {
public:
    static void Describe(TypeBuilder<ScrollbarEdgeScaling>& type);

    void OnCreate() override;
    /// Updates every frame, because the layout can move the object without any scrolling.
    void OnLateUpdate() override;

private:
    Ref<ScrollView> owner;   // if null, the enclosing scroll view
    Vec2 edge{0, 10};        // distances from the edge at which the scale is 0 and full
    Vec2 scalingAxes{1, 1};  // how much each axis shrinks
    Vec3 initScale;
};

}  // namespace Tolvar::SDK
