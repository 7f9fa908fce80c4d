/*
 * Spreads one size over the physics shapes, navigation obstacles and nested editables below a root
 * object. ApplyToChildren hands each of them to the matching ApplySize or to its own SetSize, and
 * GotChildren tells whether there is anything to resize. An editable that calls ApplyToChildren
 * from its SetSize must pass itself as `exclude`, or it could be called again without end.
 */
#include "core/extensions/IEditableBounds.h"

#include <algorithm>

#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Shape.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void IEditableBounds::ApplySize(Shape& shape, const SizeInfo& info) {
    const Vec3 size = info.LocalSize();
    if (auto* box = Type::Cast<BoxShape>(&shape)) {
        box->SetSize(size);
    } else if (auto* capsule = Type::Cast<CapsuleShape>(&shape)) {
        capsule->SetHeight(size.y);
        capsule->SetRadius(std::hypot(size.x, size.z));
    } else if (auto* sphere = Type::Cast<SphereShape>(&shape)) {
        sphere->SetRadius(size.Length());
    }
    // `info.Center` is the middle of the base, so a height of 3 lifts the shape's centre by 1.5.
    // Other kinds of shape keep their size and are only moved.
    shape.SetCenter(info.Center + Up * (size.y / 2));
}

void IEditableBounds::ApplySize(NavObstacle& obstacle, const SizeInfo& info) {
    Vec3 size = info.LocalSize();
    // The minimum is applied before the lift is computed, so even a flat area gets an obstacle
    // that stands on its base, from 0 to 0.1.
    size.y = std::max(size.y, 0.1f);
    obstacle.SetBox(info.Center + Up * (size.y / 2), size);
}

void IEditableBounds::ApplyToChildren(const SizeInfo& info, const IEditableBounds* exclude) {
    for (const Ref<Shape>& shape : info.Root->FindAllBelow<Shape>(Search::All)) ApplySize(*shape, info);
    for (const Ref<NavObstacle>& obstacle : info.Root->FindAllBelow<NavObstacle>(Search::All)) {
        ApplySize(*obstacle, info);
    }
    for (const Ref<IEditableBounds>& editable : info.Root->FindAllBelow<IEditableBounds>(Search::All)) {
        if (editable && editable.Get() != exclude) editable->SetSize(info);
    }
}

bool IEditableBounds::GotChildren(const SceneObject& root, const IEditableBounds* exclude) {
    // `exclude` matters only for editables; a single shape or obstacle is enough for true.
    return root.FindBelow<Shape>() || root.FindBelow<NavObstacle>() ||
           std::ranges::any_of(root.FindAllBelow<IEditableBounds>(Search::All),
                               [&](const Ref<IEditableBounds>& editable) { return editable.Get() != exclude; });
}

}  // namespace Tolvar::SDK
