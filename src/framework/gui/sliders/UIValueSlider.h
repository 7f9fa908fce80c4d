#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class Slider;

/// Shows a count and its maximum as a bar and as text, such as "35/100". Changes are animated.
class UIValueSlider : public Component {
public:
    static void Describe(TypeBuilder<UIValueSlider>& type);

    double MaxValue() const { return maxValue; }
    /// Returns the value currently displayed.
    double Value() const { return valueCurrent; }
    /// Returns the target value of the animation.
    double RealValue() const { return valueTarget; }
    bool IsCounting() const { return counting.IsRunning(); }

    /// Shows `value` immediately, without raising events.
    virtual void Init(double value) { SetInstant(value); }
    /// Animates to `value`. If the slider is inactive, the animation is deferred until it is enabled.
    void Set(double value);
    void Set(double value, double maximum);
    void SetInstant(double value);
    void SetInstant(double value, double maximum);
    void SetMax(double maximum);

    void SetColor(Color color) const;
    void SetActiveCount(bool isShown) const;

    /// Raised when the target is reached, or when the slider is disabled before that.
    Event<> OnAnimationFinish;

    /// Formats a count as a whole number. With `shortForm`, values from `minShort` up are abbreviated.
    static std::string CountText(double value, bool shortForm, int minShort);

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void SetTargetValue(double value) { valueTarget = value; }
    virtual void AnimationFinish();
    /// Displays `value`. Also called for each intermediate value of an animation.
    virtual void SetValue(double value);
    std::string CountText(double value) const { return CountText(value, shortForm, minShort); }

    Ref<Slider> slider;
    Ref<Label> count;  // each of these is optional
    double maxValue = 0, valueCurrent = 0, valueTarget = 0;

private:
    Routine<> CountOn();
    double Duration() const;

    float timeout = 0, durationMultiplier = 1;
    bool usePatterns = false;
    std::string normalMode = "{0}/{1}", fullMode = "{0}/{1}";
    bool shortForm = true;
    int minShort = 0;

    RoutineRef<> counting;
    bool isOutOfDate = false;  // a value was set while inactive
    int runs = 0;              // animation counter, used to detect superseded runs
};

}  // namespace Tolvar::SDK
