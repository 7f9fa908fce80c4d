/*
 * Publishes MakeEvent as an operation, whose string reaches the listeners of onEvent unchanged.
 */
#include "presentation/animators/AnimatorEventReciever.h"

namespace Tolvar::SDK {

void AnimatorEventReciever::Describe(TypeBuilder<AnimatorEventReciever>& type) {
    type.Base<Component>().Operation("MakeEvent", &AnimatorEventReciever::MakeEvent);
}

}  // namespace Tolvar::SDK
