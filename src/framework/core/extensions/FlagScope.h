#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

/// Sets a flag for as long as it exists, also when an exception ends that.
class FlagScope {
public:
    explicit FlagScope(bool& flag) : target(flag) { target = true; }
    FlagScope(const FlagScope&) = delete;
    FlagScope& operator=(const FlagScope&) = delete;
    ~FlagScope() { target = false; }

private:
    bool& target;
};

}  // namespace Tolvar::SDK
