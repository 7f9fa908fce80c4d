#pragma once

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Engine {
class StateAnimator;
}

/// Times of the state that a layer is in, or into which it is passing.
namespace Tolvar::SDK::ExAnimator {

/// In seconds.
float StateLength(const StateAnimator& animator, int layer = 0);
/// Until it has played to its end, or to the end of its loop.
float StateTimeLeft(const StateAnimator& animator, int layer = 0);
/// The same, from the next frame on.
Routine<> WaitForAnimationEnd(Ref<StateAnimator> animator, int layer = 0);

}  // namespace Tolvar::SDK::ExAnimator
