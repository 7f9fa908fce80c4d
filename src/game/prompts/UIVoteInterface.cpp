/*
 * Watches the show condition while the current player is loaded, and queues the rating window some
 * seconds after it comes true. A change of the condition leads through ShowVoteInterface, the
 * delay and Show to OnOpen, and closing the window can lead on to the store page. The flags
 * didVote and shownToday hold back further showings, and they travel with the player's save.
 * Observation is paired: OnPlayerLoaded starts it and OnPlayerUnload ends it.
 */
#include "game/prompts/UIVoteInterface.h"

#include "core/config/CurrentBundle.h"
#include "core/data/JSONHelper.h"
#include "core/extensions/NativeTools.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "game/settings/UISettingsInterface.h"
#include "gui/windows/GUIManager.h"
#include "items/goods/BundleDataBilling.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "tutorial/speech/UITutorialInterface.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {
constexpr const char* VoteSection = "vote";
}

void UIVoteInterface::Describe(TypeBuilder<UIVoteInterface>& type) {
    type.Base<WindowBase>()
        .Field("hintText", &UIVoteInterface::hintText)
        .Field("reportButton", &UIVoteInterface::reportButton)
        .Field("voteButton", &UIVoteInterface::voteButton)
        .Field("showStoreOnClose", &UIVoteInterface::showStoreOnClose)
        .Field("showCondition", &UIVoteInterface::showCondition)
        .Field("maxShowCount", &UIVoteInterface::maxShowCount)
        .Field("showDelay", &UIVoteInterface::showDelay);
}

void UIVoteInterface::OnCreate() {
    Player::OnLoadFinished.Add<&UIVoteInterface::OnPlayerLoaded>(this);
    Player::OnUnload.Add<&UIVoteInterface::OnPlayerUnload>(this);
    // A new day lifts the daily block, but a profile whose window was already queued stays blocked
    // by didVote.
    Player::OnDaysPlayedChanged.Add(this, [this](Player& player) {
        if (player.IsCurrent() && !didVote) shownToday = false;
    });
    PlayerData::SerializationSubscribe(VoteSection, Bind<&UIVoteInterface::Serialize>(this),
                                       Bind<&UIVoteInterface::Deserialize>(this));
}

void UIVoteInterface::OnDestroy() {
    // Ends the observation if a player is still loaded. After an earlier unload the call does
    // nothing.
    OnPlayerUnload();
    PlayerData::SerializationUnsubscribe(VoteSection);
}

// Deciding when to ask ------------------------------------------------------------------------------------------------

void UIVoteInterface::OnPlayerLoaded(Player& player) {
    if (!showCondition) return Log::Error("[UIVoteInterface] Не настроено условие показа окна");
    // The flag is set only for the current player, and a second load finds it set, so the handler
    // is never added twice.
    if (!player.IsCurrent() || std::exchange(isObserving, true)) return;
    // Subscribing comes before Init, so that a change raised during Init is heard too.
    showCondition->OnChanged().Add<&UIVoteInterface::ShowVoteInterface>(this);
    showCondition->Init();
}

void UIVoteInterface::OnPlayerUnload() {
    // The flag is true only after showCondition was found to be set, so the pointer needs no test
    // below.
    if (!std::exchange(isObserving, false)) return;
    showCondition->OnChanged().Remove<&UIVoteInterface::ShowVoteInterface>(this);
    showCondition->DeInit();
}

void UIVoteInterface::ShowVoteInterface() {
    // The condition is asked again here, because its event tells only that something changed.
    if (didVote || shownToday || !IsVoteAvailable()) return;
    const auto show = [this] {
        Show();
        // Set once the window is queued, whatever the player then does with it. The next save
        // records it as "v".
        didVote = true;
    };
    Delay::CallInQueueLate(Action<>(this, show), this, static_cast<int>(showDelay));
}

void UIVoteInterface::Show() {
    ExQueueConditions::CallInQueue(Action<>(nullptr, [] { GUIManager::OpenWindow<UIVoteInterface>(); }),
                                   QueueConditions::Windows | QueueConditions::UIClickable);
}

// The window ----------------------------------------------------------------------------------------------------------

void UIVoteInterface::OnOpen() {
    shownStore = false;
    shownToday = true;
    hintText->SetText(Language::Get("rate_hint", {CurrentBundle::PlatformName()}));
    // This path leaves shownStore false, so OnClose still opens the store page if showStoreOnClose
    // is set.
    subscriptions.Add(reportButton->OnClick, this, [this] {
        Close();
        UISettingsInterface::Help();
    });
    subscriptions.Add(voteButton->OnClick, this, [this] {
        // ShowStore sets shownStore before Close, which keeps OnClose from opening the page a
        // second time.
        ShowStore();
        Close();
    });
    subscriptions.Add(UITutorialInterface::onTutorialOpen, this, [this] { Close(); });
}

void UIVoteInterface::OnClose() {
    if (showStoreOnClose && !shownStore) ShowStore();
}

void UIVoteInterface::ShowStore() {
    shownStore = true;
    NativeTools::OpenURL(BundleDataBilling::StoreAppLink());
}

// Saving --------------------------------------------------------------------------------------------------------------

Value UIVoteInterface::Serialize(Player&) const {
    const auto saved = MakeShared<JsonObject>();
    // With maxShowCount 3, a count of 3 is saved as "v" and the count itself is dropped. The
    // default of -1 skips this test.
    if (didVote || (maxShowCount >= 1 && showCount >= maxShowCount)) {
        saved->Set("v", "1");
    } else {
        saved->Set("cnt", showCount);
    }
    saved->Set("s", shownToday);
    return saved;
}

void UIVoteInterface::Deserialize(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    const Shared<JsonObject> section = JSONHelper::GetRecord(saved);
    showCount = JSONHelper::Get(section, "cnt", 0);
    // The daily block survives a restart on the same date only.
    shownToday = !player.IsDateChanged() && JSONHelper::Get(section, "s", false);
    // The presence of "v" decides, not its value. A null section means that nothing was queued
    // yet.
    didVote = section && section->Find("v") != nullptr;
}

}  // namespace Tolvar::SDK
