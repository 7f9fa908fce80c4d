/*
 * Scales a marker up from zero when it is enabled and back to zero just before its object is
 * destroyed. Both directions use the same Scale coroutine in one routine slot, which heads for
 * `finalScale`, so a change of direction sets that field first and then restarts the slot.
 */
#include "exploring/guidance/PathIndicatorNode.h"

#include "engine/animation/Ease.h"
#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

namespace {

constexpr float MarkerGrowSeconds = 1, MarkerShrinkSeconds = 0.5f;

}  // namespace

void PathIndicatorNode::Describe(TypeBuilder<PathIndicatorNode>& type) {
    type.Base<Component>().Field("sprite", &PathIndicatorNode::sprite);
}

float PathIndicatorNode::Alpha() const { return sprite ? sprite->GetColor().a : 1; }

void PathIndicatorNode::SetAlpha(float alpha) {
    if (!sprite) return;
    Color color = sprite->GetColor();
    color.a = alpha;
    sprite->SetColor(color);
}

void PathIndicatorNode::OnEnable() {
    // The target must be read before the tween overwrites the object's scale.
    finalScale = GetObject().LocalScale();
    Restart(scaleTween, Scale({}, MarkerGrowSeconds, FunctionOf(Ease::easeOutElastic)));
}

void PathIndicatorNode::KillTween(bool complete) {
    if (complete && scaleTween.IsRunning()) GetObject().SetLocalScale(finalScale);
    scaleTween.Stop();
}

void PathIndicatorNode::DestroyIn(float seconds) {
    // For 2 seconds, shrinking starts after 1.5 and ends as the object goes.
    Start(ShrinkAfter(seconds - MarkerShrinkSeconds));
    GetObject().Destroy(seconds);
}

Routine<> PathIndicatorNode::ShrinkAfter(float seconds) {
    co_await Seconds(seconds);
    finalScale = {};
    Restart(scaleTween, Scale(GetObject().LocalScale(), MarkerShrinkSeconds, FunctionOf(Ease::easeInBack)));
}

Routine<> PathIndicatorNode::Scale(Vec3 from, float seconds, float (*ease)(float)) {
    for (float time = 0; time < seconds; time += static_cast<float>(Time::Delta())) {
        GetObject().SetLocalScale(from + (finalScale - from) * ease(time / seconds));
        co_await Frame();
    }
    // The loop stops before `time / seconds` reaches 1, so the exact target is set here.
    GetObject().SetLocalScale(finalScale);
}

}  // namespace Tolvar::SDK
