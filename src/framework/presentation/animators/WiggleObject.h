#pragma once

#include "core/Core.h"
#include "engine/animation/Curve.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

class FloatLinearTweener;

/// Rocks an object back and forth along two curves, like a ship at anchor. One sweep takes two seconds.
class WiggleObject final : public Component {
public:
    static void Describe(TypeBuilder<WiggleObject>& type);

    /// Starts rocking, or lets the object settle in the middle of the curves.
    void ToggleWiggle(bool isOn);

    void OnStart() override;

private:
    void Wiggle(float value);
    void TurnRound(bool wasForward);

    Curve wigglePositionCurve, wiggleRotationCurve;  // from 0 to 1; they give units and degrees
    Ref<SceneObject> wigglePivot;
    float wigglePower = 0.15f;
    Vec3 originalWigglePosition;
    bool autoPlay = false;
    Ref<FloatLinearTweener> wiggleTweener;
};

}  // namespace Tolvar::SDK
