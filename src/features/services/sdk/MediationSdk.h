#pragma once

#include <array>
#include <functional>
#include <optional>
#include <set>

#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// The client library of the service that chooses among ad networks. All callbacks come on the main thread, in a later
/// frame than the call that caused them.
class IMediationSdk {
public:
    enum class Format { Rewarded, Interstitial, Banner };
    enum class BannerPosition { TopCenter, BottomCenter };

    struct Ad {
        std::string unit, network, format, placement;
        double revenue = 0;
    };
    /// The callbacks of one format, for all of its ad units. After a failed load, only the ad's unit is set.
    struct Callbacks {
        Event<const Ad&> OnLoaded, OnLoadFailed, OnDisplayed, OnDisplayFailed, OnClicked, OnRevenuePaid, OnReward,
            OnHidden;
    };

    virtual ~IMediationSdk() = default;

    Event<> OnInitialized;
    Callbacks& CallbacksOf(Format format) { return callbacks[static_cast<size_t>(format)]; }

    virtual void SetKey(const std::string& key) = 0;
    virtual void Initialize() = 0;
    virtual bool IsInitialized() const = 0;
    virtual std::string Version() const = 0;
    virtual bool IsTablet() const = 0;

    // Rewarded videos and interstitials.
    virtual void Load(Format format, const std::string& unit) = 0;
    virtual bool IsReady(Format format, const std::string& unit) const = 0;
    virtual void Show(Format format, const std::string& unit, const std::string& placement) = 0;

    virtual void SetBannerPlacement(const std::string& unit, const std::string& placement) = 0;
    /// Creates a hidden banner.
    virtual void CreateBanner(const std::string& unit, BannerPosition position) = 0;
    virtual void SetBannerBackground(const std::string& unit, Color color) = 0;
    virtual void ShowBanner(const std::string& unit) = 0;
    virtual void HideBanner(const std::string& unit) = 0;
    /// Returns the network that filled the unit's current ad, if there is one.
    virtual std::optional<std::string> NetworkOf(const std::string& unit) const = 0;

private:
    std::array<Callbacks, 3> callbacks;
};

/// Serves the game's own clip as every video and interstitial. Its banners are not drawn.
class MediationStandIn final : public IMediationSdk, public SdkStandIn {
public:
    static constexpr const char* OwnNetwork = "House";
    enum class Ending { Watched, ClosedEarly };

    /// Plays an ad and reports how it ended. Returns false if it can't be played.
    using Screen = std::function<bool(std::function<void(Ending)>)>;
    /// By default, this is the window UIVideoClip.
    Screen screen = PlayClip;

    std::string network = OwnNetwork;
    double videoRevenue = 0, interstitialRevenue = 0;
    bool failsToLoad = false, isTablet = false;

    void SetKey(const std::string&) override { Record("SetKey"); }
    void Initialize() override;
    bool IsInitialized() const override { return isInitialized; }
    std::string Version() const override { return "1.0"; }
    bool IsTablet() const override { return isTablet; }

    void Load(Format format, const std::string& unit) override;
    bool IsReady(Format format, const std::string& unit) const override { return loaded.contains({format, unit}); }
    void Show(Format format, const std::string& unit, const std::string& placement) override;

    void SetBannerPlacement(const std::string& unit, const std::string& placement) override {
        Record("SetBannerPlacement {} {}", unit, placement);
    }
    void CreateBanner(const std::string& unit, BannerPosition) override { Record("CreateBanner {}", unit); }
    void SetBannerBackground(const std::string& unit, Color) override { Record("SetBannerBackground {}", unit); }
    void ShowBanner(const std::string& unit) override { Record("ShowBanner {}", unit); }
    void HideBanner(const std::string& unit) override { Record("HideBanner {}", unit); }
    std::optional<std::string> NetworkOf(const std::string&) const override { return network; }

private:
    static bool PlayClip(std::function<void(Ending)> onEnd);
    Ad AdFor(Format format, const std::string& unit, const std::string& placement = {}) const;
    void Finish(Format format, const Ad& ad, Ending ending);
    /// Runs `call` in the next frame, unless this object has been destroyed by then.
    void Later(std::function<void()> call) const;

    std::set<std::pair<Format, std::string>> loaded;
    bool isInitialized = false;
    std::shared_ptr<void> lifetime = std::make_shared<char>();
};

using MediationSdk = Sdk<IMediationSdk, MediationStandIn>;

}  // namespace Tolvar::SDK
