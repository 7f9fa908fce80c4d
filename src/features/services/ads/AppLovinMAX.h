#pragma once

#include <string>
#include <string_view>

#include "engine/events/Subscriptions.h"
#include "services/ads/AdBase.h"
#include "services/ads/AdNetwork.h"
#include "services/sdk/MediationSdk.h"

namespace Tolvar::SDK {

/// What the three wrappers of the mediation service have in common. `Kind` is the wrapper's base class.
template<class Kind, IMediationSdk::Format AdFormat>
class MediatedWrapper : public Kind {
public:
    const Type& NetworkType() const override;
    std::string ProviderName() const override { return "AppLovin"; }
    void OnDestroy() override { subscriptions.Clear(); }

protected:
    using Ad = IMediationSdk::Ad;
    using Callbacks = IMediationSdk::Callbacks;

    /// Subscribes `handler` to a callback of this format, for ads of this wrapper's unit only.
    template<class F>
    void Listen(Event<const Ad&> Callbacks::* callback, F handler);
    void ReportRevenue(const Ad& ad);

    Subscriptions subscriptions;
};

/// The loading, showing and retrying that videos and interstitials share.
template<class Kind, IMediationSdk::Format AdFormat>
class MediatedFullScreenWrapper : public MediatedWrapper<Kind, AdFormat> {
public:
    bool IsReady() const override;
    /// Returns true for six seconds after a failure.
    bool IsLoading() const override;
    void Load(float maxDelay) override;

protected:
    /// Subscribes to loads, failures and revenue, and queues the first load. Failures are retried after `retrySeconds`.
    void StartLoading(double retrySeconds);
    void EnqueueLoadIn(double seconds);

    /// The network that filled the loaded ad.
    std::string network;
};

class AppLovinVideosTolvar final : public MediatedFullScreenWrapper<VideoAdsWrapper, IMediationSdk::Format::Rewarded> {
public:
    static void Describe(TypeBuilder<AppLovinVideosTolvar>& type) { type.Base<VideoAdsWrapper>(); }

    /// The networks whose videos don't count as watched when they are closed early.
    static constexpr std::string_view checkSkipped[] = {"Google AdMob", MediationStandIn::OwnNetwork};

    void Show() override;
    bool LaunchPadTest() const override;

private:
    void Init() override;
    void ReportLater(bool isOK, const std::string& networkName);

    bool fullWatch = false;
};

class AppLovinInterstitialsTolvar final
    : public MediatedFullScreenWrapper<InterstitialsWrapper, IMediationSdk::Format::Interstitial> {
public:
    static void Describe(TypeBuilder<AppLovinInterstitialsTolvar>& type) { type.Base<InterstitialsWrapper>(); }

    static constexpr const char* unknown = "Unknown";

    void Show() override;

private:
    void Init() override;
};

class AppLovinBanners final : public MediatedWrapper<BannersWrapper, IMediationSdk::Format::Banner> {
public:
    static void Describe(TypeBuilder<AppLovinBanners>& type) { type.Base<BannersWrapper>(); }

    static constexpr Vec2 phoneSize{320, 50}, tabletSize{768, 90};

    bool IsReady() const override { return MediationSdk::Get().IsInitialized(); }
    void Load(float maxDelay) override;
    void Show() override;
    void Hide() override;
    Vec2 Size() const override { return MediationSdk::Get().IsTablet() ? tabletSize : phoneSize; }

private:
    void Init() override;
    static bool useBanners();
};

/// The ad network that is served by MediationSdk.
class AppLovinMAX final : public AdNetworkOf<AppLovinVideosTolvar, AppLovinInterstitialsTolvar, AppLovinBanners> {
public:
    static void Describe(TypeBuilder<AppLovinMAX>& type) { type.Base<AdNetwork>(); }

    void SetTracking() override {}
    void Init(const std::string& key) override;
    bool Initiated() const override { return initiated; }

private:
    bool initiated = false;
};

// The shared members are defined in AppLovinMAX.cpp.
extern template class MediatedWrapper<VideoAdsWrapper, IMediationSdk::Format::Rewarded>;
extern template class MediatedWrapper<InterstitialsWrapper, IMediationSdk::Format::Interstitial>;
extern template class MediatedWrapper<BannersWrapper, IMediationSdk::Format::Banner>;
extern template class MediatedFullScreenWrapper<VideoAdsWrapper, IMediationSdk::Format::Rewarded>;
extern template class MediatedFullScreenWrapper<InterstitialsWrapper, IMediationSdk::Format::Interstitial>;

}  // namespace Tolvar::SDK
