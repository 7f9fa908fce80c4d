#pragma once

#include "core/extensions/Pairs.h"
#include "engine/scene/SceneObject.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

/// A rectangle on the ground, centred on its object, in which wandering units rest.
class UnitPathPosition final : public Component {
public:
    static void Describe(TypeBuilder<UnitPathPosition>& type);

    Vec2 Size{1, 1};          // Along the object's local x and z axes.
    FloatPair Wait{2, 4.5f};  // The range of a rest's duration, in seconds.
    uint8_t StateChance = 0;  // The chance, in percent, of playing one of `States` during a rest.
    std::vector<UnitPath::AnimationState> States;
    int Users = 0;  // The number of units that are here or on their way here.

    Vec3 Center() const { return GetObject().Position(); }
    bool IsInside(Vec3 point) const;
    /// Returns a random point inside, in world space or in the local space of `seenFrom`.
    Vec3 GetRandomPoint(const SceneObject* seenFrom = nullptr) const;
    /// Converts a point from this object's local space to world space or to the local space of `seenFrom`.
    Vec3 GetPoint(Vec3 local, const SceneObject* seenFrom = nullptr) const;
};

/// A component that stores a `UnitPath` in a scene.
class UnitPathMono final : public Component {
public:
    static void Describe(TypeBuilder<UnitPathMono>& type);

    Shared<UnitPath> Path = MakeShared<UnitPath>();

    void OnCreate() override { Path->Init(); }
};

}  // namespace Tolvar::SDK
