#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

enum class SocialFunction { Posting = 2 };

/// What social networks can do for the player. There are none on the desktop, so whatever needs one stays hidden.
class SocialManager {
public:
    static bool IsSupported(SocialFunction) { return false; }
    /// False when nobody did it.
    static bool CallFunction(SocialFunction, const std::string&) { return false; }
};

}  // namespace Tolvar::SDK
