#pragma once

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK::ExAnimator {

/// Waits until the state that a layer is in after the next frame, or into which it is passing then, has played to its
/// end, or to the end of its loop.
Routine<> WaitForAnimationEnd(Ref<StateAnimator> animator, int layer = 0);

}  // namespace Tolvar::SDK::ExAnimator
