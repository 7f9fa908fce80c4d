#pragma once

#include "engine/animation/Curve.h"
#include "gui/pointers/FloatingElement.h"

namespace Engine {
class Particles;
class Rect;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

/// A frame around its target, optionally with an arrow on its edge and a hand inside.
class FloatingFrame final : public FloatingElement {
public:
    static void Describe(TypeBuilder<FloatingFrame>& type);

    void SetMode(bool arrowActive, bool handActive) const;
    /// Moves the arrow along the edge: 0 is the top, 90 the left side.
    void SetRotation(float degrees) override;
    void SetPadding(const FramePadding& newPadding) override { padding = newPadding; }

    /// Returns the rectangle that encloses world points on the screen, in the space of the frame's parent.
    Rectangle GetScreenBounds(std::span<const Vec3> points) const;
    Vec2 WorldToGUIPoint(Vec3 point) const;

private:
    void Follow(const TargetElement& left, const TargetElement& right, float mix) override;
    Rectangle AreaOf(const TargetElement& target) const;

    FramePadding padding;
    Ref<Rect> sizeTransform, arrowRotation;
    Ref<Particles> part;
    Ref<SceneObject> hand;
};

/// An arrow whose first child bobs once a second.
class TutorialArrow final : public FloatingElement {
public:
    static void Describe(TypeBuilder<TutorialArrow>& type);

    void Set(SceneObject& target, Vec3 offset, Ease ease, const OwnerKey& newOwner) override;
    void SetRotation(float degrees) override;
    void OnEnable() override;

private:
    Routine<> Bob();

    Curve tweenerCurve{{{0, 0}, {1, 1}}};
    Vec3 fromScale{0.9f, 1.1f, 1}, toScale{1.1f, 0.9f, 1};
    Vec3 fromPosition{0, -20, 0}, toPosition{0, 20, 0};
};

/// A hand that fades in, presses its first target, drags through the others and fades out, again and again.
class TutorialHand final : public FloatingElement {
public:
    static void Describe(TypeBuilder<TutorialHand>& type);

    void OnEnable() override;

private:
    void OnShow() override { Restart(routine, Gesture()); }
    void OnHide() override { routine.Stop(); }
    Routine<> Gesture();

    Ref<Image> img;
    Ref<Sprite> spriteNormal, spritePressed;
    Ref<AlphaTween> tweener;
    RoutineRef<> routine;
};

}  // namespace Tolvar::SDK
