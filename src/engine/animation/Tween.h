#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/Curve.h"
#include "engine/animation/Ease.h"
#include "engine/events/Event.h"

namespace Engine {

/// Drives a factor from 0 to 1, and lets its heirs show that as a size, a place or a colour. It plays while it is
/// enabled, and switches itself off at the end: a template that has it enabled plays it from the start.
class Tween : public Animated {
public:
    enum class Style : int { Once, Loop, PingPong };

    static void Describe(TypeBuilder<Tween>& type);

    Tween() : Animated(Turn::Tweens) {}

    // From where it stands now, also when that is half-way and it turns round.

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Back to the beginning. One that plays begins anew there.
    void Reset();
    /// To where it is on its way to; with that it is finished.
    void SkipToEnd() { SetFactor(End()); }
    bool IsForward() const { return forward; }
    /// Raised when it has come to either end; not by one that loops. A handler may start it again.
    Event<> OnFinished;

    float Factor() const { return static_cast<float>(factor); }
    /// Shows at once, whether it plays or not.
    void SetFactor(float newFactor);

    float Duration() const { return duration; }
    /// In seconds. With 0 it jumps to its end.
    void SetDuration(float seconds) { duration = seconds; }
    void SetDelay(float seconds) { delay = seconds; }
    /// One that loops and now is to play once runs on to the end of its way.
    void SetStyle(Style newStyle) { style = newStyle; }
    void SetEase(Ease newEase) { ease = newEase; }
    /// On top of the ease.
    void SetCurve(Curve newCurve) { curve = std::move(newCurve); }

protected:
    /// The eased factor, which may lie beyond 0 and 1.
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
