#pragma once

#include <cstdint>
#include <string>

#include "core/facades/Facade.h"

namespace Tolvar::SDK {

/// What a widget can ask of a social network. `Hide` and `ShowAlways` only control the widget's visibility.
enum class SocialFunction : uint8_t {
    Hide,
    Invite,
    Posting,
    Subscribe,
    Link,
    Favorite,
    OurSupport,
    PlatformSupport,
    ShowAlways = 255
};

/// Knows the social networks of this build. The calls are those of SocialManager.
class ISocialProvider {
public:
    virtual ~ISocialProvider() = default;
    virtual bool IsSupported(SocialFunction function) const = 0;
    virtual bool CallFunction(SocialFunction function, const std::string& message) = 0;
};

/// Lets widgets use social functions without knowing which networks exist.
class SocialManager : public Facade<ISocialProvider> {
public:
    /// Returns whether a widget for `function` should be shown. Without a provider, nothing is ruled out.
    static bool IsSupported(SocialFunction function) { return !provider || provider->IsSupported(function); }
    /// Offers the call to each network in turn, which interprets `message`. Returns false if none handled it.
    static bool CallFunction(SocialFunction function, const std::string& message = {}) {
        return provider && provider->CallFunction(function, message);
    }
};

}  // namespace Tolvar::SDK
