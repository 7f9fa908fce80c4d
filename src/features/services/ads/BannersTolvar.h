#pragma once

#include <vector>

#include "core/runtime/Deadline.h"
#include "engine/math/Math.h"
#include "items/goods/PlayerValue.h"
#include "services/ads/AdSources.h"

namespace Engine {
class Canvas;
}

namespace Tolvar::SDK {

class EffectData;

/// Shows a banner in cycles: visible for `showTime` seconds, then hidden for `cooldownTime` seconds.
class BannersTolvar final : public Component {
public:
    static void Describe(TypeBuilder<BannersTolvar>& type);

    /// Replaces the manager's settings for a segment of players.
    struct FilteredAdSettings {
        static void Describe(TypeBuilder<FilteredAdSettings>& type);
        PlayerValue::SpendingType spendingMask{};
        PlayerValue::StayingType stayingMask{};
        bool disabled = false;
        int cooldownTime = 10;
    };

    /// Raised with the banner's height in pixels, one frame after it was shown.
    static StaticEvent<float> OnShown;
    static StaticEvent<> OnHidden;
    /// Raised when a banner has loaded.
    static StaticEvent<> onReady;

    static const Ref<BannersTolvar>& Instance() { return instance; }
    static Color BackgroundColor() { return instance ? instance->backgroundColor : Color(); }

    bool Disabled() const;
    /// Returns the segment's cooldown, else the manager's own. The cycle uses only the latter.
    int CoolDownTime() const;
    /// Shows a banner now, or as soon as the next one is due.
    void ShowBanner();
    void Hide();
    /// Announces that the banner is hidden, and queues the next one.
    void Hidden();
    void LoadAds();

    void OnCreate() override;
    void OnStart() override;

private:
    void Loaded(bool isOK);
    void Shown();
    void Resise(float size);
    void QueueShow();

    static inline Ref<BannersTolvar> instance;

    int minLevel = 0;
    bool disabled = false;
    int showTime = 120, cooldownTime = 10;
    Color backgroundColor;
    std::vector<FilteredAdSettings> filteredSettings;
    Ref<EffectData> disableEffect;

    AdSources<BannersWrapper> bannerSources;
    Deadline nextShow;
};

/// Shrinks its stretched rectangle by the banner's height while a banner is visible.
class UIBannerSpace final : public Component {
public:
    static void Describe(TypeBuilder<UIBannerSpace>& type);

    void MakeSpace(float size);
    void MakeNormal() { MakeSpace(0); }

    void OnStart() override;

private:
    Ref<Canvas> scaler;  // converts pixels to canvas units
};

}  // namespace Tolvar::SDK
