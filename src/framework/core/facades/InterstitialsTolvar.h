#pragma once

#include <string>

#include "core/facades/AdInfo.h"
#include "core/facades/Facade.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Loads, rations and shows interstitials. The calls are those of InterstitialsTolvar, whose events the provider
/// raises.
class IInterstitialsProvider {
public:
    virtual ~IInterstitialsProvider() = default;
    virtual bool Disabled() const = 0;
    virtual void SetDisabled(bool isDisabled) = 0;
    virtual bool Block() const = 0;
    virtual void SetBlock(bool isBlocked) = 0;
    virtual bool AdLoaded() const = 0;
    virtual bool IsInterstitialAdReady() const = 0;
    virtual void ShowInterstitial(const std::string& windowName) = 0;
};

/// Full-screen ads that are shown between moments of play. Without a provider they are disabled.
class InterstitialsTolvar : public Facade<IInterstitialsProvider> {
public:
    /// The tag that OnInterShown reports.
    static constexpr const char* interstitialEventTag = "interstitial";

    /// Raised when an interstitial has finished loading.
    static StaticEvent<> OnInterReady;
    /// Raised after every interstitial, except one that was shown in place of a rewarded video.
    static StaticEvent<const AdResult&> OnInterShown;
    static StaticEvent<const AdInfo&> OnInterPaid;

    static bool Disabled() { return !provider || provider->Disabled(); }
    /// Stores the player's choice: false forces interstitials on, and true leaves the decision to the game's settings.
    static void SetDisabled(bool isDisabled);
    /// A block disables interstitials temporarily, whatever the player chose.
    static bool Block() { return provider && provider->Block(); }
    static void SetBlock(bool isBlocked);

    static bool AdLoaded() { return provider && provider->AdLoaded(); }
    /// Returns whether an interstitial is loaded, enabled and due.
    static bool IsInterstitialAdReady() { return provider && provider->IsInterstitialAdReady(); }
    /// Shows a loaded interstitial even if none is due. `windowName` is reported as its placement.
    static void ShowInterstitial(const std::string& windowName = {});
};

}  // namespace Tolvar::SDK
