/*
 * Offers, shows and counts rewarded videos. RewardVideoReady tells a place whether it may offer
 * one; ShowRewardVideo stores the request, mutes the sound and shows a video or an interstitial,
 * whichever is priced higher; Watched takes the request back and counts a successful view; Answer,
 * in a deferred call, informs the caller and the listeners and loads again. Views are limited by a
 * shared pool that refills with time, or by a daily count for tags with their own settings. The
 * single lastRequest links the steps, so one viewing is open at a time.
 */
#include "services/ads/VideoAdsManager.h"

#include <cmath>
#include <limits>

#include "core/data/JSONHelper.h"
#include "core/facades/Statistics.h"
#include "core/runtime/Clocks.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "services/ads/InterstitialsManager.h"
#include "services/ads/PlayerSegment.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* VideoSection = "ads";

/// Returns the first settings for `tag`, or null.
auto* FindAdTag(auto& tagSettings, const std::string& tag) {
    const auto found = std::ranges::find(tagSettings, tag, &VideoAdsManager::AdTagSettings::tag);
    return found != tagSettings.end() ? &*found : nullptr;
}

int EvaluateForPlayer(const Expression& formula) {
    const Ref<PlayerValue>& value = PlayerValue::Current();
    const double level = Player::Current() ? Player::Current()->Level() : 0;
    return formula.EvaluateToInt({{"S", value ? value->SpendingPower() : 0}, {"L", level}});
}

}  // namespace

void VideoAdsManager::AdTagSettings::Describe(TypeBuilder<AdTagSettings>& type) {
    type.Field("tag", &AdTagSettings::tag)
        .Field("unlimited", &AdTagSettings::unlimited)
        .Field("alwaysOn", &AdTagSettings::alwaysOn)
        .Field("showsPerDay", &AdTagSettings::showsPerDay);
}

void VideoAdsManager::FilteredAdSettings::Describe(TypeBuilder<FilteredAdSettings>& type) {
    type.Field("spendingMask", &FilteredAdSettings::spendingMask)
        .Field("stayingMask", &FilteredAdSettings::stayingMask)
        .Field("unlimited", &FilteredAdSettings::unlimited)
        .Field("cooldownTimeExp", &FilteredAdSettings::cooldownTimeExp)
        .Field("poolSizeExp", &FilteredAdSettings::poolSizeExp);
}

void VideoAdsManager::Describe(TypeBuilder<VideoAdsManager>& type) {
    type.Name("Tolvar.SDK.AdsTolvar")
        .Base<Component>()
        .Field("unlimited", &VideoAdsManager::unlimited)
        .Field("minLevel", &VideoAdsManager::minLevel)
        .Field("cooldownTimeExp", &VideoAdsManager::cooldownTimeExp)
        .Field("poolSizeExp", &VideoAdsManager::poolSizeExp)
        .Field("filteredSettings", &VideoAdsManager::filteredSettings)
        .Field("tagSettings", &VideoAdsManager::tagSettings)
        .Field("customEventPoints", &VideoAdsManager::customEventPoints)
        .Property("currentPoolSize", &VideoAdsManager::currentPoolSize)
        .Property("totalViews", &VideoAdsManager::totalViews);
}

void VideoAdsManager::OnCreate() {
    if (instance) return DestroyNow();
    instance = this;
    AdsTolvar::Install(this);
}

void VideoAdsManager::OnStart() {
    RefillTags();
    // Starts with a full pool for the case that no save is read; Read replaces it.
    storedPoolSize = PoolSize();
    Player::OnDaysPlayedChanged.Add(this, [this](Player& player) {
        if (!player.IsCurrent()) return;
        RefillTags();
        Delay::Call(
            Action<>(Bind<&VideoAdsManager::Loaded>(this)));  // Places whose limit was reached offer videos again.
    });
    ownsSection = PlayerData::SerializationSubscribe(VideoSection, Bind<&VideoAdsManager::Write>(this),
                                                     Bind<&VideoAdsManager::Read>(this));
    videoSources.Build(*this, &BundleDataAds::VideoAdPlacements, &AdNetwork::VideoType, [this](AdBase& wrapper) {
        wrapper.Loaded.Add<&VideoAdsManager::Loaded>(this);
        wrapper.Shown.Add<&VideoAdsManager::Watched>(this);
        wrapper.Paid.Add(this, [](const AdInfo& adInfo) { AdsTolvar::OnVideoPaid.Raise(adInfo); });
    });
    if (Statistics::isFirstWaveLog) {
        for (const Ref<VideoAdsWrapper>& wrapper : videoSources.All()) wrapper->LaunchPadTest();
    }
    LoadVideo();
}

