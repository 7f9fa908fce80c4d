#pragma once

#include <string>
#include <vector>

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"
#include "network/promotion/GamePromo.h"

namespace Tolvar::SDK {

class Player;

/// Promotes the maker's other games. It downloads their list and pictures, keeps the list in the profile, and chooses
/// what a banner shows. Without a router in the scene, the static calls find nothing.
class BannerRouter final : public Component {
public:
    static void Describe(TypeBuilder<BannerRouter>& type);
    static void Reset() { initialized = false; }

    using Games = std::vector<Shared<GamePromo>>;

    /// Raised when Initialized turns true.
    static StaticEvent<> OnInitialized;
    /// Raised when a picture has been downloaded and stored.
    static StaticEvent<LoadedBase&> OnFileLoaded;
    /// Raised with the picture's type and file code at the first tap on a game.
    static StaticEvent<PromoType, const std::string&> OnOpenStore;
    /// Reserved for the start of an installed game, so it is never raised.
    static StaticEvent<PromoType, const std::string&> OnOpenGame;

    static const Ref<BannerRouter>& Instance() { return instance; }
    /// Returns whether a picture has been stored in this run, or a game was found to have all of its pictures.
    static bool Initialized() { return initialized; }

    /// Chooses a game by weight, preferring those not shown for longest, and one of its pictures.
    static PromoChoice GetRandom(PromoType type);
    static PromoChoice GetRandomIcon() { return GetRandom(PromoType::icon); }
    /// These two release the texture of the banner that was handed out before.
    static PromoChoice GetRandomBanner();
    static PromoChoice GetBanner(const std::string& gameName);
    /// Opens the game's store page, and notes the first tap for the install reward.
    static void Click(const PromoChoice& promo);

    // These start their work and return at once.
    void LoadConfig() { Start(DownloadConfig()); }
    void LoadBanners() { Start(DownloadBanners()); }
    void CheckRewards() { Start(PayRewardsSoon()); }

    const Games& AllGames() const { return games; }
    Shared<GamePromo> GetGame(int id, bool create = false);
    /// Returns the games that have a picture of this type on the device, from the last to the first.
    Games ReadyGames(PromoType type) const;
    /// Returns the reward for one installed game.
    ItemList InstallRewards() const;
    /// Merges a configuration or a saved section. Games that it doesn't list are deleted, unless it lists none.
    void Deserialize(const Shared<JsonObject>& config);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static void SetInitialized();
    static void ReleaseBanner();
    bool HasLevel() const;
    void HandleLevelUp();
    void HandlePause(bool isPaused);
    Routine<> DownloadConfig();
    Routine<> DownloadBanners();
    Routine<bool> TryDownload(Shared<LoadedBase> file);
    Routine<> PayRewardsSoon();
    Value Save(Player& player);
    void Load(Player& player, const Value& section);

    static inline Ref<BannerRouter> instance;
    static inline Ref<LoadedBase> currentBanner;
    static inline bool initialized = false;

    std::string serverURL;  // ends in "/content/"; if it is empty, nothing is requested
    int level = 5;          // the player's level from which pictures are downloaded
    std::vector<ItemLight> installRewards;

    Games games;
    std::string baseFileURL;  // the address of a picture, with "{0}" for its name
    bool isLoading = false, ownsSection = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
