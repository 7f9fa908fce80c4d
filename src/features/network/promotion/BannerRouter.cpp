/*
 * Keeps the list of promoted games, fetches their pictures, and picks what banners and icons show.
 * OnStart requests the configuration, Deserialize merges it into the games, and DownloadBanners
 * stores the absent pictures once the player's level is high enough. The first picture stored, or
 * a game with none absent, marks the router as initialised. The two download routines take turns
 * through isLoading, and the games outlast a run through the Save and Load callbacks of the
 * profile section.
 */
#include "network/promotion/BannerRouter.h"

#include <algorithm>

#include "core/config/CurrentBundle.h"
#include "core/data/JSONHelper.h"
#include "core/data/PlayerPrefs.h"
#include "core/extensions/ExternalAppTools.h"
#include "core/extensions/FlagScope.h"
#include "core/runtime/Delay.h"
#include "core/runtime/GCF.h"
#include "engine/chance/Random.h"
#include "engine/http/Http.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Utf8.h"
#include "network/promotion/BannerReward.h"
#include "network/server/NetworkController.h"
#include "network/server/ServerText.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char *PromotionSection = "kestrel", *ObsoletePromotionPreference = "kestrel3";
constexpr double PromoRetrySeconds = 0.5;

}  // namespace

constinit StaticEvent<> BannerRouter::OnInitialized;
constinit StaticEvent<LoadedBase&> BannerRouter::OnFileLoaded;
constinit StaticEvent<PromoType, const std::string&> BannerRouter::OnOpenStore, BannerRouter::OnOpenGame;

void BannerRouter::Describe(TypeBuilder<BannerRouter>& type) {
    type.Name("Tolvar.SDK.BannerRouter.BannerRouter")
        .Base<Component>()
        .Field("ServerURL", &BannerRouter::serverURL)
        .Field("level", &BannerRouter::level)
        .Field("InstallRewards", &BannerRouter::installRewards);
}

void BannerRouter::OnCreate() {
    // A second router destroys itself before it subscribes to anything. Its ownsSection stays
    // false, so its OnDestroy leaves the first router's section registered.
    if (instance) return GetObject().Destroy();
    instance = this;
    baseFileURL = serverURL + "images/{0}";
    subscriptions.Add<&BannerRouter::HandleLevelUp>(Player::OnLevelUp, this);
    subscriptions.Add<&BannerRouter::HandlePause>(Delay::OnPaused, this);
    ownsSection = PlayerData::SerializationSubscribe(PromotionSection, Bind<&BannerRouter::Save>(this),
                                                     Bind<&BannerRouter::Load>(this));
}

void BannerRouter::OnStart() {
    if (instance == this) LoadConfig();
}

void BannerRouter::OnDestroy() {
    subscriptions.Clear();
    if (ownsSection) PlayerData::SerializationUnsubscribe(PromotionSection);
}

bool BannerRouter::HasLevel() const { return Player::Current() && Player::Current()->Level() >= level; }

// Serves once. With level 5, the rises to 2, 3 and 4 return early; the first one that finds the
// level reached unsubscribes and starts the downloads.
void BannerRouter::HandleLevelUp() {
    if (!HasLevel()) return;
    subscriptions.Remove<&BannerRouter::HandleLevelUp>(Player::OnLevelUp, this);
    LoadBanners();
}

void BannerRouter::HandlePause(bool isPaused) {
    if (isPaused) return;
    // Until something is ready to show, each return to the game requests the list again. The
    // rewards are checked as well, since a game may have been installed during the pause.
    if (!initialized) LoadConfig();
    CheckRewards();
}

void BannerRouter::SetInitialized() {
    // The flag is set before the event, so handlers already see Initialized() as true. Later calls
    // raise nothing until Reset.
    if (!std::exchange(initialized, true)) OnInitialized.Raise();
}

// Choosing ------------------------------------------------------------------------------------------------------------

BannerRouter::Games BannerRouter::ReadyGames(PromoType type) const {
    Games ready(games.rbegin(), games.rend());
    std::erase_if(ready, [type](const Shared<GamePromo>& game) { return !game->PromoReady(type); });
    return ready;
}