void VideoAdsManager::OnDestroy() {
    if (ownsSection) PlayerData::SerializationUnsubscribe(VideoSection);
    // A request still open here will get no Answer, so the mute it caused has to be lifted now.
    if (std::exchange(lastRequest, {})) SoundManager::ForceMute(false);
}

// Limits --------------------------------------------------------------------------------------------------------------

int VideoAdsManager::PoolSize() const {
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return EvaluateForPlayer(segment != nullptr ? segment->poolSizeExp : poolSizeExp);
}

int VideoAdsManager::CoolDownTime() const {
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    // At least 1, because currentPoolSize and SetCurrentPoolSize divide by it.
    return std::max(1, EvaluateForPlayer(segment != nullptr ? segment->cooldownTimeExp : cooldownTimeExp));
}

bool VideoAdsManager::UnlimitedAds() const {
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return segment != nullptr ? segment->unlimited : unlimited;
}

// Adds one view for each whole cooldown since lastShow instead of running a timer. With 2 stored,
// a cooldown of 600 and 1500 seconds gone, floor(2.5) gives 2 refills and a pool of 4, capped at
// PoolSize. The sum stays a double until it is clamped, so a long absence can't overflow int.
int VideoAdsManager::currentPoolSize() const {
    if (UnlimitedAds()) return PoolSize();
    const double refills = std::floor(static_cast<float>(Clocks::time - lastShow) / static_cast<float>(CoolDownTime()));
    return static_cast<int>(std::clamp<double>(storedPoolSize + refills, std::numeric_limits<int>::min(), PoolSize()));
}

// Moves lastShow to the latest whole refill and keeps the part already waited: with 1500 seconds
// gone and a cooldown of 600, it becomes 300 seconds ago. Pass a value based on currentPoolSize,
// or the refills up to that point are lost.
void VideoAdsManager::SetCurrentPoolSize(int views) {
    storedPoolSize = views;
    lastShow = Clocks::time - (Clocks::time - lastShow) % CoolDownTime();
}

void VideoAdsManager::SetTotalViews(int views) {
    viewCount = views;
    if (std::ranges::count(customEventPoints, views) > 0) AdsTolvar::OnTotalAdsWatched.Raise(views);
}

int VideoAdsManager::GetLeftCount(const std::string& tag) const {
    const AdTagSettings* settings = FindAdTag(tagSettings, tag);
    // A tag with its own settings has its own count; other tags share the pool.
    if (settings == nullptr) return currentPoolSize();
    return settings->unlimited ? std::numeric_limits<int>::max() : settings->showsLeft;
}

int VideoAdsManager::GetPoolSize(const std::string& tag) const {
    const AdTagSettings* settings = FindAdTag(tagSettings, tag);
    return settings != nullptr ? settings->showsPerDay : PoolSize();
}

void VideoAdsManager::ResetPool(const std::string& tag) {
    if (AdTagSettings* settings = FindAdTag(tagSettings, tag)) settings->showsLeft = settings->showsPerDay;
}

void VideoAdsManager::RefillTags() {
    for (AdTagSettings& settings : tagSettings) settings.showsLeft = settings.showsPerDay;
}

void VideoAdsManager::CountView(const std::string& tag) {
    if (AdTagSettings* settings = FindAdTag(tagSettings, tag)) {
        if (!settings->unlimited) --settings->showsLeft;
    } else if (!UnlimitedAds()) {
        SetCurrentPoolSize(currentPoolSize() - 1);
    }
}

// Showing -------------------------------------------------------------------------------------------------------------

bool VideoAdsManager::RewardVideoReady(const std::string& tag) {
    if (!Player::Current() || !Player::IsAtHome()) return false;
    const AdTagSettings* settings = FindAdTag(tagSettings, tag);
    if (Player::Current()->Level() < minLevel && (settings == nullptr || !settings->alwaysOn)) return false;
    // Comes before the limits and the loading check, since ShowRewardVideo can complete a skipped
    // request with success when no ad is loaded.
    if (AdsTolvar::IsVideoSkipEnabled(tag)) return true;
    if ((settings != nullptr || !UnlimitedAds()) && GetLeftCount(tag) < 1) return false;
    if (videoLoaded()) return true;
    // A place that asks in vain starts a load; meanwhile a loaded interstitial can stand in.
    LoadVideo();
    return InterstitialsTolvar::AdLoaded();
}

