/*
 * Relates a place's rectangle to world space and to other objects' local spaces. The rectangle is
 * defined in the object's own x and z axes, so tests and random points are worked out there and
 * follow the object's rotation.
 */
#include "units/walking/UnitPathPosition.h"

#include "engine/chance/Random.h"

namespace Tolvar::SDK {

void UnitPathPosition::Describe(TypeBuilder<UnitPathPosition>& type) {
    type.Name("Tolvar.SDK.World.UnitPathPosition")
        .Base<Component>()
        .Field("Size", &UnitPathPosition::Size)
        .Field("Wait", &UnitPathPosition::Wait)
        .Field("StateChance", &UnitPathPosition::StateChance)
        .Field("States", &UnitPathPosition::States);
}

bool UnitPathPosition::IsInside(Vec3 point) const {
    const Vec3 local = GetObject().ToLocal().Point(point);
    // Edges count as inside: a Size of (2, 1) accepts x from -1 to 1 and z from -0.5 to 0.5.
    return std::abs(local.x) <= Size.x / 2 && std::abs(local.z) <= Size.y / 2;
}

Vec3 UnitPathPosition::GetRandomPoint(const SceneObject* seenFrom) const {
    const float x = Random::Shared().Unit(), z = Random::Shared().Unit();
    // Subtracting 0.5 centres the range on the object: with Size.x 4, a draw of 0.75 gives x = 1.
    return GetPoint({Size.x * (x - 0.5f), 0, Size.y * (z - 0.5f)}, seenFrom);
}

Vec3 UnitPathPosition::GetPoint(Vec3 local, const SceneObject* seenFrom) const {
    const Vec3 point = GetObject().ToWorld().Point(local);
    return seenFrom != nullptr ? seenFrom->ToLocal().Point(point) : point;
}

void UnitPathMono::Describe(TypeBuilder<UnitPathMono>& type) {
    type.Name("Tolvar.SDK.World.UnitPathMono").Base<Component>().Field("Path", &UnitPathMono::Path);
}

}  // namespace Tolvar::SDK
