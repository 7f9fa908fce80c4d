#pragma once

#include "core/extensions/Pairs.h"
#include "engine/scene/SceneObject.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

/// A place on the ground where strollers rest: a rectangle about its object.
class UnitPathPosition final : public Component {
public:
    static void Describe(TypeBuilder<UnitPathPosition>& type);

    Vec2 Size{1, 1};          // along the object's own x and z
    FloatPair Wait{2, 4.5f};  // seconds of a rest
    uint8_t StateChance = 0;  // how likely, in percent, one does one of these meanwhile
    std::vector<UnitPath::AnimationState> States;
    int Users = 0;  // who are here, or on their way here

    Vec3 Center() const { return GetObject().Position(); }
    bool IsInside(Vec3 point) const;
    /// In the world, or as another object sees it.
    Vec3 GetRandomPoint(const SceneObject* seenFrom = nullptr) const;
};

/// Holds a path in a scene.
class UnitPathMono final : public Component {
public:
    static void Describe(TypeBuilder<UnitPathMono>& type);

    Shared<UnitPath> Path = MakeShared<UnitPath>();

    void OnCreate() override { Path->Init(); }
};

}  // namespace Tolvar::SDK
