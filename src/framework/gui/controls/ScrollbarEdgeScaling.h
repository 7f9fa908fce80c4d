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
    /// Not only when it is scrolled: its row may place it anew.
    void OnLateUpdate() override;

private:
    Ref<ScrollView> owner;   // none: the one above
    Vec2 edge{0, 10};        // how far from the edge nothing is left of it, and how far its own size
    Vec2 scalingAxes{1, 1};  // how much each axis shrinks
    Vec3 initScale;
};

}  // namespace Tolvar::SDK
