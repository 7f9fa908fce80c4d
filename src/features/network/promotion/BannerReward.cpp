/*
 * Pays the player for promoted games that were tapped and later found on the device, and turns
 * promotion events into statistics. TryReward filters the games through CheckInstalledGames, marks
 * the due ones, and passes the multiplied items to Reward, which adds them before its dialog
 * appears. The state lives in the GamePromo objects, whose Installed, Rewarded and Clicked flags
 * keep a game from being paid twice.
 */
#include "network/promotion/BannerReward.h"

#include <fmt/ranges.h>

#include "core/extensions/ExternalAppTools.h"
#include "core/facades/Statistics.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Messages.h"
#include "items/inventory/PlayerItems.h"
#include "network/promotion/BannerButtons.h"
#include "network/promotion/BannerRouter.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

using PromoEvent = StaticEvent<PromoType, const std::string&>;

void ReportPromoEvent(PromoEvent& event, std::string_view iconName, std::string_view bannerName) {
    // Both names are captured as views, so the text behind them must live as long as the
    // subscription.
    event.Add(nullptr, [iconName, bannerName](PromoType type, const std::string& code) {
        Statistics::SetEvent(type == PromoType::icon ? iconName : bannerName, {code});
    });
}

}  // namespace

constinit StaticEvent<PromoType, const std::string&> BannerReward::OnRewardCollected;

Routine<BannerReward::Games> BannerReward::CheckInstalledGames(Games games) {
    co_await ExternalAppTools::CachePackages();
    co_await RealSeconds(0.1);
    std::erase_if(games, [](const Shared<GamePromo>& game) {
        return game->Installed || game->Rewarded || !ExternalAppTools::CheckPackageAppIsPresent(game->Bundle);
    });
    // A game is marked even if it was never tapped. The filter above then drops it from now on,
    // and a later tap no longer counts, so it can't earn a reward.
    for (const Shared<GamePromo>& game : games) game->Installed = true;
    co_return games;
}

Routine<bool> BannerReward::TryReward(Games games, ItemList reward) {
    std::vector<std::string> names;
    const Games installed = co_await CheckInstalledGames(std::move(games));
    for (const Shared<GamePromo>& game : installed) {
        if (!game->Clicked) continue;
        // The event must come before SetRewarded, which clears LastClickName.
        OnRewardCollected.Raise(game->LastClickType, game->LastClickName);
        names.push_back(game->DisplayName());
        game->SetRewarded();
    }
    if (names.empty()) co_return false;
    // One payment covers the due games together: with two of them, a stack of 50 becomes 100.
    Reward(Multiply(reward, static_cast<int>(names.size())), fmt::format("{}", fmt::join(names, ", ")));
    co_return true;
}

void BannerReward::Reward(const ItemList& items, const std::string& gameNames) {
    Player& player = *Player::Current();
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(items, &player.GetObject(), ProcessMethod::NoCheck, DisplayType::Normal);
    // The effects of AddItems are held back, collected here, and played when the dialog reports
    // its result.
    const auto playEffects = [effects = PlayerItems::EffectDelayEnd()](int) {
        PlayerItems::EffectDelayExecute(effects, -1);
    };
    const Messages::Dialog dialog{
        .title = Language::Get("gift_default_title"),
        .onResult = Action<int>(&player, playEffects),
        .message = Language::Get("Kestrel_reward", {std::to_string(items.size())}) + gameNames,
        .icons = {items.begin(), items.end()},
        .buttons = {Language::Get("collect")}};
    Delay::CallInQueueLate(Action<>(&player, [dialog] { Messages::ShowDialog(dialog); }));
}

ItemList BannerReward::Multiply(const ItemList& items, int factor) {
    ItemList multiplied;
    // Works on clones, so the caller's items keep their counts.
    for (const Shared<Item>& item : items) multiplied.emplace_back(item->Clone())->SetCount(item->Count() * factor);
    return multiplied;
}

void BannerEvents::SubscribeEvents() {
    ReportPromoEvent(BannerButton::OnShow, StatEvent::ICON_SHOW, StatEvent::BANNER_SHOW);
    ReportPromoEvent(BannerRouter::OnOpenStore, StatEvent::ICON_STORE, StatEvent::BANNER_STORE);
    ReportPromoEvent(BannerReward::OnRewardCollected, StatEvent::ICON_INSTALL, StatEvent::BANNER_INSTALL);
    ReportPromoEvent(BannerRouter::OnOpenGame, StatEvent::ICON_GAME, StatEvent::BANNER_GAME);
}

}  // namespace Tolvar::SDK
