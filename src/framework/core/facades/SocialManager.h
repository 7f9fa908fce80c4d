#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

enum class SocialFunction { Posting = 2 };

/// The interface to social networks. There are none on the desktop, so features that need one stay hidden.
class SocialManager {
public:
    static bool IsSupported(SocialFunction) { return false; }
    /// Returns false if no network handled the call.
    static bool CallFunction(SocialFunction, const std::string&) { return false; }
};

}  // namespace Tolvar::SDK
