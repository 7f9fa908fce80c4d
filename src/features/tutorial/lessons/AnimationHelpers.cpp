/*
 * Provides components whose operations are published by name in Describe, so that data can call
 * them without knowing the C++ method. They pass an event on to code, count down a label, switch
 * an animator back on after a pause, or spawn an effect. Renaming a method leaves the published
 * name unchanged.
 */
#include "tutorial/lessons/AnimationHelpers.h"

#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "gui/windows/WindowBase.h"
#include "presentation/effects/EffectsImplementation.h"

namespace Tolvar::SDK {

void AnimationEventPasser::Describe(TypeBuilder<AnimationEventPasser>& type) {
    type.Base<Component>()
        .Field("singleUse", &AnimationEventPasser::singleUse)
        .Operation("SendAnimationEvent", &AnimationEventPasser::SendAnimationEvent);
}

void AnimationEventPasser::SendAnimationEvent() {
    // The callback is taken into a local before the call, so it may replace OnAnimationEvent while
    // it runs. With singleUse the member is emptied first, and a second event finds nothing to
    // call.
    const Action<> callback = singleUse ? std::exchange(OnAnimationEvent, {}) : OnAnimationEvent;
    if (callback) callback();
}

void TimerInAnimation::Describe(TypeBuilder<TimerInAnimation>& type) {
    type.Base<Component>()
        .Field("timeText", &TimerInAnimation::timeText)
        .Field("fullTime", &TimerInAnimation::fullTime)
        .Operation("StartTimer", &TimerInAnimation::StartTimer);
}

void TimerInAnimation::StartTimer() {
    // Without this, a restart would leave the old countdown running, and the time would drop by
    // two each second.
    StopAll();
    currentTime = fullTime;
    ShowTime();
    Start(CountDown());
}

Routine<> TimerInAnimation::CountDown() {
    const Ref<WindowBase> window = GetObject().FindAbove<WindowBase>();
    // With no window above this component, only the starting time is shown.
    while (window && window->IsOpened()) {
        co_await Seconds(1);
        --currentTime;
        ShowTime();
    }
}

void TimerInAnimation::ShowTime() const {
    if (timeText) timeText->SetText(Language::SecToTime(static_cast<int>(currentTime)));
}

void DelayAnimation::Describe(TypeBuilder<DelayAnimation>& type) {
    type.Base<Component>()
        .Field("animator", &DelayAnimation::animator)
        .Field("delay", &DelayAnimation::delay)
        .Operation("Restart", &DelayAnimation::Restart);
}

void DelayAnimation::Restart() {
    if (!animator) return;
    animator->SetEnabled(false);
    // The lambda keeps its own reference, so the animator that was switched off is the one
    // switched on, even if the field changes meanwhile.
    Delay::CallIn(Action<>(animator.Get(), [held = animator] { held->SetEnabled(true); }), delay, this);
}

void EffectsEventHandler::Describe(TypeBuilder<EffectsEventHandler>& type) {
    type.Base<Component>()
        .Field("scalableTransform", &EffectsEventHandler::scalableTransform)
        .Field("changeScale", &EffectsEventHandler::changeScale)
        .Operation("Play", &EffectsEventHandler::Play);
}

void EffectsEventHandler::Play(const std::string& effectName) {
    // Position and scale come from the same object, which is the component's own if no transform
    // is set.
    const SceneObject& place = scalableTransform ? *scalableTransform : GetObject();
    const Ref<SceneObject> effect = EffectsImplementation::SpawnEffect(place.Position(), effectName);
    if (effect && changeScale) effect->SetLocalScale(place.LocalScale());
}

}  // namespace Tolvar::SDK
