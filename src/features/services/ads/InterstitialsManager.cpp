/*
 * Decides when an interstitial may appear, shows it and loads the next. Closed windows and a timer
 * coroutine are the two occasions; both ask IsInterstitialAdReady, which combines player, level,
 * switches, a loaded ad and the deadline nextShow. Results come back through Shown, which restarts
 * that deadline after an ordinary success, reports in a deferred call and loads again. The video
 * manager can borrow an interstitial through ShowAsRewarded; adReward marks this and steers the
 * result to it instead of to the facade's event.
 */
#include "services/ads/InterstitialsManager.h"

#include "core/data/JSONHelper.h"
#include "core/facades/AdsTolvar.h"
#include "core/runtime/Clocks.h"
#include "gui/windows/GUIManager.h"
#include "player/effects/EffectData.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "services/ads/PlayerSegment.h"
#include "services/plugins/RemoteConfigData.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* InterstitialSection = "interad";

}  // namespace

void InterstitialsManager::FilteredAdSettings::Describe(TypeBuilder<FilteredAdSettings>& type) {
    type.Field("spendingMask", &FilteredAdSettings::spendingMask)
        .Field("disabled", &FilteredAdSettings::disabled)
        .Field("cooldownTime", &FilteredAdSettings::cooldownTime);
}

void InterstitialsManager::Describe(TypeBuilder<InterstitialsManager>& type) {
    type.Name("Tolvar.SDK.InterstitialsTolvar")
        .Base<Component>()
        .Field("trackedWindows", &InterstitialsManager::trackedWindows)
        .Field("remoteDisable", &InterstitialsManager::remoteDisable)
        .Field("remoteCooldown", &InterstitialsManager::remoteCooldown)
        .Field("disableEffect", &InterstitialsManager::disableEffect)
        .Field("minLevel", &InterstitialsManager::minLevel)
        .Field("disabled", &InterstitialsManager::disabled)
        .Field("cooldownTime", &InterstitialsManager::cooldownTime)
        .Field("initialCooldown", &InterstitialsManager::initialCooldown)
        .Field("onLoadCooldown", &InterstitialsManager::onLoadCooldown)
        .Field("afterVideoCooldown", &InterstitialsManager::afterVideoCooldown)
        .Field("filteredSettings", &InterstitialsManager::filteredSettings)
        .Field("autoShow", &InterstitialsManager::autoShow);
}

void InterstitialsManager::OnCreate() {
    // A second instance destroys itself before it touches the facade, so the first stays
    // installed.
    if (instance) return DestroyNow();
    instance = this;
    InterstitialsTolvar::Install(this);
}

void InterstitialsManager::OnStart() {
    ownsSection = PlayerData::SerializationSubscribe(InterstitialSection, Bind<&InterstitialsManager::Write>(this),
                                                     Bind<&InterstitialsManager::Read>(this));
    interstitialSources.Build(
        *this, &BundleDataAds::InterstitialAdPlacements, &AdNetwork::InterstitialType, [this](AdBase& wrapper) {
            wrapper.Loaded.Add<&InterstitialsManager::Loaded>(this);
            wrapper.Shown.Add<&InterstitialsManager::Shown>(this);
            wrapper.Paid.Add(this, [](const AdInfo& adInfo) { InterstitialsTolvar::OnInterPaid.Raise(adInfo); });
        });
    if (interstitialSources.IsEmpty()) return;
    subscriptions.Add<&InterstitialsManager::OnWindowClosed>(GUIManager::OnWindowClosed, this);
    subscriptions.Add<&InterstitialsManager::OnNewSession>(Player::OnNewSession, this);
    subscriptions.Add<&InterstitialsManager::OnVideoShown>(AdsTolvar::OnVideoShown, this);
    LoadAds();
    RestartAutoShow();
}

void InterstitialsManager::OnDestroy() {
    subscriptions.Clear();
    Delay::StopCoroutineNow(autoShowCoroutine);
    adReward = {};
    // ownsSection stays false on an instance that never subscribed the section, which keeps it
    // from removing another's handlers.
    if (ownsSection) PlayerData::SerializationUnsubscribe(InterstitialSection);
}

// Rationing -----------------------------------------------------------------------------------------------------------

bool InterstitialsManager::Disabled() const {
    // The first rule that applies wins: block, then the forced switch, then the effect or the
    // remote flag, then the segment's record, then the manager's own field. So SetDisabled(false)
    // overrides the remote flag but not a block.
    if (block) return true;
    if (forceEnabled) return false;
    if ((disableEffect && disableEffect->IsActive()) || RemoteConfigData::GetRemoteBool(remoteDisable, false))
        return true;
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return segment != nullptr ? segment->disabled : disabled;
}

int InterstitialsManager::CoolDownTime() const {
    // The default of -1 marks a missing remote value, so a remote 0 counts as a real cooldown.
    if (const int remote = RemoteConfigData::GetRemoteInt(remoteCooldown, -1); remote >= 0) return remote;
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return segment != nullptr ? segment->cooldownTime : cooldownTime;
}

bool InterstitialsManager::IsInterstitialAdReady() const {
    return Player::Current() && Player::IsAtHome() && Player::Current()->Level() >= minLevel && !Disabled() &&
           AdLoaded() && nextShow.IsOver();
}

