#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

/// Sets a flag to true and clears it when the scope ends, even through an exception.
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
