#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/data/Expression.h"
#include "core/facades/AdsTolvar.h"
#include "items/goods/PlayerValue.h"
#include "services/ads/AdSources.h"

namespace Tolvar::SDK {

class Player;

/// Loads, rations and shows rewarded videos behind the facade AdsTolvar, which is also its name in content.
///
/// A tag with its own settings has a daily limit. All other tags share a pool of views that refills over time.
class VideoAdsManager final : public Component, public IVideoAdsProvider {
public:
    static void Describe(TypeBuilder<VideoAdsManager>& type);

    struct AdTagSettings {
        static void Describe(TypeBuilder<AdTagSettings>& type);
        std::string tag;
        bool unlimited = false;
        bool alwaysOn = false;  // offered below `minLevel` too
        int showsPerDay = 3;
        int showsLeft = 0;
    };
    /// Replaces the manager's pool settings for a segment of players.
    struct FilteredAdSettings {
        static void Describe(TypeBuilder<FilteredAdSettings>& type);
        PlayerValue::SpendingType spendingMask{};
        PlayerValue::StayingType stayingMask{};
        bool unlimited = false;
        Expression cooldownTimeExp, poolSizeExp;
    };

    static const Ref<VideoAdsManager>& Instance() { return instance; }

    bool RewardVideoReady(const std::string& tag) override;
    void ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag) override;
    int GetLeftCount(const std::string& tag) const override;
    int GetPoolSize(const std::string& tag) const override;
    void ResetPool(const std::string& tag) override;

    int PoolSize() const;
    /// Returns the seconds in which one view is refilled, at least 1.
    int CoolDownTime() const;
    bool UnlimitedAds() const;
    /// Returns the views in the pool, including those refilled since it was last set.
    int currentPoolSize() const;
    /// Sets the views in the pool. The elapsed part of the current refill carries over.
    void SetCurrentPoolSize(int views);
    /// Returns the number of past viewings, including failed ones.
    int totalViews() const { return viewCount; }
    void SetTotalViews(int views);

    bool videoLoaded() const { return static_cast<bool>(BestWrapper()); }
    Ref<VideoAdsWrapper> BestWrapper() const { return videoSources.Best(); }
    double MaxPrice() const { return videoSources.MaxPrice(); }
    void LoadVideo();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    struct Request {
        Action<bool> onComplete;
        std::string tag;
    };

    void Loaded();
    void Watched(bool isOK, const std::string& network);
    void Answer(const Request& request, bool isOK, const std::string& network);
    void CountView(const std::string& tag);
    Routine<> WaitUntilLoaded();
    void RefillTags();
    Value Write(Player&) const;
    void Read(Player& player, const Value& section);

    static inline Ref<VideoAdsManager> instance;

    bool unlimited = false;
    int minLevel = 0;
    Expression cooldownTimeExp, poolSizeExp;  // "S": the player's spending power, "L": the level
    std::vector<FilteredAdSettings> filteredSettings;
    std::vector<AdTagSettings> tagSettings;
    std::vector<int> customEventPoints{1, 5, 10, 15, 20, 25, 30, 40, 50};

    AdSources<VideoAdsWrapper> videoSources;
    std::optional<Request> lastRequest;
    int64_t lastShow = 0;  // the clock time from which refills are counted
    int storedPoolSize = 0, viewCount = 0;
    RoutineRef<> stateChecker;
    bool ownsSection = false;
};

}  // namespace Tolvar::SDK
