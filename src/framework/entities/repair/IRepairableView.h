#pragma once

namespace Tolvar::SDK {

/// The view of an object that can be broken.
class IRepairableView {
public:
    virtual ~IRepairableView() = default;
    /// Returns false while the object is broken or being repaired.
    virtual bool IsIntact() const = 0;
};

}  // namespace Tolvar::SDK
