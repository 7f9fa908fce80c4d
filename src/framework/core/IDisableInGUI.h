#pragma once

namespace Tolvar::SDK {

/// Marks a component that should be disabled when a copy of its object is shown in a window.
class IDisableInGUI {
public:
    virtual ~IDisableInGUI() = default;
};

}  // namespace Tolvar::SDK
