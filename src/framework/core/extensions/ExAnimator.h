#pragma once

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Engine {
class StateAnimator;
}

/// Timing of a layer's current state, or of the state that it is fading to.
namespace Tolvar::SDK::ExAnimator {

/// Returns the state's length in seconds.
float StateLength(const StateAnimator& animator, int layer = 0);
/// Returns the seconds until the state, or its current loop, ends.
float StateTimeLeft(const StateAnimator& animator, int layer = 0);
/// Waits one frame and then until the state, or its current loop, ends.
Routine<> WaitForAnimationEnd(Ref<StateAnimator> animator, int layer = 0);

}  // namespace Tolvar::SDK::ExAnimator