void VideoAdsManager::ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag) {
    if (videoSources.IsEmpty() || (!videoLoaded() && !InterstitialsTolvar::AdLoaded())) {
        if (onComplete) onComplete(AdsTolvar::IsVideoSkipEnabled(tag));
        return;
    }
    // A request that is still open is replaced and told false in a deferred call, after the new
    // one is in place.
    if (const auto replaced = std::exchange(lastRequest, Request{onComplete, tag}); replaced && replaced->onComplete) {
        Delay::Call(Action<>(this, [callback = replaced->onComplete] {
            if (callback.IsLiving()) callback(false);
        }));
    }
    SoundManager::ForceMute(true);
    const Ref<InterstitialsManager>& interstitials = InterstitialsManager::Instance();
    // Equal prices go to the video. The negated comparison also picks the interstitial if a price
    // is NaN, since >= is then false; a plain < would not.
    if (interstitials && !(MaxPrice() >= interstitials->MaxPrice())) {
        interstitials->ShowAsRewarded(Bind<&VideoAdsManager::Watched>(this), tag);
    } else if (const Ref<VideoAdsWrapper> best = BestWrapper()) {
        best->Show(tag);
    } else {
        // Reports failure by the usual path, so that the request is cleared and the sound returns.
        Watched(false, "unknown");
    }
}

void VideoAdsManager::Watched(bool isOK, const std::string& network) {
    // Taking the request out makes a second report for the same viewing find nothing and end as
    // double_call, without another reward.
    const std::optional<Request> request = std::exchange(lastRequest, {});
    if (!request) {
        AdsTolvar::OnVideoError.Raise("double_call", network);
        return Delay::Call(Action<>(Bind<&VideoAdsManager::LoadVideo>(this)));
    }
    // Counted before the deferred Answer, so that a place asking in between sees the lower limit.
    if (isOK) CountView(request->tag);
    Delay::Call(Action<>(this, [this, request, isOK, network] { Answer(*request, isOK, network); }));
}

void VideoAdsManager::Answer(const Request& request, bool isOK, const std::string& network) {
    // If a new request came before this call, its mute must stay.
    if (!lastRequest) SoundManager::ForceMute(false);
    if (request.onComplete.IsLiving()) Guard(this, [&] { request.onComplete(isOK); });
    AdsTolvar::OnVideoShown.Raise({isOK, request.tag, network});
    SetTotalViews(viewCount + 1);
    LoadVideo();
}

// Loading -------------------------------------------------------------------------------------------------------------

void VideoAdsManager::LoadVideo() {
    if (videoSources.IsEmpty()) return;
    // One checker at a time is enough; it polls each second and raises OnVideoReady. Loaded raises
    // it too, so listeners may hear of one load twice.
    if (!videoLoaded() && !stateChecker.IsRunning()) stateChecker = Start(WaitUntilLoaded());
    videoSources.LoadMissing(*this, Bind<&VideoAdsManager::LoadVideo>(this));
}

Routine<> VideoAdsManager::WaitUntilLoaded() {
    co_await Frame();
    while (!videoLoaded()) co_await Seconds(1);
    AdsTolvar::OnVideoReady.Raise();
}

void VideoAdsManager::Loaded() {
    if (videoLoaded()) AdsTolvar::OnVideoReady.Raise();
    LoadVideo();
}

// Saving --------------------------------------------------------------------------------------------------------------

Value VideoAdsManager::Write(Player&) const {
    const auto section = MakeShared<JsonObject>();
    section->Set("last", lastShow);
    section->Set("pool", storedPoolSize);
    section->Set("sum", viewCount);
    for (const AdTagSettings& settings : tagSettings) {
        // Full counts are left out; Read refills the tags first, so a missing key means full.
        if (!settings.unlimited && settings.showsLeft < settings.showsPerDay)
            section->Set(std::string_view("tag_" + settings.tag), settings.showsLeft);
    }
    return section;
}

void VideoAdsManager::Read(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    const Shared<JsonObject> section = JSONHelper::GetRecord(saved);
    // A saved time later than now, as after the clock was set back, would make the elapsed time
    // negative.
    lastShow = std::clamp<int64_t>(JSONHelper::Get(section, "last", Clocks::time), 0, Clocks::time);
    storedPoolSize = JSONHelper::Get(section, "pool", PoolSize());
    // The upper bound leaves room to add views without overflowing int.
    viewCount = std::clamp(JSONHelper::Get(section, "sum", 0), 0, std::numeric_limits<int>::max() / 2);
    RefillTags();
    // On a new day the saved counts are ignored and the tags stay full.
    if (!player.IsDateChanged()) {
        for (AdTagSettings& settings : tagSettings)
            JSONHelper::TryGet(section, std::string_view("tag_" + settings.tag), settings.showsLeft);
    }
    // Folds the refills earned while away into the pool: 1 stored and 3 cooldowns gone become 4,
    // if PoolSize allows it.
    SetCurrentPoolSize(currentPoolSize());
}

}  // namespace Tolvar::SDK
