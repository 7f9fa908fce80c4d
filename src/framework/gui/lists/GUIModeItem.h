#pragma once

#include "gui/lists/GUIItem.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// A list item that only switches between modes, such as a star that is earned or not.
class GUIModeItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<GUIModeItem>& type);

    void SetDisplayMode(int mode);

private:
    Ref<ModeSwitcher> pointDisplayModeSwitcher;
};

}  // namespace Tolvar::SDK
