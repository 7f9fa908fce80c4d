/*
 * Registers the tap event as a field, which gives OnTap its configured actions.
 */
#include "world/map/OnTapListener.h"

namespace Tolvar::SDK {

void OnTapListener::Describe(TypeBuilder<OnTapListener>& type) {
    type.Name("Tolvar.SDK.World.OnTapListener").Base<Component>().Field("OnTap", &OnTapListener::onTap);
}

}  // namespace Tolvar::SDK
