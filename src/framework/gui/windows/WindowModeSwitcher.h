#pragma once

#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

class WindowBase;

/// For an object with several window components: switches to the mode named after the class of the window opened last.
class WindowModeSwitcher final : public ModeSwitcher {
public:
    static void Describe(TypeBuilder<WindowModeSwitcher>& type);

    void OnCreate() override;

private:
    void OnWindowOpened(WindowBase& window);
};

}  // namespace Tolvar::SDK
