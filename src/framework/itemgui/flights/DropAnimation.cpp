/*
 * Registers `DropAnimation` with the type system as a `Component`.
 */
#include "itemgui/flights/DropAnimation.h"

namespace Tolvar::SDK {

void DropAnimation::Describe(TypeBuilder<DropAnimation>& type) { type.Name("DropAnimation").Base<Component>(); }

}  // namespace Tolvar::SDK
