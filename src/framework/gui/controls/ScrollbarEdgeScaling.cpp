/*
 * Measures in each late update how far the object's origin lies from the nearer side of the view,
 * and shrinks the scale stored in OnCreate to match.
 */
#include "gui/controls/ScrollbarEdgeScaling.h"

#include "engine/canvas/widgets/ScrollView.h"

namespace Tolvar::SDK {

void ScrollbarEdgeScaling::Describe(TypeBuilder<ScrollbarEdgeScaling>& type) {
    type.Name("ScrollbarEdgeScaling")
        .Base<Component>()
        .Field("Owner", &ScrollbarEdgeScaling::owner)
        .Field("Edge", &ScrollbarEdgeScaling::edge)
        .Field("ScalingAxes", &ScrollbarEdgeScaling::scalingAxes);
}

void ScrollbarEdgeScaling::OnCreate() {
    if (!owner) owner = GetObject().FindAbove<ScrollView>();
    initScale = GetObject().LocalScale();
}

void ScrollbarEdgeScaling::OnLateUpdate() {
    if (!owner) return;
    const Rect& view = owner->View();
    const float x = view.GetObject().ToLocal().Point(GetObject().ToWorld().Point({})).x;
    const float distance = view.Size().x * 0.5f - std::abs(x - view.Area().Center().x);
    // The share of the scale to lose: with edge (0, 10), a distance of 4 gives 0.6, which leaves
    // 0.4 of the scale. If the range is empty, it jumps between 0 and 1, which avoids dividing by
    // zero.
    const float share = edge.y > edge.x ? Clamp01((edge.y - distance) / (edge.y - edge.x)) : distance < edge.y;
    const Vec2 lost{Clamp01(scalingAxes.x * share), Clamp01(scalingAxes.y * share)};
    const Vec3 scale{initScale.x * (1 - lost.x), initScale.y * (1 - lost.y), 1};
    if (scale != GetObject().LocalScale()) GetObject().SetLocalScale(scale);
}

}  // namespace Tolvar::SDK
