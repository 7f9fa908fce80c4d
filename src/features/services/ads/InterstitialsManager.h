#pragma once

#include <string>
#include <vector>

#include "core/facades/InterstitialsTolvar.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "items/goods/PlayerValue.h"
#include "services/ads/AdSources.h"

namespace Tolvar::SDK {

class EffectData;
class Player;
class WindowBase;

/// Shows interstitials on a timer and after chosen windows, behind the facade InterstitialsTolvar, which is also its
/// name in content. It also lends them to the manager of rewarded videos.
class InterstitialsManager final : public Component, public IInterstitialsProvider {
public:
    static void Describe(TypeBuilder<InterstitialsManager>& type);

    /// Replaces the manager's settings for a segment of players.
    struct FilteredAdSettings {
        static void Describe(TypeBuilder<FilteredAdSettings>& type);
        PlayerValue::SpendingType spendingMask{};
        bool disabled = false;
        int cooldownTime = 7200;
    };
    /// Receives whether the viewing counts, and the network's name.
    using ResultAction = Action<bool, const std::string&>;

    static const Ref<InterstitialsManager>& Instance() { return instance; }

    bool Disabled() const override;
    void SetDisabled(bool isDisabled) override { forceEnabled = !isDisabled; }
    bool Block() const override { return block; }
    void SetBlock(bool isBlocked) override;
    bool AdLoaded() const override { return static_cast<bool>(BestWrapper()); }
    bool IsInterstitialAdReady() const override;
    void ShowInterstitial(const std::string& windowName) override;
    /// Shows an interstitial in place of a rewarded video, whatever the settings and cooldowns say.
    void ShowAsRewarded(const ResultAction& onShown, const std::string& adTag);

    Ref<InterstitialsWrapper> BestWrapper() const { return interstitialSources.Best(); }
    double MaxPrice() const { return interstitialSources.MaxPrice(); }
    /// Returns the remote cooldown, else the segment's, else the manager's own. The timing uses only the last.
    int CoolDownTime() const;
    /// Returns when the next interstitial is due.
    const Deadline& NextShow() const { return nextShow; }
    void LoadAds();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Loaded(bool isOK);
    void Shown(bool isOK, const std::string& network);
    void OnWindowClosed(WindowBase& window);
    void OnNewSession() { Postpone(onLoadCooldown); }
    void OnVideoShown(const AdResult& result);
    /// Makes sure that no interstitial is due within the next `seconds`.
    void Postpone(int seconds);
    void RestartAutoShow();
    Routine<> AutoShowCoroutine();
    void CheckAutomateShow();
    Value Write(Player& player);
    void Read(Player& player, const Value& section);

    static inline Ref<InterstitialsManager> instance;

    std::vector<TypeSerialized> trackedWindows;
    std::string remoteDisable = "no_inter", remoteCooldown = "inter_cooldown";
    Ref<EffectData> disableEffect;
    int minLevel = 0;
    bool disabled = true, autoShow = false;
    int cooldownTime = 7200, initialCooldown = 1800, onLoadCooldown = 180, afterVideoCooldown = 180;
    std::vector<FilteredAdSettings> filteredSettings;

    AdSources<InterstitialsWrapper> interstitialSources;
    Subscriptions subscriptions;
    RoutineRef<> autoShowCoroutine;
    ResultAction adReward;  // set while an interstitial stands in for a video
    Deadline nextShow;
    bool forceEnabled = false, block = false, ownsSection = false;
};

}  // namespace Tolvar::SDK
