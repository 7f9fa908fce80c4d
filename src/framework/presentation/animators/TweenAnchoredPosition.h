#pragma once

#include "core/Core.h"
#include "engine/animation/Tween.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Eases a rectangle's anchored position from one point to another. TweenAnchor moves the anchors themselves.
class TweenAnchoredPosition final : public Tween {
public:
    static void Describe(TypeBuilder<TweenAnchoredPosition>& type);
    TweenAnchoredPosition() { SetEase(Ease::easeInOutSine); }

    /// Moves `object` from where it is to `target`. With a duration of 0 or less it jumps there at once.
    static TweenAnchoredPosition& Begin(SceneObject& object, float seconds, Vec2 target);

    /// Returns the anchored position, or zero if the object has no Rect.
    Vec2 value() const;
    void SetStartToCurrentValue() { from = value(); }
    void SetEndToCurrentValue() { to = value(); }

    Vec2 from, to;
    /// A locked axis is left as it is.
    bool LockX = false, LockY = false;

private:
    void Show(float share) override;
};

}  // namespace Tolvar::SDK
