/*
 * Forwards the interstitial calls to the provider and defines the events that it raises. While no
 * provider is set, a call here returns without effect and is not kept for later.
 */
#include "core/facades/InterstitialsTolvar.h"

namespace Tolvar::SDK {

constinit StaticEvent<> InterstitialsTolvar::OnInterReady;
constinit StaticEvent<const AdResult&> InterstitialsTolvar::OnInterShown;
constinit StaticEvent<const AdInfo&> InterstitialsTolvar::OnInterPaid;

void InterstitialsTolvar::SetDisabled(bool isDisabled) {
    if (provider) provider->SetDisabled(isDisabled);
}

void InterstitialsTolvar::SetBlock(bool isBlocked) {
    if (provider) provider->SetBlock(isBlocked);
}

void InterstitialsTolvar::ShowInterstitial(const std::string& windowName) {
    if (provider) provider->ShowInterstitial(windowName);
}

}  // namespace Tolvar::SDK
