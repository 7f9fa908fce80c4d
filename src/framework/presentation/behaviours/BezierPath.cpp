/*
 * Serves world positions from a list of node objects, filling the list from the object's children
 * if none were set.
 */
#include "presentation/behaviours/BezierPath.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void BezierPath::Describe(TypeBuilder<BezierPath>& type) {
    type.Name("Tolvar.SDK.BezierPath").Base<Component>().Field("Nodes", &BezierPath::nodes);
}

// A negative index wraps to a huge size_t, so at() throws for it as for one past the end.
Vec3 BezierPath::Item(int index) const { return nodes.at(static_cast<size_t>(index))->Position(); }

void BezierPath::OnFilled() {
    if (nodes.empty()) nodes.assign(GetObject().Children().begin(), GetObject().Children().end());
}

}  // namespace Tolvar::SDK
