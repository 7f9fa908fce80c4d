/*
 * Shows a number that counts up while pieces fly to an icon. AnimationStart registers a flight
 * under its owner's key and adds its steps; each AnimationStep moves the number one step closer to
 * `finalValue` and pulses the icon. When a flight's steps are used up, or AnimationEnd is called
 * early, its entry goes, and the end of the last flight sets the exact final value and plays the
 * final pulse. `shownValue` is what the label says now, and `stepsToTargetValue` is shared by all
 * flights.
 */
#include "gui/indicators/ResourceIndicator.h"

#include <algorithm>

#include "core/runtime/AudioController.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/log/Log.h"
#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

void ResourceIndicator::Describe(TypeBuilder<ResourceIndicator>& type) {
    type.Name("ResourceIndicator")
        .Base<GUIItem>()
        .Field("slider", &ResourceIndicator::slider)
        .Field("label", &ResourceIndicator::label)
        .Field("shortForm", &ResourceIndicator::shortForm)
        .Field("minShort", &ResourceIndicator::minShort)
        .Field("icon", &ResourceIndicator::icon)
        .Field("iconScaleTweener", &ResourceIndicator::iconScaleTweener)
        .Field("iconColorTweener", &ResourceIndicator::iconColorTweener)
        .Field("soundOnHit", &ResourceIndicator::soundOnHit)
        .Field("isCustom", &ResourceIndicator::isCustom)
        .Field("defaultColor", &ResourceIndicator::defaultColor)
        .Field("targetColor", &ResourceIndicator::targetColor);
}

SceneObject& ResourceIndicator::target() const { return icon->GetObject(); }

void ResourceIndicator::IconEnable(bool on) { icon->SetEnabled(on); }

// The number ----------------------------------------------------------------------------------------------------------

void ResourceIndicator::Init(double value) {
    // Set before SetValue, which passes `finalValue` to the slider.
    finalValue = value;
    SetValue(value);
    if (slider) slider->Init(value);
}

void ResourceIndicator::SetValue(double value) {
    shownValue = value;
    if (label) label->SetText(UIValueSlider::CountText(value, shortForm, minShort));
    // The slider heads for the final value at once, while the label counts up step by step.
    if (slider) slider->Set(finalValue);
}

void ResourceIndicator::SetValue(double value, Target target) {
    if (target == Target::Replace) finalValue = value;
    SetValue(value);
}

void ResourceIndicator::SetMax(double maximum) {
    if (slider) slider->SetMax(maximum);
}

void ResourceIndicator::SetTargetValue(double target, int steps) {
    finalValue = target;
    stepsToTargetValue += steps;
    if (slider) slider->Set(target);
}

double ResourceIndicator::VisualValue() const {
    if (stepsToTargetValue <= 0) return shownValue;
    // Gives the value after the next step. From 10 to 40 in three steps it yields 20, 30 and 40,
    // as the remaining distance is divided anew each time, so a target that changes on the way is
    // still reached.
    return shownValue + (finalValue - shownValue) / stepsToTargetValue;
}

// Flights -------------------------------------------------------------------------------------------------------------

void ResourceIndicator::AnimationStart(const OwnerKey& key, double target, int steps) {
    steps = std::max(steps, 1);
    finalValue = target;
    stepsToTargetValue += steps;
    // Read before the next line adds the key. A key that is already in flight just gets more
    // steps.
    const bool isFirst = usages.empty();
    usages[key] += steps;
    if (isFirst) OnAnimationStart();
}

void ResourceIndicator::AnimationStep(const OwnerKey& key) {
    // Taken before the count goes down, because the divisor includes the current step. Otherwise
    // the first of three steps from 10 to 40 would land on 25.
    const double next = stepsToTargetValue > 0 ? VisualValue() : finalValue;
    stepsToTargetValue = std::max(stepsToTargetValue - 1, 0);
    SetValue(next);
    const auto flight = usages.find(key);
    // A step without a registered flight still moves the number, but raises no event and doesn't
    // pulse.
    if (flight == usages.end()) {
        if (!key.IsEmpty())
            Log::Warning("AnimatiomStep is called more times, than registered StepCount for {}", Name());
        return;
    }
    // Copied, because a handler of OnAnimationStep could end the flight and erase its entry.
    // AnimationEnd looks the key up again for the same reason.
    const int left = --flight->second;
    OnAnimationStep.Raise(key);
    Pulse();
    if (left <= 0) AnimationEnd(key);
}

