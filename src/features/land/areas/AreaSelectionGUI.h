#pragma once

#include "land/areas/Area.h"

namespace Tolvar::SDK {

/// Answers a tap on a locked area: it offers the purchase, explains what is missing, or shows the timer.
class AreaSelectionGUI final : public Component {
public:
    static void Describe(TypeBuilder<AreaSelectionGUI>& type);

    static void OnSelected(Area& area);

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Tolvar::SDK