// Only the first three quarters of the total weight can be drawn, which holds back the games that were shown last.
PromoChoice BannerRouter::GetRandom(PromoType type) {
    constexpr float ReachableShare = 0.75f;
    Games candidates = instance ? instance->ReadyGames(type) : Games();
    if (candidates.empty()) return {};
    // The smallest MinShownTime comes first, and among equals the smaller weight.
    std::ranges::sort(candidates, {},
                      [](const Shared<GamePromo>& game) { return std::pair(game->MinShownTime(), game->Percent); });
    float sum = 0;
    for (const Shared<GamePromo>& game : candidates) sum += game->Percent;
    // With sorted weights of 40, 40 and 20, the sum is 100. A draw of 0.5 starts at 37.5 and picks
    // the first game; 0.9 starts at 67.5, falls to 27.5 and then to -12.5, and picks the second.
    // The third begins at 80, beyond the reachable 75.
    float rest = sum * Random::Shared().Unit() * ReachableShare;
    Shared<GamePromo> chosen;
    for (const Shared<GamePromo>& game : candidates) {
        // Assigned before the test, so a game is chosen even if `rest` never falls below zero.
        chosen = game;
        rest -= game->Percent;
        if (rest < 0) break;
    }
    return {chosen, chosen->RandomPromo(type)};
}

// Banners share one slot: taking a new one unloads the texture of the last, so its user must stop
// showing it. Icons don't pass through here.
void BannerRouter::ReleaseBanner() {
    if (const Ref<LoadedBase> previous = std::exchange(currentBanner, nullptr)) previous->UnTexture();
}

PromoChoice BannerRouter::GetRandomBanner() {
    ReleaseBanner();
    PromoChoice choice = GetRandom(PromoType::lanscape);
    currentBanner = choice.file.Get();
    return choice;
}

PromoChoice BannerRouter::GetBanner(const std::string& gameName) {
    ReleaseBanner();
    for (const Shared<GamePromo>& game : instance ? instance->ReadyGames(PromoType::lanscape) : Games()) {
        if (game->Name != gameName) continue;
        PromoChoice choice{game, game->RandomPromo(PromoType::lanscape)};
        currentBanner = choice.file.Get();
        return choice;
    }
    return {};
}

void BannerRouter::Click(const PromoChoice& promo) {
    const auto& [game, file] = promo;
    if (!game) return Log::Info("Empty file ");
    // Only the first tap before the installation is recorded, so the reward event names that
    // picture. Later taps still open the store.
    if (file && !game->Rewarded && !game->Installed && !game->Clicked) {
        game->SetClicked(*file);
        OnOpenStore.Raise(file->type, file->Name);
    }
    // The device opens only web, store and mail links, and the last kind is no place to get a game.
    if (!Utf8::ToLower(game->StoreLink).starts_with("mailto:"))
        ExternalAppTools::OpenAppOrLink(game->Bundle, game->StoreLink);
}

// Downloads -----------------------------------------------------------------------------------------------------------

Routine<> BannerRouter::DownloadConfig() {
    if (!Http::IsWebAddress(serverURL)) co_return;
    while (isLoading) co_await RealSeconds(1);
    // Nothing suspends between the end of the wait above and this line, so two routines can't both
    // get past it.
    const FlagScope loading(isLoading);
    const std::string address =
        fmt::format("{}{}/{}/art3.json", serverURL, Value(CurrentBundle::platform()).To<std::string>(),
                    CurrentBundle::identifier());
    const HttpRequest::Pairs form{{"r", fmt::format("{}", Random::Shared().Unit())}};
    const Shared<JsonObject> answer = co_await Network::NetworkController::SendRawRequest(form, address);
    if (!answer || answer->Get("data").IsNone()) co_return;
    Deserialize(answer);
    co_await RealSeconds(1);
    // isLoading is still set here; DownloadBanners waits until this routine has ended.
    if (HasLevel()) LoadBanners();
}

Routine<> BannerRouter::DownloadBanners() {
    constexpr int MostTries = 5;
    co_await RealSeconds(1);
    while (isLoading) co_await RealSeconds(0.1);
    const FlagScope loading(isLoading);
    // Iterates over a copy, since Deserialize and GetGame can change `games` while a download is
    // suspended.
    for (const Shared<GamePromo>& game : Games(games.rbegin(), games.rend())) {
        const GamePromo::FileList absent = game->NotLoadedPromos();
        if (absent.empty()) SetInitialized();
        for (const Shared<LoadedBase>& file : absent) {
            // A file gets up to five tries, with half a second after each failure. A failure in
            // the background ends its tries early, and the loop goes on to the next file.
            for (int tries = 1; !co_await TryDownload(file); ++tries) {
                co_await RealSeconds(PromoRetrySeconds);
                if (tries == MostTries || Network::NetworkController::IsBackground()) break;
            }
        }
    }
    GCF::Collect();
}

