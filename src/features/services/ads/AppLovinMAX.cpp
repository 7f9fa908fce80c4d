/*
 * Connects the ad wrappers to the mediation SDK, whose callbacks are shared by all units of a
 * format. Listen narrows them to the wrapper's own unit. Videos and interstitials run a loop: a
 * queued load sets network and price, showing ends in a hidden or failed callback, and that queues
 * the next load. Banners are created once in the SDK and then only shown and hidden. A derived
 * Init must call StartLoading before its own Listen calls, because StartLoading clears all
 * subscriptions.
 */
#include "services/ads/AppLovinMAX.h"

#include <algorithm>

#include "core/config/BundleManager.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "services/ads/BannersTolvar.h"

namespace Tolvar::SDK {

void AppLovinMAX::Init(const std::string& key) {
    IMediationSdk& sdk = MediationSdk::Get();
    // Subscribed before Initialize, so that the callback can't be missed even if it comes during
    // that call. The flag is set before OnInit is raised, so handlers already see Initiated() as
    // true.
    sdk.OnInitialized.Add(this, [this] {
        initiated = true;
        OnInit.Raise();
    });
    sdk.SetKey(key);
    SetTracking();
    sdk.Initialize();
}

// All wrappers --------------------------------------------------------------------------------------------------------

template<class Kind, IMediationSdk::Format AdFormat>
const Type& MediatedWrapper<Kind, AdFormat>::NetworkType() const {
    return Type::Of<AppLovinMAX>();
}

// Being a template itself, Listen isn't covered by the explicit instantiations below, so it can
// only be called from this file.
template<class Kind, IMediationSdk::Format AdFormat>
template<class F>
void MediatedWrapper<Kind, AdFormat>::Listen(Event<const Ad&> Callbacks::* callback, F handler) {
    subscriptions.Add(MediationSdk::Get().CallbacksOf(AdFormat).*callback, this, [this, handler](const Ad& ad) {
        if (ad.unit == this->data.placementID) handler(ad);
    });
}

template<class Kind, IMediationSdk::Format AdFormat>
void MediatedWrapper<Kind, AdFormat>::ReportRevenue(const Ad& ad) {
    AdInfo info;
    // The platform is the mediation service, while the source is the network that filled the ad.
    info.Platform = ProviderName();
    info.Source = ad.network;
    info.Revenue = ad.revenue;
    info.Currency = "USD";
    info.UnitName = ad.unit;
    info.Format = ad.format;
    this->Paid.Raise(info);
}

// Videos and interstitials --------------------------------------------------------------------------------------------

template<class Kind, IMediationSdk::Format AdFormat>
bool MediatedFullScreenWrapper<Kind, AdFormat>::IsReady() const {
    return MediationSdk::Get().IsReady(AdFormat, this->data.placementID);
}

template<class Kind, IMediationSdk::Format AdFormat>
bool MediatedFullScreenWrapper<Kind, AdFormat>::IsLoading() const {
    constexpr int64_t SecondsAfterFailure = 6;
    // After a failure at time 100 this is true up to 105 and false from 106. Meanwhile LoadMissing
    // skips the wrapper and leaves the reload to the wrapper's own retry. A load under way without
    // a recent failure doesn't count.
    return !IsReady() && Clocks::time - this->lastRequest < SecondsAfterFailure;
}

template<class Kind, IMediationSdk::Format AdFormat>
void MediatedFullScreenWrapper<Kind, AdFormat>::Load(float) {
    MediationSdk::Get().Load(AdFormat, this->data.placementID);
}

template<class Kind, IMediationSdk::Format AdFormat>
void MediatedFullScreenWrapper<Kind, AdFormat>::EnqueueLoadIn(double seconds) {
    // The delay only postpones joining the shared queue, so the load itself may start later.
    Delay::CallIn(Action<>(this, [this] { this->EnqueueLoad(); }), seconds);
}

template<class Kind, IMediationSdk::Format AdFormat>
void MediatedFullScreenWrapper<Kind, AdFormat>::StartLoading(double retrySeconds) {
    using Ad = IMediationSdk::Ad;
    using Callbacks = IMediationSdk::Callbacks;
    // The handlers below copy this lambda, since it is gone when StartLoading returns.
    const auto retry = [this, retrySeconds](const Ad&) {
        this->lastRequest = Clocks::time;
        EnqueueLoadIn(retrySeconds);
    };
    // Prevents double handlers if the wrapper is set up again.
    this->subscriptions.Clear();
    // Network and price are stored before Loaded is raised, so that a manager comparing prices in
    // its handler sees the new ones.
    this->Listen(&Callbacks::OnLoaded, [this](const Ad& ad) {
        network = ad.network.empty() ? AppLovinInterstitialsTolvar::unknown : ad.network;
        this->price = ad.revenue;
        this->Loaded.Raise(IsReady(), this->data);
    });
    this->Listen(&Callbacks::OnLoadFailed, retry);
    // The failure time is set before Shown is raised, so a manager that reacts by loading already
    // finds the retry under way.
    this->Listen(&Callbacks::OnDisplayFailed, [this, retry](const Ad& ad) {
        this->price = AdBase::NoPrice;
        retry(ad);
        this->Shown.Raise(false, network);
    });
    this->Listen(&Callbacks::OnRevenuePaid, [this](const Ad& ad) { this->ReportRevenue(ad); });
    this->EnqueueLoad();
}

// The header declares these as extern, so a new pair of base class and format needs a line in both
// places to link.
template class MediatedWrapper<VideoAdsWrapper, IMediationSdk::Format::Rewarded>;
template class MediatedWrapper<InterstitialsWrapper, IMediationSdk::Format::Interstitial>;
template class MediatedWrapper<BannersWrapper, IMediationSdk::Format::Banner>;
template class MediatedFullScreenWrapper<VideoAdsWrapper, IMediationSdk::Format::Rewarded>;
template class MediatedFullScreenWrapper<InterstitialsWrapper, IMediationSdk::Format::Interstitial>;

void AppLovinVideosTolvar::Init() {
    StartLoading(0.5);
    Listen(&Callbacks::OnClicked, [this](const Ad&) { fullWatch = true; });
    Listen(&Callbacks::OnRevenuePaid, [this](const Ad&) { fullWatch = true; });
    // A rewarded video is reported here and again when it is hidden, where fullWatch is still
    // true.
    Listen(&Callbacks::OnReward, [this](const Ad& ad) {
        fullWatch = true;
        ReportLater(true, ad.network);
    });
    Listen(&Callbacks::OnHidden, [this](const Ad&) {
        // Without a reward, click or payment, a video from a network in checkSkipped gives false,
        // while one from another network has a count of 0 and gives true. The result is fixed now,
        // before the deferred report runs.
        ReportLater(fullWatch || std::ranges::count(checkSkipped, network) == 0, network);
        price = NoPrice;
        Delay::Call(Action<>(this, [this] { EnqueueLoad(); }));
    });
}

// Raises Shown outside the SDK's callback. The name is copied because the ad it comes from may be
// gone by then.
void AppLovinVideosTolvar::ReportLater(bool isOK, const std::string& networkName) {
    Delay::Call(Action<>(this, [this, isOK, networkName] { Shown.Raise(isOK, networkName); }));
}

void AppLovinVideosTolvar::Show() {
    if (!IsReady()) return Shown.Raise(false, "unknown");
    // Reset for each showing, or the last video's full watch would count for this one too.
    fullWatch = false;
    MediationSdk::Get().Show(IMediationSdk::Format::Rewarded, data.placementID, placement);
}

bool AppLovinVideosTolvar::LaunchPadTest() const {
    // Stops at the first empty field. If both IDs are missing, only companyID is logged.
    for (const auto& [field, isMissing] : {std::pair{"data", data.wrapperType == nullptr},
                                           {"companyID", data.companyID.empty()},
                                           {"placementID", data.placementID.empty()}}) {
        if (!isMissing) continue;
        Log::Error("empty {} in {}", field, ProviderName());
        return false;
    }
    Log::Info("{} is ok v.{}", ProviderName(), MediationSdk::Get().Version());
    return true;
}

void AppLovinInterstitialsTolvar::Init() {
    StartLoading(2.5);
    Listen(&Callbacks::OnHidden, [this](const Ad&) {
        // Every closed interstitial counts, whatever its network, and it is reported at once
        // rather than deferred.
        Shown.Raise(true, network);
        price = NoPrice;
        // Drops the last failure's time, so that IsLoading doesn't go on counting it.
        lastRequest = 0;
        EnqueueLoadIn(0.5);
    });
}

void AppLovinInterstitialsTolvar::Show() {
    if (!IsReady()) return Shown.Raise(false, unknown);
    MediationSdk::Get().Show(IMediationSdk::Format::Interstitial, data.placementID, placement);
}

// Banners -------------------------------------------------------------------------------------------------------------

bool AppLovinBanners::useBanners() {
    // Missing bundle data counts as banners being off.
    const Ref<BundleDataAds> ads = BundleManager::GetData<BundleDataAds>();
    return ads && ads->UseBanners;
}

void AppLovinBanners::Init() {
    subscriptions.Clear();
    Listen(&Callbacks::OnRevenuePaid, [this](const Ad& ad) { ReportRevenue(ad); });
    if (!useBanners()) return;
    IMediationSdk& sdk = MediationSdk::Get();
    sdk.SetBannerPlacement(data.placementID, data.placementID);
    sdk.CreateBanner(data.placementID, IMediationSdk::BannerPosition::BottomCenter);
    sdk.SetBannerBackground(data.placementID, BannersTolvar::BackgroundColor());
}

void AppLovinBanners::Load(float) {
    // Asks the SDK for nothing. The delayed event drives the manager's cycle, and its value only
    // tells whether the SDK is initialised.
    if (useBanners()) Delay::CallIn(Action<>(this, [this] { Loaded.Raise(IsReady(), data); }), 1);
}

void AppLovinBanners::Show() {
    if (!useBanners()) return;
    const std::string network = MediationSdk::Get().NetworkOf(data.placementID).value_or("unknown");
    MediationSdk::Get().ShowBanner(data.placementID);
    // Shown comes first, so the manager's timing is already running when the height is announced.
    Shown.Raise(true, network);
    Resize.Raise(Size().y);
}

void AppLovinBanners::Hide() {
    if (!useBanners()) return;
    MediationSdk::Get().HideBanner(data.placementID);
    // The manager takes a height of 0 as hidden.
    Resize.Raise(0);
}

}  // namespace Tolvar::SDK