// Takes the later of the two deadlines, so it never shortens a wait: with 100 seconds left,
// Postpone(180) gives 180; with 7200 left, nothing changes.
void InterstitialsManager::Postpone(int seconds) { nextShow = std::max(nextShow, Deadline::In(seconds)); }

void InterstitialsManager::OnVideoShown(const AdResult& result) {
    if (result.isOK) Postpone(afterVideoCooldown);
}

// Occasions -----------------------------------------------------------------------------------------------------------

void InterstitialsManager::OnWindowClosed(WindowBase& window) {
    const Type& type = Type::Of(window);
    if (std::ranges::count(trackedWindows, &type) == 0 || !IsInterstitialAdReady()) return;
    const auto show = [this, &type] { ShowInterstitial(std::string(type.ShortName())); };
    ExQueueConditions::CallInQueue(Action<>(this, show), QueueConditions::UIClickable);
}

void InterstitialsManager::SetBlock(bool isBlocked) {
    block = isBlocked;
    // The coroutine ends itself once the ads are disabled, so lifting the block has to start a new
    // one.
    RestartAutoShow();
}

void InterstitialsManager::RestartAutoShow() {
    // Drops both forms of waiting, the subscription to a loaded ad and the timer, so that at most
    // one is active afterwards.
    subscriptions.Remove<&InterstitialsManager::CheckAutomateShow>(InterstitialsTolvar::OnInterReady, this);
    Delay::StopCoroutineNow(autoShowCoroutine);
    if (autoShow && !Disabled()) autoShowCoroutine = Delay::Coroutine(AutoShowCoroutine());
}

Routine<> InterstitialsManager::AutoShowCoroutine() {
    constexpr int SecondsWhenDue = 60;
    while (IsActiveAndEnabled() && !Disabled()) {
        // With 45 seconds left it waits 45; once the deadline has passed it polls at intervals of
        // 60.
        co_await Seconds(nextShow.IsRunning() ? nextShow.SecondsLeft() : SecondsWhenDue);
        // An ad that is ready but not allowed now, for example during a visit, is tried again later.
        if (!AdLoaded()) {
            // With no ad loaded the wait passes to the event: CheckAutomateShow tries to show,
            // then starts the timer afresh.
            subscriptions.Add<&InterstitialsManager::CheckAutomateShow>(InterstitialsTolvar::OnInterReady, this);
            co_return;
        }
        if (IsInterstitialAdReady()) ShowInterstitial({});
    }
}

void InterstitialsManager::CheckAutomateShow() {
    if (IsInterstitialAdReady()) ShowInterstitial({});
    RestartAutoShow();
}

// Showing and loading -------------------------------------------------------------------------------------------------

void InterstitialsManager::ShowInterstitial(const std::string& windowName) {
    // An interstitial that stands in for a video is on the screen, and its result must reach the player.
    if (adReward) return;
    if (const Ref<InterstitialsWrapper> best = BestWrapper()) best->Show(windowName);
}

void InterstitialsManager::ShowAsRewarded(const ResultAction& onShown, const std::string& adTag) {
    // Set before Show, because Shown reads it to tell a borrowed interstitial from an ordinary
    // one. With no wrapper, the failure takes the same path and clears it.
    adReward = onShown;
    if (const Ref<InterstitialsWrapper> best = BestWrapper()) return best->Show(adTag);
    Shown(false, "Unknown");
}

void InterstitialsManager::Shown(bool isOK, const std::string& network) {
    // Must run before the exchange below empties adReward. A borrowed viewing does not start the
    // full cooldown; the video manager's event then leads to Postpone(afterVideoCooldown).
    if (isOK && !adReward) nextShow = Deadline::In(cooldownTime);
    // The reward is moved out now and not in the deferred call, so that the next ShowInterstitial
    // is no longer held up by it.
    Delay::Call(Action<>(this, [this, isOK, network, reward = std::exchange(adReward, {})] {
        if (!reward) {
            InterstitialsTolvar::OnInterShown.Raise({isOK, InterstitialsTolvar::interstitialEventTag, network});
        } else if (reward.IsLiving()) {
            reward(isOK, network);
        }
        LoadAds();
    }));
}

void InterstitialsManager::LoadAds() {
    interstitialSources.LoadMissing(*this, Bind<&InterstitialsManager::LoadAds>(this));
}

void InterstitialsManager::Loaded(bool isOK) {
    if (isOK) InterstitialsTolvar::OnInterReady.Raise();
    LoadAds();
}

// Saving --------------------------------------------------------------------------------------------------------------

Value InterstitialsManager::Write(Player&) {
    const auto section = MakeShared<JsonObject>();
    section->Set("next", nextShow.End());
    if (forceEnabled) section->Set("force", "1");
    return section;
}

void InterstitialsManager::Read(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    const Shared<JsonObject> section(saved.Map());
    // A save without this key starts with the initial cooldown, 1800 seconds by default. Postpone
    // below then keeps the first 180 seconds after loading free, even if the saved deadline has
    // long passed.
    nextShow = Deadline(JSONHelper::Get(section, "next", Clocks::time + initialCooldown));
    if (section) forceEnabled = !section->Get("force").IsNone();
    Postpone(onLoadCooldown);
}

}  // namespace Tolvar::SDK
