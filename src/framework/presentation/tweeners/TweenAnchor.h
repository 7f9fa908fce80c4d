#pragma once

#include "core/Core.h"
#include "engine/animation/Tweens.h"

namespace Tolvar::SDK {

/// Slides a rectangle across its parent by easing its pivot and both anchors from one point to another.
class TweenAnchor final : public AnchorTween {
public:
    static void Describe(TypeBuilder<TweenAnchor>& type);

    TweenAnchor() { SetEase(Ease::easeInOutSine); }

    void SetStartToCurrentValue() { from = Value(); }
    void SetEndToCurrentValue() { to = Value(); }

    Vec2 from, to;

protected:
    void Show(float share) override { SetValue(Lerp(from, to, Clamp01(share))); }
};

}  // namespace Tolvar::SDK
