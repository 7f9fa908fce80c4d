#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/Curve.h"
#include "engine/animation/Ease.h"
#include "engine/events/Event.h"

namespace Engine {

/// Animates a factor from 0 to 1, which subclasses apply as a size, position or colour. A tween plays while it is
/// enabled and disables itself at the end, so one that is enabled in a template plays automatically.
class Tween : public Animated {
public:
    enum class Style : int { Once, Loop, PingPong };

    static void Describe(TypeBuilder<Tween>& type);

    Tween() : Animated(Turn::Tweens) {}

    // Plays from the current factor; the direction may be reversed midway.

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Rewinds to the beginning. A playing tween restarts from there.
    void Reset();
    /// Jumps to the end of the current direction, which finishes the tween.
    void SkipToEnd() { SetFactor(End()); }
    bool IsForward() const { return forward; }
    /// Raised on reaching either end, but never by a looping tween. A handler may restart the tween.
    Event<> OnFinished;

    float Factor() const { return static_cast<float>(factor); }
    /// Sets the factor and applies it immediately, even if the tween isn't playing.
    void SetFactor(float newFactor);

    float Duration() const { return duration; }
    /// Sets the duration. With 0 the tween jumps to its end.
    void SetDuration(float seconds) { duration = seconds; }
    void SetDelay(float seconds) { delay = seconds; }
    /// Sets the style. A looping tween that is changed to Once finishes its current pass.
    void SetStyle(Style newStyle) { style = newStyle; }
    void SetEase(Ease newEase) { ease = newEase; }
    /// Sets a curve that is applied in addition to the ease.
    void SetCurve(Curve newCurve) { curve = std::move(newCurve); }

protected:
    /// Applies the eased factor, which may lie outside 0 to 1.
    virtual void Show(float share) = 0;

private:
    void Play(bool isForward);
    void Animate(double seconds) override;
    float End() const { return forward ? 1 : 0; }
    void ShowFactor();

    float duration = 1, delay = 0;
    Style style = Style::Once;
    Ease ease = Ease::linear;
    Curve curve;

    double factor = 0, waited = 0;
    bool forward = true;
};

}  // namespace Engine
