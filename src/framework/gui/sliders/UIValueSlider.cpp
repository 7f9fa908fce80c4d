/*
 * Moves a count towards its target and shows it as a bar and as text. Set stores the target and
 * starts CountOn, which advances valueCurrent frame by frame and displays it through the virtual
 * SetValue; at the target, AnimationFinish clears the routine and raises the event. SetInstant
 * displays the value without a routine. Both increase runs, by which an older routine notices that
 * it has been superseded.
 */
#include "gui/sliders/UIValueSlider.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/data/NumberShortener.h"
#include "engine/canvas/Label.h"
#include "engine/text/Format.h"
#include "engine/time/Time.h"
#include "gui/sliders/Slider.h"

namespace Tolvar::SDK {

void UIValueSlider::Describe(TypeBuilder<UIValueSlider>& type) {
    type.Name("UIValueSlider")
        .Base<Component>()
        .Field("Slider", &UIValueSlider::slider)
        .Field("Count", &UIValueSlider::count)
        .Field("timeout", &UIValueSlider::timeout)
        .Field("durationMultiplier", &UIValueSlider::durationMultiplier)
        .Field("usePatterns", &UIValueSlider::usePatterns)
        .Field("normalMode", &UIValueSlider::normalMode)
        .Field("fullMode", &UIValueSlider::fullMode)
        .Field("shortForm", &UIValueSlider::shortForm)
        .Field("minShort", &UIValueSlider::minShort)
        .Field("maxValue", &UIValueSlider::maxValue)
        .Property("Value", &UIValueSlider::Value)
        .Operation("Set", static_cast<void (UIValueSlider::*)(double)>(&UIValueSlider::Set))
        .Operation("SetMax", &UIValueSlider::SetMax);
}

void UIValueSlider::SetInstant(double value) {
    // This may be called from within CountOn, through SetValue; the changed number ends that loop
    // before it can overwrite valueCurrent.
    ++runs;
    counting.Stop();
    SetTargetValue(value);
    valueCurrent = value;
    SetValue(value);
}

void UIValueSlider::SetInstant(double value, double maximum) {
    maxValue = maximum;
    SetInstant(value);
}

void UIValueSlider::Set(double value) {
    ++runs;
    SetTargetValue(value);
    Restart(counting, CountOn());
    isOutOfDate = !IsActiveAndEnabled();
}

void UIValueSlider::Set(double value, double maximum) {
    maxValue = maximum;
    Set(value);
}

void UIValueSlider::SetMax(double maximum) {
    maxValue = maximum;
    SetValue(valueCurrent);
}

void UIValueSlider::SetColor(Color color) const {
    if (count) count->SetColor(color);
}

void UIValueSlider::SetActiveCount(bool isShown) const {
    if (count) count->GetObject().SetActive(isShown);
}

// Counting ------------------------------------------------------------------------------------------------------------

double UIValueSlider::Duration() const {
    // With a maximum of 100, a change of 40 takes 0.15 + 0.35 * 0.4 = 0.29 seconds, and one of 100
    // or more takes 0.5, before the multiplier. Without a maximum, the size of the change picks a
    // fixed duration.
    const double change = std::abs(valueTarget - valueCurrent);
    const double seconds = maxValue > 0      ? 0.15 + 0.35 * std::min(1.0, change / maxValue)
                           : change < 1'000  ? 0.15
                           : change < 10'000 ? 0.25
                                             : 0.5;
    return seconds * durationMultiplier;
}

Routine<> UIValueSlider::CountOn() {
    const int run = runs;
    const double from = valueCurrent, duration = Duration();
    co_await EndOfFrame();
    if (timeout > 0) co_await Seconds(timeout);
    for (double passed = Time::Delta(); run == runs; passed += Time::Delta()) {
        // The target is assigned exactly instead of being interpolated, which also avoids dividing
        // by a duration of 0.
        const bool isThere = passed >= duration;
        // Going from 20 to 80 in 0.3 seconds, the count is at 20 + 60 * 0.1 / 0.3 = 40 after 0.1
        // seconds.
        valueCurrent = isThere ? valueTarget : from + (valueTarget - from) * passed / duration;
        SetValue(valueCurrent);  // may start another animation
        // If SetValue has started another animation, finishing here would clear the routine of the
        // new one.
        if (isThere && run == runs) co_return AnimationFinish();
        co_await Frame();
    }
}

void UIValueSlider::AnimationFinish() {
    counting = {};  // listeners must see that counting has stopped
    OnAnimationFinish.Raise();
}

void UIValueSlider::OnEnable() {
    const bool hasNews = std::exchange(isOutOfDate, false);  // possibly only the maximum changed
    // A rising count is animated from where it stands, while a falling one jumps to its target.
    if (valueCurrent < valueTarget) {
        Restart(counting, CountOn());
    } else if (hasNews || valueCurrent > valueTarget) {
        valueCurrent = valueTarget;
        SetValue(valueCurrent);
    }
}

// Finishes the animation, so that listeners don't wait for it forever.
void UIValueSlider::OnDisable() {
    // valueCurrent stays where it is, so that OnEnable can deal with the rest.
    if (std::abs(valueTarget - valueCurrent) > 0.5) AnimationFinish();
}

// Display -------------------------------------------------------------------------------------------------------------

std::string UIValueSlider::CountText(double value, bool shortForm, int minShort) {
    // Rounded down, so that 9.7 reads as 9 and a number isn't shown before it is reached.
    return shortForm && value >= minShort ? ToStringShortened(value) : fmt::format("{:.0f}", std::floor(value));
}

void UIValueSlider::SetValue(double value) {
    const bool isFull = value >= maxValue;
    // Without a maximum the bar is full and the text is the number alone.
    if (slider) slider->SetValue(maxValue > 0 ? static_cast<float>(value / maxValue) : 1);
    if (!count) return;
    const std::string number = CountText(value);
    if (maxValue <= 0) return count->SetText(number);
    const std::string maximum = CountText(maxValue);
    count->SetText(usePatterns ? Format(isFull ? fullMode : normalMode, {number, maximum}) : number + '/' + maximum);
}

}  // namespace Tolvar::SDK
