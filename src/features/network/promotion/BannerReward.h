#pragma once

#include <string>
#include <vector>

#include "engine/events/Event.h"
#include "items/stacks/Item.h"
#include "network/promotion/GamePromo.h"

namespace Tolvar::SDK {

/// Rewards the player once for each promoted game that they tapped and then installed.
class BannerReward {
public:
    using Games = std::vector<Shared<GamePromo>>;

    /// Raised for each rewarded game, with the type and file code of the picture that was tapped.
    static StaticEvent<PromoType, const std::string&> OnRewardCollected;

    /// Marks and returns the games that have been installed since the last check.
    static Routine<Games> CheckInstalledGames(Games games);
    /// Pays `reward` for each game that is due. Returns whether there was one.
    static Routine<bool> TryReward(Games games, ItemList reward);
    /// Adds the items at once, and queues a dialog that shows them.
    static void Reward(const ItemList& items, const std::string& gameNames);
    /// Returns copies of the items with their counts multiplied.
    static ItemList Multiply(const ItemList& items, int factor);
};

/// Reports shown, tapped and installed promotions to Statistics.
class BannerEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK
