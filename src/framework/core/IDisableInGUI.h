#pragma once

namespace Tolvar::SDK {

/// A part that has no business on a copy of its object that a window shows.
class IDisableInGUI {
public:
    virtual ~IDisableInGUI() = default;
};

}  // namespace Tolvar::SDK
