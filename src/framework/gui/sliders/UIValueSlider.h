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

/// Shows a count against a maximum, as a bar and as a text: 35/100. It counts up or down to a new one.
class UIValueSlider : public Component {
public:
    static void Describe(TypeBuilder<UIValueSlider>& type);

    double MaxValue() const { return maxValue; }
    /// What it shows now.
    double Value() const { return valueCurrent; }
    /// To where it is counting.
    double RealValue() const { return valueTarget; }
    bool IsCounting() const { return counting.IsRunning(); }

    /// Shows it at once, and tells nobody.
    virtual void Init(double value) { SetInstant(value); }
    /// Counts there; while it is off, once it is shown again.
    void Set(double value);
    void Set(double value, double maximum);
    void SetInstant(double value);
    void SetInstant(double value, double maximum);
    void SetMax(double maximum);

    void SetColor(Color color) const;
    void SetActiveCount(bool isShown) const;

    /// It has come to its value. Also when it is switched off before that.
    Event<> OnAnimationFinish;

    /// A count as counters show it: shortened from `minShort` on, or else a whole number.
    static std::string CountText(double value, bool shortForm, int minShort);

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void SetTargetValue(double value) { valueTarget = value; }
    virtual void AnimationFinish();
    /// Draws a value, each one on the way too.
    virtual void SetValue(double value);
    std::string CountText(double value) const { return CountText(value, shortForm, minShort); }

    Ref<Slider> slider;
    Ref<Label> count;  // each of them may be missing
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
    bool isOutOfDate = false;  // something came while it was off
    int runs = 0;              // so far: one that is no longer the last has nothing more to say
};

}  // namespace Tolvar::SDK
