#pragma once

#include <string>

#include "core/config/PlatformType.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// Selects one platform or, if none is set, a whole group.
struct PlatformFilter {
    static void Describe(TypeBuilder<PlatformFilter>& type);

    PlatformGroup group = PlatformGroup::UNKNOWN;
    PlatformType platform = PlatformType::NONE;

    bool isSoft() const { return platform == PlatformType::NONE; }
    bool CheckPlatform(PlatformType other) const { return other == platform || (isSoft() && Group(other) == group); }
    /// Returns "ANDROID/SAMSUNG", or "ANDROID/Any" for a whole group.
    std::string ToString() const;
};

}  // namespace Tolvar::SDK
