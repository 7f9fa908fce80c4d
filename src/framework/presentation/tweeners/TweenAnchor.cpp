/*
 * Registers the anchor tween with its two end points as fields.
 */
#include "presentation/tweeners/TweenAnchor.h"

namespace Tolvar::SDK {

void TweenAnchor::Describe(TypeBuilder<TweenAnchor>& type) {
    type.Name("Tolvar.SDK.TweenAnchor").Base<Tween>().Field("from", &TweenAnchor::from).Field("to", &TweenAnchor::to);
}

}  // namespace Tolvar::SDK
