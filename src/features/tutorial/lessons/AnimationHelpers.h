#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

// Small components that animation clips drive through their events.

namespace Engine {
class Label;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// Turns a clip's event into a callback.
class AnimationEventPasser final : public Component {
public:
    static void Describe(TypeBuilder<AnimationEventPasser>& type);

    Action<> OnAnimationEvent;
    /// Drops the callback after its first call.
    bool singleUse = false;

    void SendAnimationEvent();
};

/// A countdown inside an animation. It runs while the window around it is open, and doesn't stop at 0.
class TimerInAnimation final : public Component {
public:
    static void Describe(TypeBuilder<TimerInAnimation>& type);

    void StartTimer();

private:
    Routine<> CountDown();
    void ShowTime() const;

    Ref<Label> timeText;
    float fullTime = 180;  // in seconds
    float currentTime = 0;
};

/// Holds an animator back for `delay` seconds after the component has started.
class DelayAnimation final : public Component {
public:
    static void Describe(TypeBuilder<DelayAnimation>& type);

    void Restart();
    void OnStart() override { Restart(); }

private:
    Ref<StateAnimator> animator;
    float delay = 0;
};

/// Plays an effect of the pool "particles" when a clip's event names it.
class EffectsEventHandler final : public Component {
public:
    static void Describe(TypeBuilder<EffectsEventHandler>& type);

    void Play(const std::string& effectName);

private:
    Ref<SceneObject> scalableTransform;  // Where the effect appears; by default, at this object.
    bool changeScale = true;             // The effect takes that object's scale.
};

}  // namespace Tolvar::SDK
