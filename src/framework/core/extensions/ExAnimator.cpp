/*
 * Turns the played share of a layer's relevant state into seconds, which a routine can wait for.
 */
#include "core/extensions/ExAnimator.h"

#include "engine/animation/StateAnimator.h"

namespace Tolvar::SDK {

namespace {

StateAnimator::StateInfo InfoOf(const StateAnimator& animator, int layer) {
    return animator.IsFading(layer) ? animator.Next(layer) : animator.Current(layer);
}

}  // namespace

float ExAnimator::StateLength(const StateAnimator& animator, int layer) { return InfoOf(animator, layer).length; }

float ExAnimator::StateTimeLeft(const StateAnimator& animator, int layer) {
    // With length 2, a share of 1.25 leaves 2 * (2 - 1.25) = 1.5 seconds. A share of 0 would round
    // up to 0, so it takes the full length instead.
    const StateAnimator::StateInfo state = InfoOf(animator, layer);
    // A state that has ended stays at exactly 1.
    return state.length * (state.share > 0 ? std::ceil(state.share) - state.share : 1);
}

Routine<> ExAnimator::WaitForAnimationEnd(Ref<StateAnimator> animator, int layer) {
    co_await Frame();
    if (animator) co_await Seconds(StateTimeLeft(*animator, layer));
}

}  // namespace Tolvar::SDK
