/*
 * Moves a rectangle by interpolating its anchored position for the share that the base tween
 * passes to Show. Begin reuses the object's tween if there is one.
 */
#include "presentation/animators/TweenAnchoredPosition.h"

#include "engine/canvas/Rect.h"

namespace Tolvar::SDK {

void TweenAnchoredPosition::Describe(TypeBuilder<TweenAnchoredPosition>& type) {
    type.Base<Tween>()
        .Field("from", &TweenAnchoredPosition::from)
        .Field("to", &TweenAnchoredPosition::to)
        .Field("LockX", &TweenAnchoredPosition::LockX)
        .Field("LockY", &TweenAnchoredPosition::LockY);
}

TweenAnchoredPosition& TweenAnchoredPosition::Begin(SceneObject& object, float seconds, Vec2 target) {
    auto& tween = object.FindOrAdd<TweenAnchoredPosition>();
    // The start is read before playing, so a new call during a move goes on from the current
    // place.
    tween.SetStartToCurrentValue();
    tween.to = target;
    tween.SetDuration(seconds);
    tween.PlayForward();
    // A duration of 0 takes factor 1, the end, and the tween is then disabled.
    tween.SetFactor(seconds > 0 ? 0 : 1);
    if (seconds <= 0) tween.SetEnabled(false);
    return tween;
}

Vec2 TweenAnchoredPosition::value() const {
    const Ref<Rect> rect = Find<Rect>();
    return rect ? rect->AnchoredPosition() : Vec2{};
}

void TweenAnchoredPosition::Show(float share) {
    const Ref<Rect> rect = Find<Rect>();
    if (!rect) return;
    // The position is read anew on each call, so a locked axis keeps changes made elsewhere.
    const Vec2 now = rect->AnchoredPosition(), moved = Lerp(from, to, Clamp01(share));
    rect->SetAnchoredPosition({LockX ? now.x : moved.x, LockY ? now.y : moved.y});
}

}  // namespace Tolvar::SDK