void ResourceIndicator::AnimationEnd(const OwnerKey& key) {
    const auto flight = usages.find(key);
    if (flight == usages.end()) return;
    stepsToTargetValue -= std::min(flight->second, stepsToTargetValue);  // drop the steps of pieces that never arrived
    usages.erase(flight);
    OnAnimationFinish.Raise(key);
    if (!usages.empty()) return;
    OnAnimationEnd();
    OnAllAnimationsFinished.Raise();
}

void ResourceIndicator::OnAnimationEnd() {
    stepsToTargetValue = 0;
    SetValue(finalValue);
    FinalPulse();
}

// The icon ------------------------------------------------------------------------------------------------------------

void ResourceIndicator::OnCreate() {
    if (iconScaleTweener) {
        iconScaleTweener->SetStages({{1.1f, 1.1f, 1.1f}, {1, 1, 1}});
        iconScaleTweener->SetEase(Ease::easeInOutSine);
    }
    if (iconColorTweener) {
        // Keeps the stages that were set up on the tween, since Shine overwrites them if
        // `isCustom` is set.
        finalColors = iconColorTweener->Stages();
        iconColorTweener->SetEase(Ease::easeInOutSine);
        iconColorTweener->OnFinished.Add<&ResourceIndicator::NoteShone>(this);
    }
}

void ResourceIndicator::OnEnable() {
    // A tween that was interrupted continues, and would darken an icon that doesn't glow.
    if (iconColorTweener && iconColorTweener->IsEnabled()) glow.Begin(icon, SpriteMode::Additive);
    if (!iconScaleTweener) return;
    iconScaleTweener->Reset();
    iconScaleTweener->PlayForward();
}

void ResourceIndicator::OnDisable() { glow.End(); }

void ResourceIndicator::Pulse() {
    // A piece that lands during a final pulse cancels its ending, so the icon stays lit for the
    // flight that follows.
    isFinalPulse = false;
    Shine(0.1f);
}

void ResourceIndicator::FinalPulse(float seconds) {
    isFinalPulse = true;
    Shine(seconds);
}

// The icon stays lit from the first piece until after the last.
void ResourceIndicator::Shine(float seconds) {
    if (iconScaleTweener) {
        iconScaleTweener->SetDuration(seconds);
        iconScaleTweener->Reset();
        iconScaleTweener->PlayForward();
    }
    // A custom icon uses its two own colours for ordinary pulses and the saved stages for the
    // final one.
    if (iconColorTweener && glow.Begin(icon, SpriteMode::Additive)) {
        if (isCustom) {
            iconColorTweener->SetStages(isFinalPulse ? finalColors : std::vector{defaultColor, targetColor});
        }
        iconColorTweener->SetDuration(seconds);
        iconColorTweener->Reset();
        iconColorTweener->PlayForward();
    } else if (isFinalPulse && GetObject().IsActiveInScene()) {
        // Only the end of a final pulse has an effect, so ordinary pulses need no wait.
        Restart(waiting, WaitWithoutGlow(seconds));
    }
    if (!soundOnHit.empty()) AudioController::Play(soundOnHit);
}

// Without an additive material the colour tween would darken the icon, so only its duration is kept.
Routine<> ResourceIndicator::WaitWithoutGlow(float seconds) {
    co_await Seconds(seconds);
    NoteShone();
}

void ResourceIndicator::NoteShone() {
    // The end of an ordinary pulse leaves the glow on. Clearing the flag makes each final pulse
    // finish just once.
    if (std::exchange(isFinalPulse, false)) ColorTweenerOnFinished();
}

void ResourceIndicator::ColorTweenerOnFinished() { glow.End(); }

}  // namespace Tolvar::SDK
