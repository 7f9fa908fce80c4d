#include "engine/animation/Tween.h"

#include <algorithm>
#include <cmath>

namespace Engine {

void Tween::Describe(TypeBuilder<Tween>& type) {
    type.Base<Component>()
        .Field("duration", &Tween::duration)
        .Field("delay", &Tween::delay)
        .Field("style", &Tween::style)
        .Field("ease", &Tween::ease)
        .Field("curve", &Tween::curve)
        .Operation("PlayForward", &Tween::PlayForward)
        .Operation("PlayReverse", &Tween::PlayReverse)
        .Operation("Reset", &Tween::Reset);
}

void Tween::Play(bool isForward) {
    forward = isForward;
    if (!IsEnabled()) waited = 0;
    if (duration <= 0 && delay <= 0) SkipToEnd();
    SetEnabled(true);
}

void Tween::Reset() {
    NoteBeginning();
    waited = 0;
    SetFactor(0);
}

void Tween::SetFactor(float newFactor) {
    factor = newFactor;
    ShowFactor();
}

void Tween::ShowFactor() {
    const float share = Eased(ease, Factor());
    Show(curve.IsEmpty() ? share : curve.At(share));
}

void Tween::Animate(double seconds) {
    waited += seconds;
    if (waited < delay) return;
    const double step = duration > 0 ? std::min(seconds, waited - delay) / duration : 0;
    if (duration <= 0) {
        factor = End();
    } else if (style == Style::Once) {
        factor = std::clamp(factor + (forward ? step : -step), 0.0, 1.0);
    } else if (style == Style::Loop) {
        factor += forward ? step : -step;
        factor -= std::floor(factor);
    } else {
        const double way = std::fmod((forward ? factor : 2 - factor) + step, 2);  // a full cycle has length 2
        forward = way < 1;
        factor = forward ? way : 2 - way;
    }
    const bool isFinished = style == Style::Once && factor == End();
    // Disable before showing the end and raising the event, because a handler may restart the tween.
    if (isFinished) SetEnabled(false);
    ShowFactor();
    if (isFinished) OnFinished.Raise();
}

}  // namespace Engine