Routine<bool> BannerRouter::TryDownload(Shared<LoadedBase> file) {
    constexpr int MostPolls = 16;
    constexpr size_t FewestBytes = 100, MostBytes = size_t{8} << 20;
    const std::string address = Network::ServerText::FillAddress(baseFileURL, file->RemoteName());
    if (!Http::IsWebAddress(address)) co_return false;
    HttpRequest request = Network::NetworkController::MakeRequest(address, HttpRequest::Method::Get);
    request.mostBytes = MostBytes;
    const Shared<HttpCall> call = Http::Send(std::move(request));
    // Waits at most 16 x 0.5 = 8 seconds for the answer.
    for (int polls = 0; polls < MostPolls && !call->IsOver(); ++polls) co_await RealSeconds(PromoRetrySeconds);
    if (!call->IsOver()) co_return false;

    const std::string& body = call->Response().body;
    // A success status isn't enough: a body under 100 bytes fails, too. This pause and the
    // caller's make one second before the next try.
    if (!call->Response().IsSuccess() || body.size() < FewestBytes) {
        co_await RealSeconds(PromoRetrySeconds);
        co_return false;
    }
    if (!co_await file->Store({body.begin(), body.end()})) co_return false;
    OnFileLoaded.Raise(*file);
    SetInitialized();
    co_return true;
}

// Rewards -------------------------------------------------------------------------------------------------------------

ItemList BannerRouter::InstallRewards() const {
    std::vector<ItemLight> rewards = installRewards;
    std::erase_if(rewards, [](const ItemLight& reward) { return !reward.data; });
    return ItemLight::AsItems(rewards);
}

Routine<> BannerRouter::PayRewardsSoon() {
    co_await RealSeconds(1);
    if (!games.empty()) co_await BannerReward::TryReward(games, InstallRewards());
}

// The list ------------------------------------------------------------------------------------------------------------

Shared<GamePromo> BannerRouter::GetGame(int id, bool create) {
    for (const Shared<GamePromo>& game : games) {
        if (game->GameID == id) return game;
    }
    return create ? games.emplace_back(MakeShared<GamePromo>(id)) : Shared<GamePromo>();
}

void BannerRouter::Deserialize(const Shared<JsonObject>& config) {
    if (!config || config->Get("data").IsNone()) return;
    JSONHelper::TryGet(config, "store", baseFileURL);
    const auto records = JSONHelper::GetForced<JsonArray>(config, "data");
    if (records->empty()) return;
    // Percent serves as a mark: it is cleared here and set again by the listed records, and games
    // still at 0 are deleted below. If the list holds games 1 and 2, and the records give weights
    // to 2 and 3, then game 1 goes, 2 keeps its object and 3 is added. A record with a percent of
    // 0 removes its game as well.
    for (const Shared<GamePromo>& game : games) game->Percent = 0;
    for (const Value& entry : *records) {
        const Shared<JsonObject> record(entry.Map());
        if (const auto id = JSONHelper::TryGet<int>(record, "game_id")) GetGame(*id, true)->Deserialize(record);
    }
    for (const Shared<GamePromo>& game : games) {
        if (game->Percent == 0) game->Delete();
    }
    std::erase_if(games, [](const Shared<GamePromo>& game) { return game->Percent == 0; });
}

Value BannerRouter::Save(Player& player) {
    // For a player who isn't current nothing is written, and Load ignores the section likewise.
    if (!player.IsCurrent()) return {};
    PlayerPrefs::DeleteKey(ObsoletePromotionPreference);
    const auto section = MakeShared<JsonObject>();
    section->Set("data", JSONHelper::Serialize(Games(games.rbegin(), games.rend())));
    return section;
}

void BannerRouter::Load(Player& player, const Value& section) {
    if (player.IsCurrent()) Deserialize(Shared<JsonObject>(section.Map()));
}

}  // namespace Tolvar::SDK
