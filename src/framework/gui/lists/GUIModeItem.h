#pragma once

#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// Has several looks and nothing else: a star that is won or not.
class GUIModeItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<GUIModeItem>& type);

    void SetDisplayMode(int mode);

private:
    Ref<ModeSwitcher> pointDisplayModeSwitcher;
};

}  // namespace Tolvar::SDK
