/*
 * Computes the rest of an animation state once and sleeps for that long, so later changes of state
 * or speed don't alter the wait.
 */
#include "core/extensions/ExAnimator.h"

#include "engine/animation/StateAnimator.h"

namespace Tolvar::SDK {

Routine<> ExAnimator::WaitForAnimationEnd(Ref<StateAnimator> animator, int layer) {
    co_await Frame();
    // The animator may have been destroyed during the frame.
    if (!animator) co_return;
    const StateAnimator::StateInfo state = animator->IsFading(layer) ? animator->Next(layer) : animator->Current(layer);
    // A state that has ended stays at exactly 1.
    const float left = state.share > 0 ? std::ceil(state.share) - state.share : 1;
    // A share of 2.25 leaves 0.75 of the length; a share of 0 leaves all of it.
    co_await Seconds(state.length * left);
}

}  // namespace Tolvar::SDK
