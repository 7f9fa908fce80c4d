/*
 * Passes a display mode on to the item's switcher, which must be assigned before the first call.
 */
#include "gui/lists/GUIModeItem.h"

#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void GUIModeItem::Describe(TypeBuilder<GUIModeItem>& type) {
    type.Name("GUIModeItem").Base<GUIItem>().Field("pointDisplayModeSwitcher", &GUIModeItem::pointDisplayModeSwitcher);
}

void GUIModeItem::SetDisplayMode(int mode) { pointDisplayModeSwitcher->SetMode(mode); }

}  // namespace Tolvar::SDK
