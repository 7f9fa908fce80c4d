#pragma once

#include "core/Core.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Shows a number between 0 and 1, each kind in its own way.
class Slider : public Component {
public:
    static void Describe(TypeBuilder<Slider>& type);

    virtual float Value() const { return value; }
    /// What lies outside shows as 0 or 1.
    virtual void SetValue(float newValue);
    /// Moves there within so many seconds; at once while it is off. In fixed steps it goes on evenly when frames don't.
    void SetAnimated(float target, float seconds, Ease ease = Ease::linear, bool useFixedUpdate = false);

protected:
    virtual void Show(float share) = 0;

private:
    Routine<> Animate(float target, float seconds, Ease ease, bool useFixedUpdate);

    float value = 0;
    RoutineRef<> routine;
};

}  // namespace Tolvar::SDK
